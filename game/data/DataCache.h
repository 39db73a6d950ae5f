// What the client remembers between screens until the game restarts: which battle is entered and with whom, what is
// shown, and where each screen goes back to. The facade owns it: Session().missionID.
#pragma once
#include "game/Common.h"
#include "game/framework/base/ClickShield.h"

#include <array>

class HeroInfo;
struct GuidenoviceData;

namespace Tolvan::W5::Common {
struct ProtoRival;
struct ProtoTeam;
} // namespace Tolvan::W5::Common
namespace Tolvan::W5::Net {
class Request;
}

class DataCache {
public:
    using Request = Tolvan::W5::Net::Request;

    // ---- the battle
    bool m_isLeader = false, m_isTeam = false;
    int missionID = 21990100;      // to be entered, or being fought
    int64_t m_currentFriendId = 0; // who lends support
    int64_t m_queryRankID = 0;     // whose ranked record is requested
    int m_supportIndex = 0;
    Action<> m_backAction; // replaces the default way back from a battle
    float m_wave = 0;
    int LastChapter = 0, OpenBattleType = 0;
    std::array<Ptr<HeroInfo>, 4> m_enemyTeam, m_myTeam;
    Ptr<Tolvan::W5::Common::ProtoRival> m_rival;
    std::string battleEnter = "Empty"; // the scene before and after a battle
    int chaosId = 0;

    OrderedMap<int, int> functionSwitcher; // the server's values for switch rows, by their id

    int m_dialogId = 0;             // the dialogue's first line
    Action<> m_endAct;              // called after the dialogue
    static bool shieldClickevent(); // true while touches are ignored
    static void SetshieldClickevent(bool on);

    // ---- news about the player
    bool levelisup = false;       // the new level hasn't been shown yet
    int m_lastUserExp = 0;        // before the last answer
    std::vector<int> newheadicon; // for scripts
    int dailyCheckin = 0;         // not 0: the check-in needn't open by itself
    bool ShowedGLinkHome = false;
    bool eventsRefused = false; // the lobby has asked for the events, and only got a refusal
    bool keepRefused = false;   // the server has refused to let the player keep what a key has drawn

    // ---- what is shown
    const std::vector<Ptr<HeroInfo>>& m_HeroList(); // in order: opened ones first, then by level
    std::vector<Ptr<HeroInfo>> p_HeroList;
    // The hero that a link refers to: up to 999 an index into m_HeroList(), else an id. Null if there is no such hero.
    Ptr<HeroInfo> LinkedHero(int number);
    int m_currentHeroId = 0, m_currentEquipType = 0, m_currentWeaponId = 0, m_currentHoleIndex = 0;
    int m_currentNewsId = 0; // a unit in the battle
    Action<> m_quitAct;      // called by the menu bar's back button
    Ptr<Tolvan::W5::Common::ProtoTeam> m_protoTeam;
    const std::vector<int>& m_openQuality();
    const std::vector<std::string>& moveanilist(); // the animations that a hero plays when tapped, in turn
    int m_aniIndex = 0;
    int m_plotId = 0; // for scripts
    Ptr<Request> m_battleEndReq;
    std::string m_battleBackGUI, m_examPanelBackGUI; // screens to go back to
    std::vector<int> UnlockHeroIDs;                  // for scripts
    Ptr<Request> m_examReq, m_myExamReq, m_myGroupRankReq;
    int m_examTimes = 0;
    std::string equipId;         // the piece that EquipUpPanel raises
    OrderedMap<int, int> IntDic; // the team chosen in an event, by activity
    OrderedMap<int, std::string> mailDescDic;
    bool IsFromHome = false;
    std::array<int, 2> m_stiMarks{};

    // ---- the guide
    int GuideProgressId() const;
    void SetGuideProgressId(int id); // 0 for none
    bool HaveWaitGuide(int waitType) const;
    Ptr<GuidenoviceData> m_guideNoviceData; // the current step

    // ---- ways back, by the asset names of screens
    void SaveBackGUI(const std::string& openGUI, const std::string& backGUI);
    void DeleteBackGUI(const std::string& openGUI);
    bool HaveBackGUI(const std::string& openGUI, std::string& backGUI) const;
    void HomeClearAllBack();

    void SaveReturnScreenResName(const std::string& backScreenResName, const std::string& nextScreenResName);
    std::string GetReturnScreenResName(const std::string& currentScreenResName) const; // "HomePanel" if none is known
    void RemoveReturnScreenResName(const std::string& nextScreenResName);
    void SaveReturnScreenTag(const std::string& backScreenResName, int tag); // the tab it was on
    int GetReturnScreenTag(const std::string& currentScreenResName) const;
    void RemoveReturnScreenTag(const std::string& backScreenResName);
    void ClearAllReturn();

    struct Members;

private:
    int p_guideProgressId = 0;
    std::vector<int> p_openQuality;
    std::vector<std::string> m_moveanilist;
    OrderedMap<std::string, std::string> p_backGUINameDic, ReturnScreenResNameDic;
    OrderedMap<std::string, int> ReturnScreenTag;
};

DataCache& Session(); // that of the running game
