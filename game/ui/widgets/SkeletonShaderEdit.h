// Draws a figure with copies of its materials, so that they can be changed for it alone, as long as it is enabled.
#pragma once
#include "game/Common.h"

namespace engine {
class FigureRenderer;
class Material;
class Renderer;
} // namespace engine

class SkeletonShaderEdit : public Component {
public:
    bool ActiveChange = true, isDirty = false; // for templates and scripts; the first is off for a mask
    Ref<engine::Renderer> m_Renderer;          // whose materials are copied
    Ref<engine::FigureRenderer> skeletonRenderer;
    OrderedMap<Held<engine::Material>, Held<engine::Material>> m_materialTable; // each copy by what it is a copy of
    int ShaderChange = 0;                                                       // 1 once the copies were made
    int cacheCount = 0;                                                         // of materials, when that was

    void OnCreate() override;
    void OnEnable() override { SetMaterial(); }
    void Update() override;
    void OnDisable() override { ClearMaterial(); }

    void SetMaterial();
    void ClearMaterial();
    virtual Held<engine::Material> GetReplaceMaterial(const Held<engine::Material>& source);
};
