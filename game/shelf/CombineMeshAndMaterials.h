// Merges the meshes below its object into one, and their textures into one. The result is in world space, so the object
// should be at the origin.
#pragma once
#include "game/Common.h"

class CombineMeshAndMaterials : public Component {
public:
    void CombineMesh();
};
