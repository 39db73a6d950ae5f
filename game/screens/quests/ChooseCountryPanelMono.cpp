#include "game/screens/quests/ChooseCountryPanelMono.h"

#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/net/web/ProtocolGame_HttpRequest.h"
#include "game/net/web/ServerConst.h"
#include "game/net/wire/ErrorCode.h"
#include "game/ui/kit/UIEventListener.h"

using Tolvan::W5::Common::ErrorCode;

SCREEN(ChooseCountryPanelMono, KEEPS(ChooseCountryPanelMono, m_activitiMainId, signs, m_currentSign));

namespace {
enum { CheerFor = 80003179 };
} // namespace

Ptr<ResultData> ChooseCountryPanelMono::RowOf(int sign) {
    Ptr<ResultData> lowest;
    if (auto rows = Tol::inst().GetExcelDic<ResultData>())
        for (auto& [id, row] : *rows)
            if (row->sign == sign && (!lowest || id < lowest->id)) lowest = row;
    return lowest;
}

void ChooseCountryPanelMono::DemandOpen(int activityId, std::vector<int> teams) {
    HOOK(this, activityId, teams);
    m_activitiMainId = activityId;
    signs = std::move(teams);
    ShowDetail();
}

void ChooseCountryPanelMono::Start() {
    HOOK(this);
    RegisterHttpRequestCallBack(ServerConst::WorldCup_Fan, [this](auto request) { WorldCupFanBack(request); });
    UIEventListener::Get(*n.mask.SceneObject(), false).onClick = [this](SceneObject&) { CloseThis(); };
}

// The template has one item; more are copies of it. Those left over are hidden.
void ChooseCountryPanelMono::ShowDetail() {
    HOOK(this);
    std::vector<Ptr<ResultData>> teams;
    for (int sign : signs)
        if (auto team = RowOf(sign)) teams.push_back(team);
    SceneObject& grid = *n.countryGrid.SceneObject();
    while (grid.ChildCount() < int(teams.size())) n.spr_country.SceneObject()->Copy(&grid);
    for (int i = 0; i < grid.ChildCount(); ++i) {
        grid.Child(i).SetActive(i < int(teams.size()));
        if (i < int(teams.size())) InitItem(grid.Child(i), teams[size_t(i)]);
    }
}

void ChooseCountryPanelMono::InitItem(SceneObject& item, Ptr<ResultData> team) {
    HOOK(this, item, team);
    UINode(item).freshSprite(team->icon).click([this, team] { OnClickItem(team); });
    if (SceneObject* label = item.FindInTree("lbl_teamName")) UINode(*label).text(team->nameId);
}

void ChooseCountryPanelMono::OnClickItem(Ptr<ResultData> team) {
    HOOK(this, UIEventListener::Clicked(), team);
    auto back = [this, team] {
        m_currentSign = team->sign;
        ProtocolGame_HttpRequest::WorldCup_Fan(m_activitiMainId, m_currentSign);
    };
    ask(CheerFor, {this, back}, team->NameByWord());
}

void ChooseCountryPanelMono::WorldCupFanBack(Ptr<HttpRequest> request) {
    HOOK(this, request);
    if (!request) return tips(words::NotSent);
    if (request->isError()) return tips(ErrorCode::ServerError);
    int refusal = 0;
    if (!engine::TryParse(request->text(), refusal)) return;
    if (refusal != 0) return tips(refusal);
    Tol::inst().dataCache->IntDic[m_activitiMainId] = m_currentSign;
    Notify(NotifyConst::UI_WORLDCUP_FLAG_REFRESH);
    CloseThis();
}
