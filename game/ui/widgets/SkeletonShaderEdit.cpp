#include "game/ui/widgets/SkeletonShaderEdit.h"

#include "engine/skeleton/FigureRenderer.h"

CLASS(SkeletonShaderEdit, Base<Component>,
      KEEPS(SkeletonShaderEdit, m_Renderer, skeletonRenderer, ShaderChange, cacheCount),
      Member<&SkeletonShaderEdit::ActiveChange>, Member<&SkeletonShaderEdit::isDirty>);

static constexpr std::string_view copyMark = "_EditReplace";

void SkeletonShaderEdit::OnCreate() {
    m_Renderer = Owner().Get<engine::Renderer>();
    skeletonRenderer = Owner().Get<engine::FigureRenderer>();
    ShaderChange = 0;
}

void SkeletonShaderEdit::Update() {
    if (!m_Renderer || m_Renderer->materials.empty()) return;
    if (m_materialTable.empty() || int(m_Renderer->materials.size()) != cacheCount) SetMaterial();
}

void SkeletonShaderEdit::SetMaterial() {
    if (!skeletonRenderer) skeletonRenderer = Owner().Get<engine::FigureRenderer>();
    if (!skeletonRenderer) return;
    if (!m_Renderer) m_Renderer = skeletonRenderer.get();
    auto& materials = m_Renderer->materials;
    if (!m_materialTable.empty() && cacheCount == int(materials.size())) return;
    for (auto& source : materials) {
        if (!source || source->name.ends_with(copyMark) || m_materialTable.contains(source)) continue;
        auto copy = GetReplaceMaterial(source);
        m_materialTable.try_emplace(source, copy);
        skeletonRenderer->Replace(source, copy);
    }
    ShaderChange = 1;
    cacheCount = int(materials.size());
}

void SkeletonShaderEdit::ClearMaterial() {
    if (skeletonRenderer) skeletonRenderer->ClearReplaced();
    m_materialTable.clear();
}

Held<engine::Material> SkeletonShaderEdit::GetReplaceMaterial(const Held<engine::Material>& source) {
    auto copy = source->Copy();
    copy->name += copyMark;
    return copy;
}
