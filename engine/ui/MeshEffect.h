// A component beside a graphic that changes its finished mesh: outlines, spacing of letters. Each time the mesh is
// built, every one gets it, in the order of components.
#pragma once

namespace engine {

struct Mesh;

class MeshEffect {
public:
    virtual ~MeshEffect() = default;
    virtual void ChangeMesh(Mesh& mesh) = 0;
};

} // namespace engine
