#include "game/ui/widgets/MeshRendererMask.h"

#include "engine/picture/Material.h"

CLASS(MeshRendererMask, Base<SkeletonShaderEdit>);

void MeshRendererMask::OnCreate() {
    SkeletonShaderEdit::OnCreate();
    ActiveChange = false;
}

Held<engine::Material> MeshRendererMask::GetReplaceMaterial(const Held<engine::Material>& source) {
    auto copy = SkeletonShaderEdit::GetReplaceMaterial(source);
    if (copy->Has("_Stencil")) copy->SetFloat("_Stencil", 1);
    if (copy->Has("_StencilComp")) copy->SetFloat("_StencilComp", 3); // draws only where the mask has been drawn
    return copy;
}
