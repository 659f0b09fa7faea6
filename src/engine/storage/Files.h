#pragma once
// Whole files. Writing replaces a file in one step, so that nobody ever finds half of one. What can't be done throws std::system_error;
// questions about a missing file, and deleting one, don't.
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class eWrite : uint8_t {
    Quick,   // safe from a crash of the program
    Lasting, // also from a loss of power: waits for the disk
    Private, // as Quick, and only its owner can read it
    Secret   // as Lasting, and likewise
};
enum class eFolders : uint8_t { ThisOne, AllBelow };

std::string ReadFile(const std::string& path);
void WriteFile(const std::string& path, std::string_view bytes, eWrite write = eWrite::Quick);
// To the end of a file that only its owner can read, and that is made when it is missing. Waits for the disk; when it fails, nothing is added.
void AppendToFile(const std::string& path, std::string_view bytes);
void MoveFile(const std::string& from, const std::string& to); // replaces what is there
void DeleteFile(const std::string& path);
std::string PutAside(const std::string& path);   // a damaged file, beside it as ".broken"; tells its new path
void DeleteLeftovers(const std::string& folder); // of writes that a killed program has not finished; nobody may be writing there
void MakeFolder(const std::string& path);        // with those above it

bool FileExists(const std::string& path);    // false for a folder
int64_t FileSize(const std::string& path);   // -1 when it is missing
double FileWritten(const std::string& path); // UTC seconds since 1970, 0 when it is missing

// The paths of the files whose names match, in order; "*" stands for any characters and "?" for one.
std::vector<std::string> ListFiles(const std::string& folder, const std::string& pattern, eFolders folders = eFolders::ThisOne);

struct StorageSpace {
    int64_t free = 0, total = 0; // bytes
};
StorageSpace SpaceAt(const std::string& path);
std::string WhyNothingFits(const std::string& folder); // "No space left on device"; empty when all is well

// The path of a file whose name comes from outside. Empty, and so the path of no file, when the name would leave the folder.
std::string PathInside(const std::string& folder, std::string_view name);

}
