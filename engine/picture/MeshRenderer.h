// Triangles as content, and the two ways of drawing them: once, or many times in one call.
#pragma once
#include "engine/picture/Renderer.h"

#include <array>

namespace engine {

// A ".mesh" file: {"positions": [x, y, z, ...], "triangles": [0, 1, 2, ...]}, optionally with "uvs" and "normals".
class MeshAsset : public Asset, public Mesh {
public:
    std::vector<Vector3> normals; // one for each vertex, or empty

    std::vector<Vector3> NormalsAt(const Transform& place) const; // in the world; empty unless each vertex has one
};

// A mesh with normals is lit if there are lights for its layer (Light.h); otherwise it keeps its own colours.
class MeshRenderer : public Renderer {
public:
    Held<MeshAsset> mesh;

    const Mesh& Lit(); // the mesh in the light that falls on it now
    void Draw(Drawing& drawing) override;

private:
    Mesh lit_;
};

// Its copies are drawn where `instances` says, wherever its own object is.
class InstanceRenderer : public Renderer {
public:
    Held<MeshAsset> mesh;
    Instances instances;
    // The number of indices and of copies, the first index, and two values that OpenGL ES 3.0 doesn't use. It has no
    // indirect draw either, so they are read from here.
    std::array<uint32_t, 5> arguments{};

    void Draw(Drawing& drawing) override;

private:
    Mesh drawn_;
};

} // namespace engine
