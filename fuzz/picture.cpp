// A picture from the web: PNG or JPEG.
#include "engine/picture/Texture.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    engine::Texture::Decode({reinterpret_cast<const char*>(data), size});
    return 0;
}
