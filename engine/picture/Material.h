// How a surface is drawn: a shader by name and the values for it.
#pragma once
#include "engine/base/Color.h"
#include "engine/base/Vector.h"
#include "engine/picture/Texture.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

class Material : public Asset {
public:
    Material() = default;
    explicit Material(std::string shader);
    Held<Material> Copy() const; // the same shader and values

    const std::string& Shader() const { return shader_; }
    bool Has(std::string_view property) const; // the shader knows it
    float GetFloat(std::string_view property) const;
    void SetFloat(std::string_view property, float value);
    Color GetColor(std::string_view property) const;
    void SetColor(std::string_view property, Color value);
    Held<Texture> GetTexture(std::string_view property = "_MainTex") const;
    void SetTexture(std::string_view property, Held<Texture> texture);
    Vector2 MainOffset() const { return offset_; }
    void SetMainOffset(Vector2 offset) { offset_ = offset, ++version_; }
    bool Keyword(std::string_view keyword) const;
    void SetKeyword(std::string_view keyword, bool on);
    uint32_t Version() const { return version_; } // grows with every change

private:
    friend class Graphics;
    std::string shader_ = "UI/Default";
    std::vector<std::pair<std::string, Vector4>> values_;
    std::vector<std::pair<std::string, Held<Texture>>> textures_;
    std::vector<std::string> keywords_;
    Vector2 offset_;
    uint32_t version_ = 1;
};

} // namespace engine
