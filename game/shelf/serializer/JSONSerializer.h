// Records as JSON, and named assets stored as JSON in the client's own content.
//
//   Ptr<Pet> pet = JSONSerializer::Deserialize<Pet>(text);        local pet = JSONSerializer.Deserialize("Pet", text)
//   std::string back = JSONSerializer::Serialize(pet);            local back = JSONSerializer.Serialize(pet)
#pragma once
#include "game/shelf/serializer/ObjSerializer.h"

namespace Rovorovur {

class JSONSerializer {
public:
    template <class T> static Ptr<T> Deserialize(std::string_view text) {
        return ObjSerializer::Deserialize<Ptr<T>>(Parse(text));
    }
    template <class T> static std::string Serialize(const T& value) { return Write(ObjSerializer::Serialize(value)); }

    // For scripts: records registered with SERIALIZABLE.
    static Value Deserialize(const std::string& type, const std::string& text);
    static std::string Serialize(const Value& record);

private:
    static Tree Parse(std::string_view text); // throws if it isn't JSON
    static std::string Write(const Tree& tree);
};

class SerializableAsset {
public:
    virtual ~SerializableAsset() = default;
    static Value Get(const std::string& type, const std::string& name); // for scripts
    static void Flush();                                                // the next Get reads the file again

    std::string name;

protected:
    static OrderedMap<std::string, std::weak_ptr<SerializableAsset>>& s_table(); // by name, whatever their type
    static std::optional<std::string> TextAt(const std::string& path);
};

// The base of one kind of such assets. `Config().GetPath(name)` returns the path of an asset's text.
template <class Self, ISerializableAssetConfig Config> class SerializableAssetOf : public SerializableAsset {
public:
    static Ptr<Self> Get(const std::string& assetName) { // shared as long as somebody holds it; or null
        if (assetName.empty()) return nullptr;
        if (auto known = s_table()[assetName].lock()) return Ptr<Self>(known, &dynamic_cast<Self&>(*known));
        s_table().erase(assetName);
        const auto text = LoadText(assetName);
        const Ptr<Self> asset = text ? JSONSerializer::Deserialize<Self>(*text) : nullptr;
        if (!asset) return nullptr;
        asset->name = assetName;
        s_table()[assetName] = asset;
        return asset;
    }
    static std::optional<std::string> LoadText(const std::string& assetName) {
        return TextAt(Config().GetPath(assetName));
    }
    static bool Contains(const std::string& assetName) { return LoadText(assetName).has_value(); }

    struct Ref { // written as the asset's name
        std::string m_name;
        Ptr<Self> value() const { return Get(m_name); }
        Tree Serialize() const { return Tree(m_name); }
        void Deserialize(const Tree& tree) { m_name = ObjSerializer::Deserialize<std::string>(tree); }
    };
};

} // namespace Rovorovur
