// Materials as content, see docs/art.md.
#include "engine/base/Log.h"
#include "engine/content/AssetSource.h"
#include "engine/io/Json.h"
#include "engine/picture/Material.h"
#include "engine/picture/Shaders.h"

namespace engine {

namespace {
void SetValue(Material& material, const AssetFile& file, std::string_view name, const JsonValue& value) {
    const ShaderInfo* shader = ShaderInfo::Find(material.Shader());
    const ShaderProperty* property = shader ? shader->Property(name) : nullptr;
    std::string text;
    float number = 0;
    Color32 color;
    ReadJson(value, text);
    if (!property)
        LogWarning("{0}: the shader \"{1}\" has no \"{2}\"", file.Place(), material.Shader(), name);
    else if (property->kind == ShaderProperty::Number) {
        ReadJson(value, number);
        material.SetFloat(name, number);
    } else if (property->kind == ShaderProperty::Texture)
        material.SetTexture(name, file.Load<Texture>(text));
    else if (TryParse(text, color))
        material.SetColor(name, color);
    else
        LogWarning("{0}: \"{1}\" is not a colour", file.Place(), text);
}

Held<Material> LoadMaterial(const AssetFile& file) {
    Held<Material> material;
    ParseJson(file.bytes, [&](const JsonValue& json) {
        std::string shader = "UI/Default";
        std::vector<std::string> keywords;
        if (const JsonValue* value = JsonMember(json, "shader")) ReadJson(*value, shader);
        if (const JsonValue* value = JsonMember(json, "keywords")) ReadJson(*value, keywords);
        material = MakeAsset<Material>(file.name, shader);
        for (auto& keyword : keywords) material->SetKeyword(keyword, true);
        EachMember(json, [&](std::string_view name, const JsonValue& value) {
            if (name != "shader" && name != "keywords") SetValue(*material, file, name, value);
        });
    });
    return material;
}
} // namespace

ASSET_KIND(Material, ".material", LoadMaterial);

} // namespace engine
