/*
 * Lists folders and reads text from disk or the web. ReadAllText chooses by the path: a local file
 * is read, decoded by its leading mark and handed over within the call, while a path with "://" is
 * requested on the main thread. AwaitText then looks at that exchange again and again, posting
 * itself to the world until the body is there.
 */
#include "foundation/spare/FileUtils.h"
#include "engine/core/Utf8.h"
#include "engine/net/HttpClient.h"
#include "engine/storage/Files.h"
#include "foundation/spare/TaskManager.h"

namespace ZT {

std::optional<std::vector<std::string>> FileUtils::GetFiles(const std::string& path, const std::string& searchPattern,
                                                            SearchOption searchOption)
{
    const bool isDeep = searchOption == SearchOption::AllDirectories;
    try {
        return engine::ListFiles(path, searchPattern, isDeep ? engine::eFolders::AllBelow : engine::eFolders::ThisOne);
    } catch (const std::exception&) {
        return {};
    }
}

static std::string FromUtf16(std::string_view bytes, bool isLowByteFirst)
{
    const auto unit = [&](size_t i) {
        const uint8_t first = uint8_t(bytes[i]), second = uint8_t(bytes[i + 1]);
        return char32_t(isLowByteFirst ? first | second << 8 : first << 8 | second);
    };
    std::string text;
    // An odd last byte has no partner and is dropped.
    for (size_t i = 0; i + 1 < bytes.size(); i += 2) {
        char32_t letter = unit(i);
        // The second unit is read only when four bytes are left. Half a pair stays as it is and
        // becomes U+FFFD below.
        const bool isPair = (letter & 0xFC00) == 0xD800 && i + 3 < bytes.size() && (unit(i + 2) & 0xFC00) == 0xDC00;
        if (isPair) {
            // For D83D DE00 this gives 0x10000 + 0xF400 + 0x200 = 0x1F600.
            letter = 0x10000 + ((letter & 0x3FF) << 10) + (unit(i + 2) & 0x3FF);
            i += 2;
        }
        engine::AppendLetter(text, (letter & 0xFFFFF800) == 0xD800 ? U'\uFFFD' : letter);
    }
    return text;
}

static std::string Decoded(std::string bytes) // by the mark that it begins with
{
    if (bytes.starts_with("\xEF\xBB\xBF")) return engine::RepairText(bytes.substr(3));
    const bool isLowByteFirst = bytes.starts_with("\xFF\xFE");
    if (isLowByteFirst || bytes.starts_with("\xFE\xFF")) return FromUtf16(std::string_view(bytes).substr(2), isLowByteFirst);
    return engine::RepairText(std::move(bytes));
}

static void AwaitText(std::shared_ptr<engine::HttpExchange> exchange, FileUtils::TextCallback callback)
{
    if (exchange->IsDone()) return callback(engine::RepairText(exchange->TakeBody()));
    // The closure holds copies, which keep the exchange and the callback alive until the next
    // look.
    engine::World::Current().Post([=] { AwaitText(exchange, callback); });
}

void FileUtils::ReadAllText(const std::string& path, TextCallback callback)
{
    if (path.find("://") != path.npos)
        TaskManager::RunOnMainThread([=] { AwaitText(engine::HttpClient::Current().Send({.url = path}), callback); });
    else if (engine::FileExists(path))
        callback(Decoded(engine::ReadFile(path)));
    else
        callback({});
}

}
