/*
 * Opens the device's mail composer with a subject, a body and, if there are facts to add, a text
 * file holding them. Send passes empty metadata to SendWithMetadata, which does the work for both.
 * The file is written before the composer opens, since the composer is given its path.
 */
#include "platform/spare/OrvaneEmail.h"
#include "engine/core/Json.h"
#include "engine/device/Machine.h"
#include "engine/storage/Files.h"
#include "platform/clients/IMailComposer.h"
#include "platform/core/OrvaneCore.h"
#include <fmt/format.h>

using engine::Value;

OrvaneEmail::EmailStatus OrvaneEmail::Send(const std::string& sEmailAddress, const std::string& sSubject, const Value& body,
                                           bool bIncludeDeviceDetails)
{
    return SendWithMetadata(sEmailAddress, sSubject, body, {}, bIncludeDeviceDetails);
}

OrvaneEmail::EmailStatus OrvaneEmail::SendWithMetadata(const std::string& sEmailAddress, const std::string& sSubject, const Value& body,
                                                       const Value& metadata, bool bIncludeDeviceDetails)
{
    IMailComposer* composer = IMailComposer::Find();
    // Checked first, so that no file is written when there is no composer.
    if (!composer) return EmailStatus::kEmailClientUnavailble;
    // Device details come first and the metadata's text follows directly; either may be missing.
    const std::string facts = (bIncludeDeviceDetails ? GetDeviceDetailsMetadata() : "") + metadata.ToText();
    std::string attachment;
    if (!facts.empty()) {
        CreateTextAttachment(k_sMetadataFilename, facts);
        // Has to be put together just as in CreateTextAttachment, or the path would point to
        // another file.
        attachment = OrvaneCore::GetGameStorageDirectory() + k_sMetadataFilename;
    }
    // Without facts the attachment path is empty.
    composer->Open(sEmailAddress, sSubject, body.ToText(), attachment);
    // Tells that the composer was asked to open; whether the user then sends the mail isn't known
    // here.
    return EmailStatus::kSent;
}

std::string OrvaneEmail::GetDeviceDetailsMetadata()
{
    const engine::Machine& machine = engine::Machine::Current();
    // Numbers are written as text. The cpu entry joins name and count, so "ARMv8" with 8
    // processors reads "ARMv8(x8)"; sysmem is divided by k_uMegabyte, while graphicsmem is passed
    // on as it comes.
    return engine::WriteJson(Value::NewObject({{"manufacturer", *OrvaneCore::g_sManufacturer},
                                               {"model", *OrvaneCore::g_sModel},
                                               {"device", machine.Model()},
                                               {"os", machine.System()},
                                               {"cpu", fmt::format("{}(x{})", machine.Processor(), machine.ProcessorCount())},
                                               {"gpu", machine.Graphics().name},
                                               {"sysmem", std::to_string(machine.Memory() / OrvaneCore::k_uMegabyte)},
                                               {"graphicsmem", std::to_string(machine.Graphics().memory)},
                                               {"shaderlevel", std::to_string(OrvaneCore::k_nShaderLevel)},
                                               {"version", OrvaneCore::GetBundleVersion()}}));
}

void OrvaneEmail::CreateTextAttachment(const std::string& sFilename, const std::string& sContents)
{
    engine::WriteFile(OrvaneCore::GetGameStorageDirectory() + sFilename, sContents);
}
