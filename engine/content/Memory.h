// What the process takes, in bytes.
#pragma once
#include <cstdint>

namespace engine {

struct MemoryUse {
    int64_t device = 0;    // the machine's whole memory
    int64_t reserved = 0;  // taken from the system
    int64_t allocated = 0; // the part of `reserved` in use
    int64_t unused = 0;    // the part of `reserved` that is free for further use
    int64_t heap = 0;      // the part of `reserved` that holds small objects; large blocks are mapped singly
    int64_t heapUsed = 0;  // the part of `heap` in use
    int64_t resident = 0;  // what lies in the machine's memory now, with the program and its libraries
};
MemoryUse MeasureMemory();
void GiveBackFreeMemory(); // to the system, which by itself gets only what lies at the end of the heap
// Threads that begin later have no heap of their own: what is free at the end of such a one never goes back.
void ShareHeap();

} // namespace engine
