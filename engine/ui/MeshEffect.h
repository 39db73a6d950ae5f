// A component beside a graphic that changes its finished mesh: outlines, spacing of letters. Called each time the mesh
// is built, in the order of the components.
#pragma once

namespace engine {

struct Mesh;

class MeshEffect {
public:
    virtual ~MeshEffect() = default;
    virtual void ChangeMesh(Mesh& mesh) = 0;
};

} // namespace engine
