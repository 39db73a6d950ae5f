// The process's memory use, in bytes.
#pragma once
#include <cstdint>

namespace engine {

struct MemoryUse {
    int64_t device = 0;    // the machine's total memory
    int64_t reserved = 0;  // taken from the system
    int64_t allocated = 0; // the part of `reserved` in use
    int64_t unused = 0;    // the part of `reserved` that is free for reuse
    int64_t heap = 0;      // the part of `reserved` that holds small objects; large blocks are mapped separately
    int64_t heapUsed = 0;  // the part of `heap` in use
    int64_t resident = 0;  // what is in physical memory now, including the program and its libraries
};
MemoryUse MeasureMemory();
void GiveBackFreeMemory(); // to the system, which otherwise only gets back what is at the end of the heap
// Makes threads that start later share one heap: a heap of their own would never give back what is free at its end.
void ShareHeap();

} // namespace engine
