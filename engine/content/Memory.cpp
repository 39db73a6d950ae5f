#include "engine/content/Memory.h"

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
    return use;
}

} // namespace engine
