// The base of settings that are shipped with the game and read as a singleton. The file has the class's name.
//
//   class GameSetting : public SingletonScriptableObject<GameSetting> { public: float volume = 1; };
//   CLASS(GameSetting, Base<engine::DataAsset>, Member<&GameSetting::volume>);
#pragma once
#include "engine/content/DataAsset.h"
#include "game/Common.h"

template <class T> class SingletonScriptableObject : public engine::DataAsset {
public:
    static std::string FileName() { return engine::ClassOf<T>().name; }
    static std::string ResourcePath() { return FileName(); }

    static Held<T> Instance() { // null if there is no such file
        Held<T>& held = *_instance();
        // Built in: a download must not change it.
        if (!held) held = dynamic_cast<T*>(engine::Assets::BuiltIn().Load(FileName(), typeid(T)).get());
        if (!held) held = engine::SettingsOf<T>();
        return held;
    }
    static Held<T> GetInstance() { return Instance(); }
    static bool hasInstance() { return bool(*_instance()); }

private:
    static PerGame<Held<T>>& _instance() {
        static PerGame<Held<T>> held;
        return held;
    }
};
