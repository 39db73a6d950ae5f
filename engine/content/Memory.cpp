#include "engine/content/Memory.h"

#include <fstream>
#include <malloc.h>
#include <unistd.h>

namespace engine {

MemoryUse MeasureMemory() {
    const struct mallinfo2 heap = mallinfo2();
    MemoryUse use;
    use.device = int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE);
    use.reserved = int64_t(heap.arena + heap.hblkhd);
    use.allocated = int64_t(heap.uordblks + heap.hblkhd);
    use.unused = int64_t(heap.fordblks);
    use.heap = int64_t(heap.arena);
    use.heapUsed = int64_t(heap.uordblks);
    if (int64_t all = 0, pages = 0; std::ifstream("/proc/self/statm") >> all >> pages)
        use.resident = pages * sysconf(_SC_PAGESIZE);
    return use;
}

void GiveBackFreeMemory() { malloc_trim(0); }

void ShareHeap() { mallopt(M_ARENA_MAX, 1); }

} // namespace engine
