// What one build of the game is: its edition, the id under which servers and tables know it, and a few values of the
// presentation. Nothing changes them at run time.
#pragma once
#include "engine/base/Curve.h"
#include "game/config/Editions.h"
#include "game/config/LanguageType.h"
#include "game/framework/core/SingletonScriptableObject.h"

struct AudioMixGroupSetting { // which sounds play into which group of the mixer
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
    bool hasPhone = false;                      // the stand-in phone is there
    bool m_skipTest = true;
    float CRIT_ScaleTime = 0.4f; // seconds in which the number of a critical hit grows
    float DarkColor = 0.45f;     // by how much darkened units lower red, green and blue
    engine::Curve HitAnimationCure{{{0, 0, 0, 2}, {1, 0, -2, 0}}}; // how numbers of critical hits grow
    engine::Curve NormalAnimationCure = HitAnimationCure;
    LanguageType DefaultLang = LanguageType::cn; // for devices in a language that the game doesn't have
    std::vector<AudioMixGroupSetting> AudioGroups;
    std::string PackVersion = "0.0.0", AssetBundleVersion = "0.0.0";

    // The editions are the files of content/editions/. Choosing one puts what it says of the edition in place of what
    // this file says; that is done before anything else. False for a name that no edition has.
    static std::vector<std::string> Editions();
    static bool ChooseEdition(const std::string& name);

    // Each raises its version by one and answers the new one.
    std::string RollPackVersion();
    std::string RollAssetBundleVersion();
};
