#include "game/shelf/extensions/MediaExtensions.h"

#include "engine/content/Template.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/sound/SoundSource.h"

namespace TolvanEngine::Extensions {

// ---- templates

SceneObject& CreateInstance(std::string_view templateName) {
    auto found = engine::Assets::Load<engine::Template>(templateName);
    if (!found) throw std::invalid_argument(engine::Format("There is no template \"{0}\"", templateName));
    return found->Copy();
}
void RaiseNotOnTemplate(std::string_view templateName, const std::type_info& type) {
    throw std::invalid_argument(
        engine::Format("The template \"{0}\" has no {1}", templateName, engine::PlainName(type)));
}
Ref<SceneObject> CreateInstance(const SceneObject* go, ObjectOf parent) {
    if (!go) return nullptr;
    return parent ? &Instantiate(*go, parent) : &Instantiate(*go);
}

// ---- pictures

float AsceptRadio(const engine::Texture& texture) { return float(texture.Width()) / float(texture.Height()); }

void Scale(engine::Mesh& mesh, float scale) { Scale(mesh, Vector3::One * scale); }
void Scale(engine::Mesh& mesh, Vector3 scale) {
    for (auto& vertex : mesh.vertices) vertex.position = vertex.position * scale;
}

// ---- particles and sounds

void FlipNormals(engine::MeshAsset& mesh) {
    for (Vector3& normal : mesh.normals) normal = -normal;
}

void EnableEmission(engine::ParticleSystem& particleSystem, bool enabled) { particleSystem.emitting = enabled; }
void PlayEnable(engine::ParticleSystem& particleSystem) {
    EnableEmission(particleSystem, true);
    for (auto* one : particleSystem.Owner().GetAllInChildren<engine::ParticleSystem>(true)) one->Restart();
}

void PlayAudioClip(engine::SoundSource& audioSource, Held<engine::SoundClip> audioClip, bool loop, float volume) {
    if (!audioClip) return;
    audioSource.clip = std::move(audioClip);
    audioSource.loop = loop;
    audioSource.volume = volume;
    audioSource.Play();
}

} // namespace TolvanEngine::Extensions
