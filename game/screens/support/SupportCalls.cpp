#include "game/screens/support/SupportCalls.h"

#include "engine/text/RichText.h"
#include "game/config/DataManager.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/net/wire/Enumerations.h"
#include "game/net/wire/ErrorCode.h"
#include "game/ui/kit/Screen.h"

using namespace Tolvan::W5::Common;

static constexpr int AnsweredAlready = 80380027, SomebodyOnTheWay = 80380029;

bool support::IsCleared(const Call& call) { return call.State == CarnivalState::Clear; }

bool support::IsOfFriend(const Call& call) {
    auto& friends = DataCenter::Instance()->friendDic;
    return friends.contains(call.FriendId) && friends.at(call.FriendId)->State == FriendState::Friend;
}

std::string support::OwnerName(const Call& call) { return engine::WithoutMarkup(call.FriendName.value_or("")); }

Ptr<MissionData> support::MissionOf(const Call& call) {
    return Tol::inst().dataManager.TryGet<MissionData>(call.SectionId);
}

void support::Answer(const Call& call) {
    if (IsCleared(call)) return BaseMono::TextTips(AnsweredAlready);
    if (call.State == CarnivalState::Parades) return BaseMono::TextTips(SomebodyOnTheWay);
    const auto mission = MissionOf(call);
    if (!mission) return BaseMono::TextTips(ErrorCode::CanNotSupport);
    auto& session = *Tol::inst().dataCache;
    session.m_currentFriendId = call.FriendId;
    session.m_supportIndex = call.Id;
    session.m_battleBackGUI = "SupportPanel";
    BaseMono::OpenReadyPanel(*mission);
}
