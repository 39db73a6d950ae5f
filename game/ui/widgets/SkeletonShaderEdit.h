// While enabled, draws a figure with copies of its materials, so that they can be changed for it alone.
#pragma once
#include "game/Common.h"

namespace engine {
class FigureRenderer;
class Material;
class Renderer;
} // namespace engine

class SkeletonShaderEdit : public Component {
public:
    bool ActiveChange = true, isDirty = false; // for templates and scripts; a mask has ActiveChange off
    Ref<engine::Renderer> m_Renderer;          // whose materials are copied
    Ref<engine::FigureRenderer> skeletonRenderer;
    OrderedMap<Held<engine::Material>, Held<engine::Material>> m_materialTable; // from each original to its copy
    int ShaderChange = 0;                                                       // 1 once the copies were made
    int cacheCount = 0;                                                         // the number of materials at that time

    void OnCreate() override;
    void OnEnable() override { SetMaterial(); }
    void Update() override;
    void OnDisable() override { ClearMaterial(); }

    void SetMaterial();
    void ClearMaterial();
    virtual Held<engine::Material> GetReplaceMaterial(const Held<engine::Material>& source);
};
