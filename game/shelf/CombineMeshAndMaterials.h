// Merges the meshes below its object into one, with their textures on one. The result lies in the world's space, so the
// object should stand at the origin.
#pragma once
#include "game/Common.h"

class CombineMeshAndMaterials : public Component {
public:
    void CombineMesh();
};
