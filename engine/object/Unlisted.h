// Lets another thread make objects for its own use, such as a figure that it reads only to draw it. While one of these
// lives, the objects that its thread makes touch nothing that the main thread keeps. No `Ref` learns of their end, so
// they must not leave that thread.
#pragma once

namespace engine {

class UnlistedObjects {
public:
    UnlistedObjects();
    ~UnlistedObjects();
    UnlistedObjects(const UnlistedObjects&) = delete;
};

} // namespace engine
