#pragma once
// Files for callers that expect some to be missing.
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace ZT {

class FileUtils {
public:
    enum class SearchOption : uint8_t { TopDirectoryOnly, AllDirectories };
    // None when there is no such folder or it can't be read. "*" and "?" are wildcards.
    static std::optional<std::vector<std::string>> GetFiles(const std::string& path, const std::string& searchPattern,
                                                            SearchOption searchOption);
    using TextCallback = std::function<void(std::optional<std::string> text)>;
    // A file's text within the call, none when it is missing; that of a web address later, empty when it can't be had.
    static void ReadAllText(const std::string& path, TextCallback callback);
};

}
