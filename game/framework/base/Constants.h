// Texts that several parts of the game share: keys of preferences, colours, names of animations and layers.
#pragma once

struct SystemConst { // Keys of settings, and the text shown instead of a completed progress.
    static constexpr const char* SOUND_ON_TYPE = "sound_on_type";
    static constexpr const char* SOUND_VOLUME_TYPE = "sound_volume_type";
    static constexpr const char* MAX_PROGRESS_DESC = "--/--";
    static constexpr const char* QuestionTime = "QuestionTime";
    static constexpr const char* BATTLE_SPEED = "battle_speed_{0}";
    static constexpr const char* BATTLE_AUTO = "battle_auto_{0}";
};

struct TextColorConst { // Colours in rich text.
    static constexpr const char* red = "<color=#FF3254>{0}</color>";
    static constexpr const char* green = "<color=#50FF27>{0}</color>";
    static constexpr const char* yellow = "<color=#FFF000>{0}</color>";
    static constexpr const char* gray = "<color=#ABABAB>{0}</color>";
};

struct AniConst { // Animations of units and props.
    static constexpr const char* IDLE1 = "idle1";
    static constexpr const char* HURT1 = "hurt1";
    static constexpr const char* IDLE2 = "idle2";
    static constexpr const char* DEAD1 = "dead1";
    static constexpr const char* IDLE1WIN = "idlewin1";
    static constexpr const char* LOSE1 = "lose1";
    static constexpr const char* IDLE1LOSE = "weak1";
    static constexpr const char* READY = "ready";
    static constexpr const char* RUN1 = "run1";
    static constexpr const char* DOWN1 = "down1";
    static constexpr const char* WIN1 = "win1";
    static constexpr const char* PROPIN = "in"; // for scripts
    static constexpr const char* WEAK1 = "weak1";
    static constexpr const char* PROPLOOP = "loop"; // for scripts
    static constexpr const char* BLOCK1 = "block1";
    static constexpr const char* PROPUSE = "use";
    static constexpr const char* SHOW = "show"; // a boss enters
    static constexpr const char* CASTER = "caster";
};

struct LayerConst { // The layers by name. `GameLayers.cpp` numbers them.
    static constexpr const char* Default = "Default";
    static constexpr const char* RootUI = "RootUI";
    static constexpr const char* TransparentFX = "TransparentFX";
    static constexpr const char* AnimationClone = "AnimationClone";
    static constexpr const char* Water = "Water";
    static constexpr const char* BattleNumber = "BattleNumber";
    static constexpr const char* UI = "UI";
    static constexpr const char* hide = "hide";
    static constexpr const char* Terrain = "Terrain";
    static constexpr const char* GuideMeshRender = "GuideMeshRender";
    static constexpr const char* AI = "AI";
    static constexpr const char* ScreenMask = "ScreenMask";
    static constexpr const char* SkillShow = "SkillShow";
};

struct ConfigConst { // Keys of the device's preferences.
    static constexpr const char* Notification_Energy = "Config_Notification_Energy";
    static constexpr const char* Notification_Activity = "Config_Notification_Activity";
    static constexpr const char* HighFrameRate = "Config_HighFrameRate";
    static constexpr const char* PlayedGameOpenning = "PlayedGameOpenning";
    static constexpr const char* AI_AutoPathFinding = "AI_AutoPathFinding";
    static constexpr const char* CS_Last_Login_Uid = "CS_Last_Login_Uid";
    static constexpr const char* CS_Last_Login_User_Uid = "CS_Last_Login_User_Uid";
    static constexpr const char* CS_Last_Login_Pwd = "CS_Last_Login_Pwd";
    static constexpr const char* CS_Last_Server_IP = "CS_Last_Server_IP";
    static constexpr const char* CS_Last_Server_Port = "CS_Last_Server_Port";
    static constexpr const char* CS_Last_Guest_ID = "CS_Last_Guest_ID";
    static constexpr const char* CS_Last_User_ID = "CS_Last_User_ID";
    static constexpr const char* NoticeNotAutoShow = "NoticeNotAutoShow"; // for scripts
    static constexpr const char* NoticeLastShowTime = "NoticeLastShowTime";
    static constexpr const char* Store_Reviewed = "Store_Reviewed";
    static constexpr const char* Store_Reviewed_User = "Store_Reviewed_User{0}";
    static constexpr const char* Store_Reviewed_User_Lv = "Store_Reviewed_User{0}_Lv{1}";
    static constexpr const char* LanguageType = "LanguageType";
    static constexpr const char* LanguageCVType = "LanguageCVType";
    static constexpr const char* isPlayedOpeningCutScene = "isPlayedOpeningCutScene"; // for scripts
    static constexpr const char* LoginToken = "LoginToken";
    static constexpr const char* LastLoginTokenRetail = "LastLoginTokenRetail"; // for scripts
    static constexpr const char* ChinaPayType = "ChinaPayType";
    static constexpr const char* SavedLoginNickName = "SavedLoginNickName";
    static constexpr const char* SaveLoginInfo = "SaveLoginInfo";
    static constexpr const char* Last_SaveLoginInfo = "Last_SaveLoginInfo";
    static constexpr const char* CheckAssetsRandomInt = "CheckAssetsRandomInt";
    static constexpr const char* CheckAssetsRandomInt_new = "CheckAssetsRandomInt_new";
    static constexpr const char* Editor_ShowMapIndex = "Editor_ShowMapIndex";
    static constexpr const char* Editor_ShowAIWeight = "Editor_ShowAIWeight";
    static constexpr const char* Config_GameAgree = "Config_GameAgree";
};
