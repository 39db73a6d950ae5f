// Helpers for templates, pictures, meshes, particles and sounds.
#pragma once
#include "game/shelf/extensions/ObjectExtensions.h"

namespace engine {
class MeshAsset;
class ParticleSystem;
class SoundClip;
class SoundSource;
class Texture;
struct Mesh;
} // namespace engine

namespace TolvanEngine::Extensions {

// ---- copies of templates, loaded by name or given. Copies with a parent are placed exactly on it.
SceneObject& CreateInstance(std::string_view templateName); // throws if there is none of that name
[[noreturn]] void RaiseNotOnTemplate(std::string_view templateName, const std::type_info& type);
template <class T> T& CreateInstance(std::string_view templateName) { // throws if it has no T; the copy stays
    T* found = CreateInstance(templateName).Get<T>();
    if (!found) RaiseNotOnTemplate(templateName, typeid(T));
    return *found;
}
Ref<SceneObject> CreateInstance(const SceneObject* go, ObjectOf parent = nullptr); // null for null
template <std::derived_from<Component> T> Ref<T> CreateInstance(const Ref<T>& cmp, ObjectOf parent = nullptr) {
    Ref<SceneObject> copy = CreateInstance(cmp ? &cmp->Owner() : nullptr, parent);
    return copy ? static_cast<T*>(&TwinIn(*copy, *cmp)) : nullptr;
}

// ---- pictures
float AsceptRadio(const engine::Texture& texture); // width / height

void Scale(engine::Mesh& mesh, float scale);
void Scale(engine::Mesh& mesh, Vector3 scale);
void FlipNormals(engine::MeshAsset& mesh); // its triangles keep their winding

// ---- particles and sounds
void EnableEmission(engine::ParticleSystem& particleSystem, bool enabled);
void PlayEnable(engine::ParticleSystem& particleSystem); // from the beginning, with those below it
void PlayAudioClip(engine::SoundSource& audioSource, Held<engine::SoundClip> audioClip, bool loop = false,
                   float volume = 1); // without a clip it continues the current one

} // namespace TolvanEngine::Extensions
