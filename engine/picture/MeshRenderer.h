// Triangles as content, and the two ways of drawing them: once, or many times in one call.
#pragma once
#include "engine/picture/Renderer.h"

#include <array>

namespace engine {

// A ".mesh" file: {"positions": [x, y, z, ...], "triangles": [0, 1, 2, ...]}, if you like with "uvs" and "normals".
class MeshAsset : public Asset, public Mesh {
public:
    std::vector<Vector3> normals; // one for each vertex, or none

    std::vector<Vector3> NormalsAt(const Transform& place) const; // in the world; none unless each vertex has one
};

// A mesh with normals is lit where there are lights for its layer (Light.h); without any it keeps its own colours.
class MeshRenderer : public Renderer {
public:
    Held<MeshAsset> mesh;

    const Mesh& Lit(); // as it is drawn now
    void Draw(Drawing& drawing) override;

private:
    Mesh lit_;
};

// Its copies stand where the buffers say, whatever the place of its own object.
class InstanceRenderer : public Renderer {
public:
    Held<MeshAsset> mesh;
    Instances instances;
    // How many indices and how many copies, the first index, and two that OpenGL ES 3.0 has no use for. It has no
    // indirect draw either, so they are read from here.
    std::array<uint32_t, 5> arguments{};

    void Draw(Drawing& drawing) override;

private:
    Mesh drawn_;
};

} // namespace engine
