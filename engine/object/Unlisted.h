// Lets another thread create objects for its own use, such as a figure that it loads only to draw it. While one of
// these exists, objects created on its thread touch none of the main thread's data. No `Ref` notices when they are
// destroyed, so they must not leave that thread.
#pragma once

namespace engine {

class UnlistedObjects {
public:
    UnlistedObjects();
    ~UnlistedObjects();
    UnlistedObjects(const UnlistedObjects&) = delete;
};

} // namespace engine
