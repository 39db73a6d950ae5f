// The shaders by name: their source, and what materials can set. Available even without a graphics card.
#pragma once
#include "engine/base/Vector.h"

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

struct ShaderProperty {
    enum Kind : uint8_t { Number, Color, Texture } kind;
    std::string_view name;
    Vector4 value; // the default
};

struct ShaderInfo {
    std::string_view name, fragment;
    std::vector<ShaderProperty> properties;
    std::vector<std::string_view> keywords; // each is defined in the source if a material has it on

    static const ShaderInfo* Find(std::string_view name); // null for an unknown one
    static const ShaderInfo& Default();
    static std::string_view Vertex(); // the vertex shader for all
    const ShaderProperty* Property(std::string_view property) const;
};

} // namespace engine
