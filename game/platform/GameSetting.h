// What defines one build of the game: its edition, the id by which servers and tables know it, and a few values of the
// presentation. They don't change at run time.
#pragma once
#include "engine/base/Curve.h"
#include "game/config/Editions.h"
#include "game/config/LanguageType.h"
#include "game/framework/core/SingletonScriptableObject.h"

struct AudioMixGroupSetting { // which sounds go to which group of the mixer
    int audioType = 0;
    std::string group;
    struct Members;
};

class GameSetting : public SingletonScriptableObject<GameSetting> {
public:
    TargetRetail retailID = TargetRetail::TapTap_7;
    BuildRetail retail_build = BuildRetail::TapTap;
    std::string handler = "SDKHandler_GamePot"; // the class of the channel
    std::string store = "StoreManager_SDK";     // the class of the store
    bool isDesktop = false;                     // the player may choose the window's size and mode
    bool hasPhone = false;                      // has the stand-in phone
    bool m_skipTest = true;
    float CRIT_ScaleTime = 0.4f; // seconds in which the number of a critical hit grows
    float DarkColor = 0.45f;     // how much red, green and blue are lowered for darkened units
    engine::Curve HitAnimationCure{{{0, 0, 0, 2}, {1, 0, -2, 0}}}; // how numbers of critical hits grow
    engine::Curve NormalAnimationCure = HitAnimationCure;
    LanguageType DefaultLang = LanguageType::cn; // for devices in a language that the game doesn't have
    std::vector<AudioMixGroupSetting> AudioGroups;
    std::string PackVersion = "0.0.0", AssetBundleVersion = "0.0.0";

    // The editions are the files in content/editions/. Choosing one replaces what these settings say about the edition;
    // do it before anything else. False for an unknown name.
    static std::vector<std::string> Editions();
    static bool ChooseEdition(const std::string& name);

    // Each increments its version and returns the new one.
    std::string RollPackVersion();
    std::string RollAssetBundleVersion();
};
