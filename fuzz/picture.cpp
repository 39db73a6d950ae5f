// A picture from the web: PNG or JPEG.
#include "engine/picture/Texture.h"

// The largest picture takes 64 MB, and so does each step of its decoding.
extern "C" const char* __asan_default_options() { return "max_allocation_size_mb=200"; }

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    engine::Texture::Decode({reinterpret_cast<const char*>(data), size});
    return 0;
}
