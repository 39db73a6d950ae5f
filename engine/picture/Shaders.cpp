#include "engine/picture/Shaders.h"

#include <algorithm>

namespace engine {

namespace {
constexpr std::string_view vertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 place;
layout(location = 2) in vec4 tint;
layout(location = 3) in vec2 more;
uniform mat4 projection;
uniform vec2 offset;
uniform vec4 _Color;
out vec2 uv;
out vec4 color;
out vec2 extra;
#ifdef COPIES
layout(location = 4) in vec4 copyPlace;
layout(location = 5) in vec4 copyTurn;
layout(location = 6) in vec4 copyColor;
#endif
void main() {
    vec3 at = position;
    color = tint * _Color;
#ifdef COPIES
    at += 2.0 * cross(copyTurn.xyz, cross(copyTurn.xyz, at) + copyTurn.w * at);
    at = at * copyPlace.w + copyPlace.xyz;
    color *= copyColor;
#endif
    gl_Position = projection * vec4(at, 1.0);
    uv = place + offset;
    color.rgb *= color.a;
    extra = more;
}
)";

// A piece without a texture has extra.x 1, so that it can share a draw call with the pictures around it. With extra.y 1
// it adds its light to what is behind it.
constexpr std::string_view picture = R"(
void main() {
    result = mix(texture(_MainTex, uv), vec4(1.0), extra.x) * color;
    result.a *= 1.0 - extra.y;
}
)";
constexpr std::string_view gray = R"(
void main() {
    result = mix(texture(_MainTex, uv), vec4(1.0), extra.x) * color;
    result.rgb = vec3(dot(result.rgb, vec3(0.269, 0.528, 0.103))); // a tenth darker, for the light words on it
    result.a *= 1.0 - extra.y;
}
)";
constexpr std::string_view add = R"(
void main() { result = vec4((mix(texture(_MainTex, uv), vec4(1.0), extra.x) * color).rgb, 0.0); }
)";
// Draws a mask, of which only the shape counts.
constexpr std::string_view mask = R"(
void main() {
    result = mix(texture(_MainTex, uv), vec4(1.0), extra.x) * color;
    if (result.a < 0.01) discard;
}
)";
constexpr std::string_view text = R"(
uniform float dilate;
uniform vec4 outlineColor;
uniform float outlineWidth;
uniform vec4 underlayColor;
uniform float underlayX, underlayY, underlayDilate, underlaySoftness;
vec4 Multiplied(vec4 c) { return vec4(c.rgb * c.a, c.a); }
// How much of the pixel is covered by a letter whose edge has moved out by `growth`. The edge stays within the
// distance field: otherwise a small, bold, outlined letter would fill its whole rectangle.
float Cover(float field, float growth, float soft) {
    float edge = max(0.5 - dilate - extra.y - growth, 0.5 * soft);
    return clamp((field - edge) / soft + 0.5, 0.0, 1.0);
}
void main() {
    vec2 size = vec2(textureSize(_MainTex, 0));
    vec2 across = fwidth(uv * size);
    float field = texture(_MainTex, uv).a;
    // How much the field changes from one pixel of the screen to the next.
    float soft = max(extra.x > 0.0 ? extra.x * 0.5 * (across.x + across.y) : fwidth(field), 0.001);
    float face = Cover(field, 0.0, soft);
    result = color * face;
#ifdef OUTLINE_ON
    result += Multiplied(outlineColor) * color.a * max(Cover(field, outlineWidth, soft) - face, 0.0);
#endif
#ifdef UNDERLAY_ON
    vec2 reach = 0.5 / max(extra.x, 0.001) / size;
    float below = texture(_MainTex, uv - vec2(underlayX, underlayY) * reach).a;
    result += Multiplied(underlayColor) * color.a * (1.0 - result.a) *
              Cover(below, underlayDilate, soft + underlaySoftness);
#endif
}
)";
// For a camera's effect. Everything random in it changes once per film frame.
constexpr std::string_view oldFilm = R"(
uniform float _TimeX, _FramePerSecond, _Contrast, _Burn, _SceneCut, _Fade;
uniform vec4 _ScreenResolution;
float Chance(vec2 p) { return fract(sin(dot(p, vec2(12.9898, 78.233))) * 43758.5453); }
void main() {
    float frame = mod(floor(_TimeX * _FramePerSecond), 97.0);
    vec4 seen = texture(_MainTex, uv + (vec2(Chance(vec2(frame, 1.0)), Chance(vec2(frame, 2.0))) - 0.5) * 0.004 * _SceneCut);
    float light = (dot(seen.rgb, vec3(0.299, 0.587, 0.114)) - 0.5) * _Contrast + 0.5;
    light *= 0.92 + 0.12 * Chance(vec2(frame, 3.0));
    light *= 1.0 - 1.3 * dot(uv - 0.5, uv - 0.5);
    light += 0.12 * (Chance(floor(uv * _ScreenResolution.xy * 0.5) * 0.01 + frame) - 0.5) + _Burn * 0.5;
    if (abs(uv.x - 2.0 * Chance(vec2(frame, 4.0))) * _ScreenResolution.x < 1.0) light *= 0.6;
    vec3 brown = clamp(light * vec3(1.12, 0.96, 0.74), 0.0, 1.0) * seen.a;
    result = mix(texture(_MainTex, uv), vec4(brown, seen.a), _Fade);
}
)";

const std::vector<ShaderInfo>& All() {
    static const auto* all = [] {
        using enum ShaderProperty::Kind;
        std::vector<ShaderProperty> common = {{Texture, "_MainTex"},
                                              {Color, "_Color", {1, 1, 1, 1}},
                                              {Number, "_Stencil"},
                                              {Number, "_StencilComp", {8, 0, 0, 0}}};
        auto letters = common;
        letters.insert(letters.end(), {{Number, "dilate"},
                                       {Color, "outlineColor", {0, 0, 0, 1}},
                                       {Number, "outlineWidth"},
                                       {Color, "underlayColor", {0, 0, 0, 0.5f}},
                                       {Number, "underlayX"},
                                       {Number, "underlayY"},
                                       {Number, "underlayDilate"},
                                       {Number, "underlaySoftness"}});
        auto film = common;
        film.insert(film.end(), {{Number, "_TimeX"},
                                 {Number, "_FramePerSecond", {15, 0, 0, 0}},
                                 {Number, "_Contrast", {1, 0, 0, 0}},
                                 {Number, "_Burn"},
                                 {Number, "_SceneCut", {1, 0, 0, 0}},
                                 {Number, "_Fade", {1, 0, 0, 0}},
                                 {Color, "_ScreenResolution"}});
        return new std::vector<ShaderInfo>{{"UI/Default", picture, common, {}},
                                           {"UI/Default-GrayScale", gray, common, {}},
                                           {"UI/Add", add, common, {}},
                                           {"UI/Text", text, letters, {"OUTLINE_ON", "UNDERLAY_ON"}},
                                           {"Custom/TV_Old_Movie", oldFilm, film, {}},
                                           {"Mask", mask, common, {}}};
    }();
    return *all;
}
} // namespace

const ShaderInfo* ShaderInfo::Find(std::string_view name) {
    auto found = std::ranges::find(All(), name, &ShaderInfo::name);
    return found == All().end() ? nullptr : &*found;
}
const ShaderInfo& ShaderInfo::Default() { return All().front(); }
std::string_view ShaderInfo::Vertex() { return vertex; }

const ShaderProperty* ShaderInfo::Property(std::string_view property) const {
    auto found = std::ranges::find(properties, property, &ShaderProperty::name);
    return found == properties.end() ? nullptr : &*found;
}

} // namespace engine
