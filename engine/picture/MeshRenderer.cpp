#include "engine/picture/MeshRenderer.h"

#include "engine/base/Normals.h"
#include "engine/content/AssetSource.h"
#include "engine/io/Json.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "engine/picture/Light.h"

#include <boost/json/value.hpp>

namespace engine {

CLASS(MeshRenderer, Base<Renderer>, Member<&MeshRenderer::mesh>);
CLASS(InstanceRenderer, Base<Renderer>, Member<&InstanceRenderer::mesh>);

static Held<MeshAsset> LoadMesh(const AssetFile& file) {
    JsonValue json;
    if (!ParseJson(file.bytes, json)) return nullptr;
    auto list = [&]<class T>(const char* name, std::vector<T> numbers) {
        if (const JsonValue* found = JsonMember(json, name)) ReadJson(*found, numbers);
        return numbers;
    };
    const std::vector<float> none;
    const auto positions = list("positions", none), uvs = list("uvs", none), normals = list("normals", none);
    auto mesh = MakeAsset<MeshAsset>(file.name);
    for (size_t i = 0; i < positions.size() / 3; ++i) {
        mesh->vertices.push_back({{positions[3 * i], positions[3 * i + 1], positions[3 * i + 2]}});
        if (2 * i + 1 < uvs.size()) mesh->vertices.back().uv = {uvs[2 * i], uvs[2 * i + 1]};
        if (3 * i + 2 < normals.size())
            mesh->normals.push_back({normals[3 * i], normals[3 * i + 1], normals[3 * i + 2]});
    }
    for (const int index : list("triangles", std::vector<int>())) {
        if (size_t(index) >= mesh->vertices.size()) return nullptr;
        mesh->indices.push_back(uint32_t(index));
    }
    return mesh;
}
ASSET_KIND(MeshAsset, ".mesh", LoadMesh);

std::vector<Vector3> MeshAsset::NormalsAt(const Transform& place) const {
    if (normals.size() != vertices.size()) return {};
    const Matrix4 toLocal = place.WorldToLocal();
    std::vector<Vector3> turned;
    for (const Vector3 normal : normals) turned.push_back(NormalToWorld(toLocal, normal));
    return turned;
}

const Mesh& MeshRenderer::Lit() {
    const auto lights = Light::On(Owner().Layer());
    const auto normals = lights.empty() ? std::vector<Vector3>() : mesh->NormalsAt(GetTransform());
    if (normals.empty()) return *mesh;

    constexpr Color ambient{0.2f, 0.2f, 0.2f, 1};
    lit_ = *mesh;
    for (size_t i = 0; i < normals.size(); ++i) {
        Vertex& corner = lit_.vertices[i];
        Color sum = ambient;
        for (const Light* light : lights)
            sum = sum + light->Reaching(GetTransform().ToWorld(corner.position), normals[i]);
        corner.color = (Color(corner.color) * sum.WithAlpha(1)).Bytes();
    }
    return lit_;
}

void MeshRenderer::Draw(Drawing& drawing) {
    if (mesh && !mesh->Empty() && SeenBy(drawing)) drawing.Add(MakePiece(drawing, Lit(), nullptr));
}

void InstanceRenderer::Draw(Drawing& drawing) {
    if (!mesh || !SeenBy(drawing)) return;
    const size_t first = std::min<size_t>(arguments[2], mesh->indices.size());
    const size_t count = std::min<size_t>(arguments[0], mesh->indices.size() - first);
    drawn_.vertices = mesh->vertices;
    drawn_.indices.assign(mesh->indices.begin() + long(first), mesh->indices.begin() + long(first + count));
    Piece piece = MakePiece(drawing, drawn_, nullptr);
    piece.world = nullptr;
    piece.instances = &instances;
    piece.copies = uint32_t(std::min<size_t>(arguments[1], instances.places.size()));
    if (count > 0 && piece.copies > 0) drawing.Add(piece);
}

} // namespace engine
