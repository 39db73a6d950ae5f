#include "game/data/DataCache.h"

#include "engine/base/Strings.h"
#include "engine/script/HookKept.h"
#include "game/config/Settings.h"
#include "game/config/rows/StoryRows.h"
#include "game/config/rows/TextRows.h"
#include "game/data/HeroInfo.h"
#include "game/facade/Tol.h"
#include "game/framework/base/BaseMono.h"
#include "game/net/Request.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"

struct DataCache::Members
    : MEMBERS(DataCache, m_isLeader, m_isTeam, missionID, m_currentFriendId, m_queryRankID, m_supportIndex,
              m_backAction, m_wave, LastChapter, OpenBattleType, m_enemyTeam, m_myTeam, m_rival, battleEnter, chaosId,
              functionSwitcher, m_dialogId, m_endAct, levelisup, m_lastUserExp, newheadicon, dailyCheckin,
              ShowedGLinkHome, p_HeroList, m_currentHeroId, m_currentEquipType, m_currentWeaponId, m_currentHoleIndex,
              m_currentNewsId, m_quitAct, m_protoTeam, m_aniIndex, m_plotId, m_battleEndReq, m_battleBackGUI,
              m_examPanelBackGUI, UnlockHeroIDs, m_examReq, m_myExamReq, m_myGroupRankReq, m_examTimes, equipId, IntDic,
              mailDescDic, IsFromHome, m_stiMarks, m_guideNoviceData) {};
RECORDS(DataCache);

DataCache& Session() { return *Tol::inst().dataCache; }

const std::vector<Ptr<HeroInfo>>& DataCache::m_HeroList() {
    HOOK_RETURN_KEPT(std::vector<Ptr<HeroInfo>>, this);
    if (p_HeroList.empty()) Tol::inst().OrderHeroList();
    return p_HeroList;
}

Ptr<HeroInfo> DataCache::LinkedHero(int number) {
    constexpr int lastPlace = 999;
    if (number > lastPlace) return BaseMono::GetHeroInfo(number);
    Tol::inst().OrderHeroList(); // heroes may have joined or levelled up since
    const auto& list = m_HeroList();
    return number >= 0 && !list.empty() ? list[std::min(size_t(number), list.size() - 1)] : nullptr;
}

const std::vector<int>& DataCache::m_openQuality() {
    HOOK_RETURN_KEPT(std::vector<int>, this);
    if (p_openQuality.empty())
        if (auto& row = Tol::inst().GetExcelData<SysconfData>(settings::FilteredQualities))
            p_openQuality = BaseData::SplitToInt32ListError(row->value, '|', 0);
    return p_openQuality;
}

const std::vector<std::string>& DataCache::moveanilist() {
    HOOK_RETURN_KEPT(std::vector<std::string>, this);
    if (m_moveanilist.empty()) {
        auto& row = Tol::inst().GetExcelData<SysconfData>(settings::HeroAnimations);
        m_moveanilist = engine::Split(row ? row->value : "", "|"); // never empty, since they are played in turn
    }
    return m_moveanilist;
}

// ---- the guide

void DataCache::SetGuideProgressId(int id) {
    HOOK(this, id);
    p_guideProgressId = id;
    m_guideNoviceData = Tol::inst().GetExcelData<GuidenoviceData>(id);
}

bool DataCache::HaveWaitGuide(int waitType) const {
    HOOK_RETURN(this, waitType);
    return m_guideNoviceData && m_guideNoviceData->waitType == waitType;
}

// ---- ways back

void DataCache::SaveBackGUI(const std::string& openGUI, const std::string& backGUI) {
    HOOK(this, openGUI, backGUI);
    p_backGUINameDic[openGUI] = backGUI;
}

void DataCache::DeleteBackGUI(const std::string& openGUI) {
    HOOK(this, openGUI);
    p_backGUINameDic.erase(openGUI);
}

bool DataCache::HaveBackGUI(const std::string& openGUI, std::string& backGUI) const {
    HOOK_RETURN(this, openGUI, engine::hook::Out(backGUI));
    auto found = p_backGUINameDic.find(openGUI);
    backGUI = found == p_backGUINameDic.end() ? "" : found->second;
    return found != p_backGUINameDic.end();
}

void DataCache::HomeClearAllBack() {
    HOOK(this);
    p_backGUINameDic.clear();
}

void DataCache::SaveReturnScreenResName(const std::string& backScreenResName, const std::string& nextScreenResName) {
    HOOK(this, backScreenResName, nextScreenResName);
    ReturnScreenResNameDic[nextScreenResName] = backScreenResName;
}

std::string DataCache::GetReturnScreenResName(const std::string& currentScreenResName) const {
    HOOK_RETURN(this, currentScreenResName);
    auto found = ReturnScreenResNameDic.find(currentScreenResName);
    return found == ReturnScreenResNameDic.end() ? "HomePanel" : found->second;
}

void DataCache::RemoveReturnScreenResName(const std::string& nextScreenResName) {
    HOOK(this, nextScreenResName);
    ReturnScreenResNameDic.erase(nextScreenResName);
}

void DataCache::SaveReturnScreenTag(const std::string& backScreenResName, int tag) {
    HOOK(this, backScreenResName, tag);
    ReturnScreenTag[backScreenResName] = tag;
}

int DataCache::GetReturnScreenTag(const std::string& currentScreenResName) const {
    HOOK_RETURN(this, currentScreenResName);
    auto found = ReturnScreenTag.find(currentScreenResName);
    return found == ReturnScreenTag.end() ? 0 : found->second;
}

void DataCache::RemoveReturnScreenTag(const std::string& backScreenResName) {
    HOOK(this, backScreenResName);
    ReturnScreenTag.erase(backScreenResName);
}

void DataCache::ClearAllReturn() {
    HOOK(this);
    ReturnScreenResNameDic.clear();
    ReturnScreenTag.clear();
}

static PerGame<bool> shielded; // set by SetshieldClickevent; routines use a ClickShield

bool DataCache::shieldClickevent() {
    HOOK_RETURN();
    return *shielded || ClickShield::Up();
}

void DataCache::SetshieldClickevent(bool on) {
    HOOK(on);
    *shielded = on;
}

int DataCache::GuideProgressId() const {
    HOOK_RETURN(this);
    return p_guideProgressId;
}
