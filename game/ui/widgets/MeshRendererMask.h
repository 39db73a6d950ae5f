// Shows the figure only inside the mask drawn before it.
#pragma once
#include "game/ui/widgets/SkeletonShaderEdit.h"

class MeshRendererMask : public SkeletonShaderEdit {
public:
    void OnCreate() override;
    Held<engine::Material> GetReplaceMaterial(const Held<engine::Material>& source) override;
};
