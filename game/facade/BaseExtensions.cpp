#include "game/facade/BaseExtensions.h"

#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/FeatureLock.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/Enumerations.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/campaign/ChapterDescPanelMono.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <algorithm>

using Tolvan::W5::Common::ChapterType, Tolvan::W5::Common::OperationCode;

static constexpr int MissionIsClosed = 80130038, ChapterIsClosed = 80007004;

CLASS(BaseExtensions, Base<BaseMono>, KEEPS(BaseExtensions, m_inited), Call<&BaseExtensions::TurnTo>,
      Call<&BaseExtensions::OpenSectionPanel>, Call<&BaseExtensions::OpenChapter>,
      Call<&BaseExtensions::IsOpenChapter>);

BaseExtensions& Tol::m_extensions() {
    if (!p_extensions) {
        CreateManagers();
        p_extensions = &TolvanKing->GetOrAdd<BaseExtensions>();
        p_extensions->Init();
    }
    return *p_extensions;
}

void BaseExtensions::Init() {
    HOOK(this);
    if (std::exchange(m_inited, true)) return;
    RegisterDataProccessCallBack(OperationCode::GetSections,
                                 {this, [this](Ptr<Tolvan::W5::Net::Request> answer) { OpenSection(answer); }});
}

// ---- links

static int PlayerLevel() {
    auto& user = DataCenter::Instance()->User;
    return user ? user->Level : 0;
}

// Whether a link with a lock such as "30*80150066" is open. If not, tells the player why with the word after the star.
static bool IsOpen(const std::string& lock) {
    const auto parts = engine::Split(lock, "*");
    int condition = 0, word = 0;
    if (parts.empty() || !engine::TryParse(parts[0], condition)) return true;
    if (parts.size() > 1 && !engine::TryParse(parts[1], word)) word = 0;

    if (FeatureLock{condition}.IsMet()) return true;
    if (condition != FeatureLock::Locked)
        FeatureLock{condition}.Tell(word);
    else if (word >= 1)
        Tol::inst().TipsText(word); // the link is always closed, so its word names no level
    return false;
}

void BaseExtensions::TurnToOption(const std::string& text, Action<> onClickClose, GUIScreen* guiScreen) {
    HOOK(this, text, onClickClose, guiScreen);
    if (text.empty()) return;
    if (int target = 0; engine::TryParse(text, target)) return TurnTo(target, std::move(onClickClose));
    const auto parts = engine::Split(text, "|");
    if (parts.size() > 3 && !IsOpen(parts[3])) return;

    enum { OnTop, InPlaceOfCaller, InPlaceOfAll };
    int mode = OnTop;
    if (parts.size() > 1 && !engine::TryParse(parts[1], mode))
        return engine::LogError("the jump \"{0}\" doesn't say how its screen opens", text);
    if (guiScreen && guiScreen->LayerType() == GUILayerType::Normal)
        Tol::inst().dataCache->SaveReturnScreenResName(guiScreen->Name(), parts[0]);
    const std::string param = parts.size() > 2 ? parts[2] : "";
    const bool closes = mode == InPlaceOfCaller || mode == InPlaceOfAll;
    GUIScreenManager::ShowScreen(
        parts[0],
        [param](Ref<GUIScreen> screen) {
            if (!param.empty()) screen->DemandOpen(param);
        },
        closes ? guiScreen : nullptr, mode == InPlaceOfAll);
}

void BaseExtensions::TurnTo(int turnToId, Action<> backClose) {
    HOOK(this, turnToId, backClose);
    if (turnToId <= 0) return;
    if (turnToId <= 100) {
        Tol::inst().dataCache->LastChapter = 0;
        return OpenChapter(0, turnToId - 1);
    }
    const auto row = Tol::inst().dataManager.TryGetBaseData(turnToId);
    if (row && row->baseDataType == DataEnum::Mission) {
        if (!IsSectionOpening(turnToId)) return TextTips(MissionIsClosed);
        backClose();
        OpenReadyPanel(static_cast<const MissionData&>(*row));
    } else if (row && row->baseDataType == DataEnum::Chapter) {
        if (!DataCenter::Instance()->Chapters.contains(turnToId)) return TextTips(ChapterIsClosed);
        OpenSection(turnToId, std::move(backClose));
    } else
        engine::LogError("跳转ID填错了");
}

// ---- chapters

void BaseExtensions::OpenSection(int chapterId, Action<> onClickClose) {
    HOOK(this, chapterId, onClickClose);
    if (std::ranges::count(DataCenter::Instance()->RequestedSections, chapterId))
        OpenSectionPanel(chapterId, std::move(onClickClose));
    else
        Tolvan::W5::Net::ProtocolGame_SendRequest::GetSections(chapterId);
}

void BaseExtensions::OpenSection(Ptr<Tolvan::W5::Net::Request> answer) {
    HOOK(this, answer);
    const int chapterId = answer->Res->Int32_0;
    DataCenter::Instance()->RequestedSections.push_back(chapterId);
    OpenSectionPanel(chapterId, {});
}

void BaseExtensions::OpenSectionPanel(int chapterId, Action<> onClickClose) {
    HOOK(this, chapterId, onClickClose);
    Tol::inst().dataCache->LastChapter = chapterId;
    onClickClose();
    auto& player = *DataCenter::Instance();
    if (player.IsChapterDesc(chapterId))
        GUIScreenManager::ShowScreen("ChapterDescPanel", [](Ref<GUIScreen> screen) {
            if (auto* foreword = dynamic_cast<ChapterDescPanelMono*>(screen.get()))
                foreword->DemandByChapterID(Tol::inst().dataCache->LastChapter);
        });
    if (player.Chapters.contains(chapterId))
        return GUIScreenManager::ShowScreen("BattleSectionPanel", {}, nullptr, true);
    auto& row = Tol::inst().GetExcelData<ChapterData>(chapterId);
    GUIScreenManager::ShowScreen(
        "BattleChapterPanel",
        [group = row ? row->grouping : 0](Ref<GUIScreen> screen) { screen->DemandOpen(std::to_string(group)); },
        nullptr, true);
}

void BaseExtensions::OpenChapter(int chapterId, int _OpenBattleType) {
    HOOK(this, chapterId, _OpenBattleType);
    Tol::inst().dataCache->OpenBattleType = _OpenBattleType;
    if (!DataCenter::Instance()->Chapters.empty()) OpenChapterFinal(chapterId, {});
}

void BaseExtensions::OpenChapterFinal(int chapterId, Action<> onClickClose) {
    HOOK(this, chapterId, onClickClose);
    onClickClose();
    GUIScreenManager::ShowScreen("BattleChapterPanel", {}, nullptr, true);
}

// ---- what opens them

std::vector<BaseExtensions::Condition> BaseExtensions::Conditions(std::string_view text) {
    HOOK_RETURN(text);
    std::vector<Condition> conditions;
    auto& player = *DataCenter::Instance();
    for (auto& part : engine::Split(text, "|")) {
        int v[3] = {};
        const auto values = engine::Split(part, "*");
        if (values.empty() || !engine::TryParse(values[0], v[0]) || v[0] < 1 || v[0] > 3) continue;
        const size_t needed = v[0] == 1 ? 2 : 3;
        bool readable = values.size() >= needed;
        for (size_t i = 1; readable && i < needed; ++i) readable = engine::TryParse(values[i], v[i]);
        if (!readable) engine::LogError("the condition \"{0}\" can't be read", part);

        if (v[0] == 1) {
            conditions.push_back({1, 0, v[1], readable && PlayerLevel() >= v[1]});
            continue;
        }
        auto hero = player.Heros.find(v[1]);
        const bool opened = hero != player.Heros.end() && hero->second->State == HeroInfo::HeroState::Opened;
        const int reached = !opened ? 0 : v[0] == 2 ? hero->second->Level : hero->second->Star;
        conditions.push_back({v[0], v[1], v[2], readable && opened && reached >= v[2]});
    }
    return conditions;
}

bool BaseExtensions::IsChapterClear(int chapterId) {
    HOOK_RETURN(chapterId);
    auto missions = Tol::inst().GetExcelDic<MissionData>();
    return !missions || std::ranges::all_of(*missions, [&](auto& mission) {
        return mission.second->chapter != chapterId || IsSectionClear(mission.first);
    });
}

bool BaseExtensions::IsOpenChapter(int chapterId) {
    HOOK_RETURN(chapterId);
    auto& row = Tol::inst().GetExcelData<ChapterData>(chapterId);
    if (!row || !Tol::VersionOpen(row->versionOpen)) return false;
    if (row->Is(ChapterType::FriendChallenge)) return true;
    return std::ranges::all_of(Conditions(row->unlockCondition), &Condition::met) &&
           (row->precedentChapter <= 0 || IsChapterClear(row->precedentChapter)) &&
           (row->front <= 0 || IsSectionClear(row->front));
}
