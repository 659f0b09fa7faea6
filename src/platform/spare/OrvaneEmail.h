#pragma once
// Opens the system's window for a new e-mail, with facts about the device attached if wanted.
#include "engine/core/Value.h"
#include <string>

class OrvaneEmail {
public:
    enum class EmailStatus { kSent, kEmailClientUnavailble }; // the window opened, or there is none
    static constexpr const char* k_sMetadataFilename = "metadata.txt";

    // A body or further facts that are no text are sent as JSON.
    static EmailStatus Send(const std::string& sEmailAddress, const std::string& sSubject, const engine::Value& body,
                            bool bIncludeDeviceDetails);
    static EmailStatus SendWithMetadata(const std::string& sEmailAddress, const std::string& sSubject, const engine::Value& body,
                                        const engine::Value& metadata, bool bIncludeDeviceDetails);
    static std::string GetDeviceDetailsMetadata(); // JSON
    static void CreateTextAttachment(const std::string& sFilename, const std::string& sContents);
};
