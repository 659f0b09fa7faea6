#pragma once
// Whole files, and questions about types and threads, for the rest of the library. What can't be done with a file throws.
#include "engine/core/Type.h"
#include <cstdint>
#include <fstream>
#include <functional>
#include <span>
#include <string>
#include <vector>

class OrvaneSystem {
public:
    static bool FileExists(const std::string& sFilename);
    static bool FileDelete(const std::string& sFilename);     // true, also when there was none
    static int64_t FileGetSize(const std::string& sFilename); // -1 when it is missing
    static std::vector<uint8_t> FileReadAllBytes(const std::string& sFilename);
    static void FileWriteAllBytes(const std::string& sFilename, std::span<const uint8_t> bytes);
    static std::string FileReadAllText(const std::string& sFilename);
    static void FileWriteAllText(const std::string& sFilename, std::string_view sContents);

    static std::ifstream FileOpenStreamRead(const std::string& sFilename);
    static std::ofstream FileOpenStreamWrite(const std::string& sFilename); // new or emptied

    template <class T> static constexpr bool GetIsEnum() { return std::is_enum_v<T>; }
    template <class T> static constexpr bool GetIsClass() { return std::is_class_v<T>; }
    template <class T> static constexpr bool GetIsValueType() { return !std::is_class_v<T>; }
    template <class T> static constexpr bool GetIsPrimitive() { return std::is_arithmetic_v<T>; }
    using Assembly = std::function<const engine::Type*(const std::string& fullName)>; // code that knows classes of its own
    static std::vector<Assembly>& GetLoadedAssemblies();                              // whoever has one adds it
    static const engine::Type* FindType(std::string fullName); // none for an empty name; an unknown one throws std::runtime_error
    static bool IsAssignableFrom(const engine::Type& first, const engine::Type& second); // whether a second can stand for a first
    static bool IsMainThread();
};
