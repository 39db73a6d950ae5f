// How a surface is drawn: a shader by name and the values for it.
//
// The shaders: "UI/Default" (also for sprites and skeletons), "UI/Default-GrayScale", "UI/Add" (adds its light to what
// is behind it), and "UI/Text" for distance fields, with these values:
//   dilate                                    thickens the letters, as a fraction of the field's range (0.1 is a lot)
//   keyword OUTLINE_ON:  outlineColor, outlineWidth (the same fractions)
//   keyword UNDERLAY_ON: underlayColor, underlayX, underlayY (-1 to 1 of the field's reach), underlayDilate,
//                        underlaySoftness
// All have "_MainTex", "_Color", "_Stencil" and "_StencilComp": with 1 and 3 a mesh is drawn only inside the
// interface's mask that was drawn last before it.
//
// Alpha: colours and pixels in the program have straight alpha: half-transparent red is (1, 0, 0, 0.5). On the way to
// the card everything is premultiplied, and all blending there is source + (1 - source alpha) * behind. So edges show
// no fringes, and what a camera has drawn into a texture can be drawn like any other picture.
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
    Held<Material> Copy() const;       // the same name, shader and values
    static Held<Material> DefaultUI(); // "Default UI Material", for graphics without their own

    const std::string& Shader() const { return shader_; }
    void SetShader(std::string shader);        // keeps the values
    bool Has(std::string_view property) const; // whether the shader has it
    float GetFloat(std::string_view property) const;
    void SetFloat(std::string_view property, float value);
    Color GetColor(std::string_view property) const;
    void SetColor(std::string_view property, Color value);
    Held<Texture> GetTexture(std::string_view property = "_MainTex") const;
    void SetTexture(std::string_view property, Held<Texture> texture);
    Vector2 MainOffset() const { return offset_; }
    void SetMainOffset(Vector2 offset) { offset_ = offset; }
    bool Keyword(std::string_view keyword) const;
    void SetKeyword(std::string_view keyword, bool on);
    bool LooksLike(const Material& other) const; // whether both draw the same and can share a draw call

private:
    friend class Graphics;
    Vector4 Get(std::string_view property) const; // its own value or the shader's
    void Set(std::string_view property, Vector4 value);
    std::string shader_ = "UI/Default";
    std::vector<std::pair<std::string, Vector4>> values_;
    std::vector<std::pair<std::string, Held<Texture>>> textures_;
    std::vector<std::string> keywords_; // sorted
    Vector2 offset_;
};

} // namespace engine
