#pragma once
// Opens the system's window for a new e-mail, with facts about the device attached if wanted.
#include "engine/core/Value.h"
#include <string>

class OrvaneEmail {
public:
    enum class EmailStatus { kSent, kEmailClientUnavailble }; // the window opened, or there is none
    static constexpr const char* k_sMetadataFilename = "metadata.txt";

    static EmailStatus Send(const std::string& sEmailAddress, const std::string& sSubject, const std::string& sBody,
                            bool bIncludeDeviceDetails);
    static EmailStatus Send(const std::string& sEmailAddress, const std::string& sSubject, const engine::Value& jsonBody,
                            bool bIncludeDeviceDetails);
    static EmailStatus SendWithMetadata(const std::string& sEmailAddress, const std::string& sSubject, const std::string& sBody,
                                        const std::string& sMetadata, bool bIncludeDeviceDetails);
    static EmailStatus SendWithMetadata(const std::string& sEmailAddress, const std::string& sSubject, const std::string& sBody,
                                        const engine::Value& jsonMetadata, bool bIncludeDeviceDetails);
    static std::string GetDeviceDetailsMetadata(); // JSON
    static void CreateTextAttachment(const std::string& sFilename, const std::string& sContents);
};
