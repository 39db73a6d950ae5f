#include "game/shelf/CombineMeshAndMaterials.h"

#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Packing.h"

using engine::Material, engine::MeshRenderer;

CLASS(CombineMeshAndMaterials, Base<Component>, Call<&CombineMeshAndMaterials::CombineMesh>);

static Held<Material> MaterialOf(const MeshRenderer& renderer) {
    return renderer.materials.empty() || !renderer.materials[0] ? Material::DefaultUI() : renderer.materials[0];
}

void CombineMeshAndMaterials::CombineMesh() {
    constexpr int gap = 10, side = 4096;
    auto sources = Owner().GetAllInChildren<MeshRenderer>(false);
    std::erase_if(sources, [this](auto* one) { return &one->Owner() == &Owner() || !one->mesh; });
    if (sources.empty()) return;

    const auto white = engine::MakeAsset<engine::Texture>("white", 1, 1, std::vector{Color::White.Bytes()});
    std::vector<engine::TexturePart> textures;
    for (auto* source : sources) {
        const auto own = MaterialOf(*source)->GetTexture();
        textures.push_back({own ? own : white});
    }
    const engine::Packing atlas = engine::Pack(textures, gap, side, side);
    if (!atlas.texture) return engine::LogError("The textures below \"{0}\" don't fit on one", Name());

    const auto whole = engine::MakeAsset<engine::MeshAsset>(Name());
    for (size_t i = 0; i < sources.size(); ++i) {
        const engine::Rect& place = atlas.uvs[i];
        for (const uint32_t index : sources[i]->mesh->indices)
            whole->indices.push_back(uint32_t(whole->vertices.size()) + index);
        for (engine::Vertex vertex : sources[i]->mesh->vertices) {
            vertex.position = sources[i]->GetTransform().ToWorld(vertex.position);
            vertex.uv = place.Min() + vertex.uv * place.Size();
            whole->vertices.push_back(vertex);
        }
        for (const Vector3 normal : sources[i]->mesh->NormalsAt(sources[i]->GetTransform()))
            whole->normals.push_back(normal);
    }
    if (whole->normals.size() != whole->vertices.size()) whole->normals.clear(); // some of them had none
    auto& combined = Owner().Add<MeshRenderer>();
    combined.mesh = whole;
    combined.materials = {MaterialOf(*sources[0])->Copy()};
    combined.materials[0]->SetTexture("_MainTex", atlas.texture);
    for (auto* source : sources) source->Owner().SetActive(false);
}
