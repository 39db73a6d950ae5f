// Records kept as assets: settings, tables, catalogues. A class registers its fields and is filled from JSON; the file
// has the class's name, or names the class:
//
//   struct GameSetting : DataAsset { float volume = 1; std::vector<std::string> servers; };
//   CLASS(GameSetting, Base<DataAsset>, Member<&GameSetting::volume>, Member<&GameSetting::servers>);
//
//   GameSetting.data                 { "volume": 0.5, "servers": ["a", "b"] }
//   TestSetting.data                 { "class": "GameSetting", "volume": 0 }
//
// They can also be created at run time with MakeAsset, and destroyed with Unload.
#pragma once
#include "engine/content/Assets.h"
#include "engine/io/Json.h"
#include "engine/object/ClassInfo.h"

namespace engine {

class DataAsset : public Asset {
public:
    DataAsset();
    ~DataAsset() override;

    // Fills the registered fields. Large tables override it with a faster reader.
    virtual void Fill(const JsonValue& json, const AssetFile& file);

    // All that exist, loaded or created, the oldest first.
    static const std::vector<DataAsset*>& All();
};

// The settings of a class: the file with its name, or else the first loaded asset of this class; null without any.
template <class T> Held<T> SettingsOf() {
    std::string_view name = ClassOf<T>().name;
    if (auto found = Assets::Load<T>(name)) return found;
    for (DataAsset* one : DataAsset::All())
        if (T* fits = dynamic_cast<T*>(one); fits && fits->Alive()) return fits;
    return nullptr;
}

class TextAsset : public Asset { // a text, or bytes of any kind
public:
    std::string text;
};

} // namespace engine
