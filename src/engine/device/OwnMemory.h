#pragma once
// How this program takes its memory from the system.

namespace engine {

// The next part in large pages: the system works for each page that is used for the first time, and a start uses thousands of small ones.
// To be called before anything is taken.
void TakeMemoryInLargePages();
// Code of large libraries, of which most runs only once. The system finds it again when it is needed; a shader then takes 10 ms longer.
void GiveBackLibraryCode();
void GiveBackFreeMemory(); // what was needed for a while; takes a few milliseconds

}
