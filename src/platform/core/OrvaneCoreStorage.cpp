// Files, screenshots, the system's dialogs, and texts of the library's own.
#include "engine/content/TextFile.h"
#include "engine/core/Json.h"
#include "engine/core/TextNumbers.h"
#include "engine/picture/Font.h"
#include "engine/picture/Picture.h"
#include "engine/picture/Texture.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include "foundation/text/FormatText.h"
#include "platform/clients/INativeDialogs.h"
#include "platform/core/OrvaneCore.h"
#include <filesystem>
#include <fmt/format.h>

using engine::Picture, engine::Pixels, engine::Texture, engine::World;

static const OrvaneCore::Channels SYSTEM{OrvaneCore::k_sSystemChannel};

// The same folder as below, but with a slash at the end. Whoever joins a name to the picture
// folder has to add the slash.
std::string OrvaneCore::GetGameStorageDirectory() { return engine::PlayerFolder() + "/"; }
std::string OrvaneCore::GetPictureStorageDirectory() { return engine::PlayerFolder(); }

// Gives the next free number after the last file of the same stem and ending. For "shot.png" the
// first name is "shot0001.png", and with "shot0007.png" as the last file it is "shot0008.png".
std::string OrvaneCore::CreateNumberedFilenameInPhotoStorage(const std::string& sFilename)
{
    const std::filesystem::path name(sFilename);
    const std::string stem = name.stem().string(), ending = name.extension().string();
    const std::vector<std::string> files = engine::ListFiles(GetPictureStorageDirectory(), stem + "*" + ending);
    int64_t number = 0;
    if (!files.empty()) {
        // Takes the last file listed for the one with the highest number, so this depends on the
        // order of ListFiles.
        const std::string last = std::filesystem::path(files.back()).filename().string();
        // Cuts out what stands between stem and ending: from "shot0007.png" it leaves "0007",
        // which is 7. Anything that isn't a number counts as 0.
        number = engine::ParseInteger(last.substr(stem.size(), last.size() - stem.size() - ending.size())).value_or(0);
    }
    return fmt::format("{}{:04}{}", stem, number + 1, ending);
}

// Returns at once; the picture is taken later by the task. Without an instance nothing is started
// and onComplete isn't called.
void OrvaneCore::TakeScreenshot(const std::string& sFilename, int maxImageSize, engine::Action<> onComplete, int superSizeFactor)
{
    Log("OrvaneCore.TakeScreenshot", SYSTEM);
    if (const auto core = Get()) core->StartTask(core->TakeScreenshotFile(sFilename, maxImageSize, std::move(onComplete), superSizeFactor));
}

void OrvaneCore::TakeScreenshotBytes(engine::Action<const std::vector<uint8_t>&> onComplete, int maxImageSize)
{
    Log("OrvaneCore.TakeScreenshotBytes", SYSTEM);
    if (const auto core = Get()) core->StartTask(core->TakeScreenshotPng(std::move(onComplete), maxImageSize));
}

static void WritePng(const std::string& path, const Pixels& pixels)
{
    const std::vector<uint8_t> png = pixels.ToPng();
    engine::WriteFile(path, {reinterpret_cast<const char*>(png.data()), png.size()});
}

// Turns an exception from capturing, encoding or writing into a logged error and false, so that
// the caller's loop can try again.
static bool TryScreenshot(const std::string& path, int times)
try {
    WritePng(path, Picture::Instance().Capture(times));
    return true;
} catch (const std::exception& exception) {
    OrvaneCore::LogError(exception.what(), SYSTEM);
    return false;
}

// The parameters are taken by value because the task goes on after the caller has returned, and
// references to the caller's strings would dangle.
engine::Task OrvaneCore::TakeScreenshotFile(std::string sFilename, int maxImageSize, engine::Action<> onComplete, int superSizeFactor)
{
    constexpr int ATTEMPTS = 5;
    constexpr double SECONDS_BETWEEN = 5;
    const std::string path = engine::PathInside(GetPictureStorageDirectory(), sFilename);
    co_await engine::EndOfFrame();
    // Checked only after the wait, so that onComplete comes at the end of a frame for a bad name
    // too.
    if (path.empty()) {
        LogError("OrvaneCore.TakeScreenshot: no name for a picture: " + sFilename, SYSTEM);
        onComplete();
        co_return;
    }
    bool isTaken = false;
    // Five attempts with a wait before each but the first, so it gives up after about 20 seconds
    // of waiting. The wait is over as soon as one attempt succeeds.
    for (int attempt = 0; attempt < ATTEMPTS && !isTaken; ++attempt) {
        if (attempt > 0) co_await engine::RealSeconds(SECONDS_BETWEEN);
        isTaken = TryScreenshot(path, superSizeFactor);
    }
    if (isTaken) {
        Log("OrvaneCore.TakeScreenshot: Screenshot taken " + path, SYSTEM);
        // Zero or less means no limit.
        if (maxImageSize > 0) RestrictImageFileSize(path, maxImageSize);
    } else {
        Log(fmt::format("OrvaneCore.TakeScreenshot: Failed to take screenshot after {} attempts.", ATTEMPTS));
    }
    // Called after success and failure alike; it doesn't tell which.
    onComplete();
}

// Makes one attempt and hands over the PNG in memory, without writing a file.
engine::Task OrvaneCore::TakeScreenshotPng(engine::Action<const std::vector<uint8_t>&> onComplete, int maxImageSize)
{
    co_await engine::EndOfFrame();
    const Pixels screen = Picture::Instance().Capture();
    std::vector<uint8_t> png = screen.ToPng();
    // Zero means no limit. A negative limit becomes a huge size_t here, which no picture exceeds.
    if (maxImageSize != 0 && png.size() > size_t(maxImageSize)) {
        Log(fmt::format("OrvaneCore.TakeScreenshotBytes downsizing as byte length {} exceeds {}", png.size(), maxImageSize), SYSTEM);
        // Halves the captured pixels once and encodes them anew. The size isn't tested again, so
        // the result can still be above the limit.
        png = screen.Half().ToPng();
    }
    onComplete(png);
}

void OrvaneCore::SaveScreenshotToPhotoAlbum(const std::string& sFilename, int maxImageSize, engine::Action<> onComplete)
{
    // Worked out once and captured below. Asked again after the file is written, the function
    // would give the next number and the gallery would be sent a wrong path.
    const std::string name = CreateNumberedFilenameInPhotoStorage(sFilename);
    TakeScreenshot(name, maxImageSize, [name, onComplete] {
        Log("... Saving screenshot to photo album", SYSTEM);
        INativeDialogs::Current().SaveImageToGallery(GetPictureStorageDirectory() + "/" + name, "image.png");
        onComplete();
    });
}

// Returns the size the file has afterwards: unchanged if it fits or can't be decoded, 0 if it
// isn't there. A picture that is too big is halved once and not tested against the limit again.
int64_t OrvaneCore::RestrictImageFileSize(const std::string& sImagePath, int64_t nMaxImageFileSize)
{
    const int64_t size = engine::FileSize(sImagePath);
    // A negative size stands for a missing file.
    if (size < 0) {
        LogError("Image file not found at " + sImagePath, SYSTEM);
        return 0;
    }
    if (size <= nMaxImageFileSize) return size;
    const std::string bytes = engine::ReadFile(sImagePath);
    const Pixels image = Pixels::Decode({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
    if (image.IsEmpty()) {
        LogError("No image: " + sImagePath, SYSTEM);
        return size;
    }
    Log(fmt::format("OrvaneCore: resampling {}x{} image as file size too big ({})", image.m_width, image.m_height, size), SYSTEM);
    const Pixels half = image.Half();
    // Replaces the file in place, as PNG, whatever format it was read from.
    WritePng(sImagePath, half);
    // Measured again, since the size of a PNG depends on its content and can't be derived from the
    // halved sides.
    const int64_t newSize = engine::FileSize(sImagePath);
    Log(fmt::format("OrvaneCore: image resampled to {}x{}, file size now {}", half.m_width, half.m_height, newSize), SYSTEM);
    return newSize;
}

std::shared_ptr<Texture> OrvaneCore::DownsampleImage(const Texture& orgImage) { return Texture::Create(orgImage.GetPixels().Half()); }

// Shows one dialog at a time. The handler and the name of the true button are kept in the instance
// until AlertButtonClicked gives the answer.
void OrvaneCore::ShowSystemDialog(const std::string& sTitle, const std::string& sMessage, std::optional<std::string> sTrueButton,
                                  std::optional<std::string> sFalseButton, engine::Action<bool> completionHandler)
{
    OrvaneCore* core = Get();
    // Tests and sets the flag in one step. A call while a dialog is open is dropped, and its
    // handler is never called.
    if (!core || std::exchange(core->m_isDialogOpen, true)) return;
    core->m_dialogCompletionHandler = std::move(completionHandler);
    core->m_sDialogTrueButtonName = sTrueButton;
    INativeDialogs& dialogs = INativeDialogs::Current();
    // Added for this dialog only; AlertButtonClicked removes both again, so answers don't arrive
    // twice for the next one.
    dialogs.AlertButtonClicked.Add(core, &OrvaneCore::AlertButtonClicked);
    dialogs.AlertCancelled.Add(core, &OrvaneCore::AlertCancelled);
    // With two buttons the false one is passed first; alone, the true one takes that first place.
    if (sFalseButton)
        dialogs.ShowAlert(sTitle, sMessage, sFalseButton, sTrueButton);
    else
        dialogs.ShowAlert(sTitle, sMessage, sTrueButton);
}

void OrvaneCore::AlertButtonClicked(const std::optional<std::string>& sButtonName)
{
    // A copy, so that the answer no longer depends on the sender's string once the handlers are
    // removed.
    const std::optional<std::string> clicked = sButtonName;
    INativeDialogs& dialogs = INativeDialogs::Current();
    dialogs.AlertButtonClicked.Remove(this, &OrvaneCore::AlertButtonClicked);
    dialogs.AlertCancelled.Remove(this, &OrvaneCore::AlertCancelled);
    m_isDialogOpen = false;
    // The flag, the name and the handler are all cleared before the handler is called, so it can
    // open the next dialog itself.
    const auto trueButton = std::exchange(m_sDialogTrueButtonName, {});
    // True if the clicked name is that of the true button, or if either name is absent. With "OK"
    // as the true button, "OK" gives true and "Later" gives false.
    std::exchange(m_dialogCompletionHandler, {})(!clicked || !trueButton || clicked == trueButton);
}

// Takes the same way out as a click, so the handlers are removed and the caller still gets an
// answer.
void OrvaneCore::AlertCancelled() { AlertButtonClicked(""); }

// The offline page is used only if one is given and there is no connection. It is relative to the
// content folder, which is made absolute because a file URL needs a full path.
void OrvaneCore::ShowWebPage(const std::string& sUrl, const std::string& sOfflineUrl)
{
    const bool isOffline = !sOfflineUrl.empty() && !IsInternetAvailable();
    const auto content = std::filesystem::absolute(World::Current().Options().content);
    INativeDialogs::Current().ShowWebView(isOffline ? "file://" + (content / sOfflineUrl).string() : sUrl);
}

std::string OrvaneCore::LocaliseFormat(const std::string& key, std::span<const engine::Value> parameters)
{
    return ZT::FormatText(key, parameters);
}

OrvaneCore::SystemLanguage OrvaneCore::GetLanguageOverride() { return SystemLanguage::English; }

// Looks the key up in a map that is read on first use. The key itself is the answer whenever there
// is no instance, no usable map or no entry.
std::string OrvaneCore::LocaliseFontName(const std::string& sFontKey)
{
    const auto core = Get();
    if (!core || sFontKey.empty()) return sFontKey;
    // Null means not read yet. If the file is missing it stays null, so the next call looks for it
    // again.
    if (core->m_fontMap.IsNull()) {
        const auto file = LocaliseAsset<engine::TextFile>("FontMap");
        if (!file) return sFontKey;
        const engine::Value read = engine::ReadJson(file->Text());
        // False marks a file that was read but gave nothing, which keeps it from being read again
        // on each call.
        core->m_fontMap = read.IsNull() ? engine::Value(false) : read;
    }
    if (!core->m_fontMap.IsObject()) return sFontKey;
    if (const engine::Value* name = core->m_fontMap.Find(sFontKey)) return name->ToText();
    LogError("FontKey: " + sFontKey + " is missing from the FontMap", SYSTEM);
    return sFontKey;
}

// An empty name gives the default font silently; a name without a font is logged first.
std::shared_ptr<engine::Font> OrvaneCore::LocaliseFont(const std::string& sFontKey, std::shared_ptr<engine::Font> defaultFont)
{
    const std::string name = LocaliseFontName(sFontKey);
    if (name.empty()) return defaultFont;
    if (auto font = engine::Assets::Load<engine::Font>(k_sFontFolder + name)) return font;
    LogError("Font: " + name + " doesn't exist", SYSTEM);
    return defaultFont;
}

// The case of both arguments doesn't matter. Only the two Chinese scripts have a country here;
// other pairs give none.
std::optional<std::string> OrvaneCore::LanguageScriptToCountry(std::string_view sLanguage, std::string_view sScript)
{
    const std::string language = engine::LowerCase(std::string(sLanguage)), script = engine::LowerCase(std::string(sScript));
    if (language == "zh" && script == "hans") return "CN";
    if (language == "zh" && script == "hant") return "TW";
    return {};
}

// Compares the two letters of the language and the two of the country but not the separator, so
// "en-US" equals "en_US", and anything after the fifth character is ignored. If either is shorter
// than five, both must be identical: "en" doesn't equal "en-US".
bool OrvaneCore::LanguageStringCompare(std::string_view firstLang, std::string_view secondLang)
{
    if (firstLang.size() < 5 || secondLang.size() < 5) return firstLang == secondLang;
    return firstLang.substr(0, 2) == secondLang.substr(0, 2) && firstLang.substr(3, 2) == secondLang.substr(3, 2);
}
