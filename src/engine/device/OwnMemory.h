#pragma once
// How this program takes its memory from the system.

namespace engine {

// The next part in large pages: the system works for each page that is used for the first time, and a start uses thousands of small ones.
// To be called before anything is taken.
void TakeMemoryInLargePages();
// Code of large libraries that ran once, while they were loaded. The system finds it again should it be needed.
void GiveBackLoadingCode();
void GiveBackFreeMemory(); // what was needed for a while; takes a few milliseconds

}
