#include "engine/picture/Material.h"

#include "engine/base/Log.h"
#include "engine/picture/Shaders.h"

#include <algorithm>

namespace engine {

namespace {
template <class List, class T> void Put(List& list, std::string_view name, T value) {
    auto at = std::ranges::lower_bound(list, name, {}, [](auto& entry) -> std::string_view { return entry.first; });
    if (at != list.end() && at->first == name)
        at->second = std::move(value);
    else
        list.emplace(at, std::string(name), std::move(value));
}
template <class List> auto Find(const List& list, std::string_view name) {
    auto at = std::ranges::find_if(list, [&](auto& entry) { return entry.first == name; });
    return at == list.end() ? nullptr : &at->second;
}
} // namespace

Material::Material(std::string shader) { SetShader(std::move(shader)); }

void Material::SetShader(std::string shader) {
    if (!ShaderInfo::Find(shader))
        LogWarning("No shader \"{0}\"; \"{1}\" draws instead", shader, ShaderInfo::Default().name);
    shader_ = std::move(shader);
}

Held<Material> Material::Copy() const {
    auto copy = MakeAsset<Material>(name);
    copy->shader_ = shader_;
    copy->values_ = values_;
    copy->textures_ = textures_;
    copy->keywords_ = keywords_;
    copy->offset_ = offset_;
    return copy;
}

Held<Material> Material::DefaultUI() {
    static auto* one = new Held<Material>(MakeAsset<Material>("Default UI Material"));
    return *one;
}

bool Material::Has(std::string_view property) const {
    const ShaderInfo* shader = ShaderInfo::Find(shader_);
    return shader && shader->Property(property);
}

Vector4 Material::Get(std::string_view property) const {
    if (auto* own = Find(values_, property)) return *own;
    const ShaderInfo* shader = ShaderInfo::Find(shader_);
    const ShaderProperty* known = shader ? shader->Property(property) : nullptr;
    return known ? known->value : Vector4();
}
void Material::Set(std::string_view property, Vector4 value) { Put(values_, property, value); }

float Material::GetFloat(std::string_view property) const { return Get(property).x; }
void Material::SetFloat(std::string_view property, float value) { Set(property, {value, 0, 0, 0}); }
Color Material::GetColor(std::string_view property) const {
    Vector4 v = Get(property);
    return {v.x, v.y, v.z, v.w};
}
void Material::SetColor(std::string_view property, Color c) { Set(property, {c.r, c.g, c.b, c.a}); }

Held<Texture> Material::GetTexture(std::string_view property) const {
    auto* own = Find(textures_, property);
    return own ? *own : nullptr;
}
void Material::SetTexture(std::string_view property, Held<Texture> texture) {
    Put(textures_, property, std::move(texture));
}

bool Material::Keyword(std::string_view keyword) const { return std::ranges::count(keywords_, keyword); }
void Material::SetKeyword(std::string_view keyword, bool on) {
    if (Keyword(keyword) == on) return;
    if (on)
        keywords_.emplace(std::ranges::lower_bound(keywords_, keyword), keyword);
    else
        std::erase(keywords_, keyword);
}

bool Material::LooksLike(const Material& other) const {
    if (this == &other) return true;
    auto sameValue = [](auto& a, auto& b) { return a.first == b.first && a.second.SameKey(b.second); };
    return shader_ == other.shader_ && offset_.SameKey(other.offset_) && keywords_ == other.keywords_ &&
           textures_ == other.textures_ && std::ranges::equal(values_, other.values_, sameValue);
}

} // namespace engine
