#include "game/screens/hero/HeroBreakMono.h"

#include "game/config/Settings.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/DataCenter.h"
#include "game/data/DataTool.h"
#include "game/data/UserInfo.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/Constants.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/net/Request.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/screens/hero/HeroRules.h"
#include "game/screens/items/EquipItemMono.h"
#include "game/ui/kit/FigureShelf.h"
#include "game/ui/kit/UIEventListener.h"

using engine::Tween;

CLASS(HeroBreakMono, Base<BaseMono>,
      KEEPS(HeroBreakMono, prohero, acdata, asdata, m_fashion, canbreak, br, effdelay, effitemlist),
      Call<&HeroBreakMono::TransHeroStarUp>, Call<&HeroBreakMono::TestAni>);

namespace {
constexpr int BreakWord = 80190005;
constexpr int FigureOrder = 101;
constexpr float FigureScale = 1.8f, IconHeight = 250, IconStep = 250, IconSeconds = 0.5f, CheerSeconds = 1;

std::string Amount(int64_t shown, bool enough) {
    return Format("<color={0}>{1}</color>", enough ? "#ffffff" : "#ff5039", shown);
}
} // namespace

void HeroBreakMono::TransHeroStarUp(Ptr<HeroInfo> h) {
    HOOK(this, h);
    prohero = h;
    acdata = h->Prototype;
    asdata = Tol::inst().GetExcelData<ActorshowData>(acdata->actorShowId);
    m_fashion = heroes::OutfitOf(*acdata);
}

void HeroBreakMono::AssignElement() {
    HOOK(this);
    n = BaseNode::Of<HerobreakNode>(Owner());
    ReplaceMultilanguage(Owner());
}

void HeroBreakMono::Start() {
    HOOK(this);
    AssignElement();
    n.btn_closebreak.click([this] { CloseHeroBreak(); });
    if (!prohero) return engine::LogError("The break-through board has no hero");
    RefreshBreakBoard();
    if (m_fashion) n.spr_breakcard.sprite(m_fashion->skillShow);
    auto look = FigureShelf::LookOf(asdata.get(), {0, -150, -20}, FigureOrder);
    look.scale *= FigureScale;
    FigureShelf::Of(n.obj_breakspine).Show(FigureShelf::ModelOf(*prohero), look);
    UIEventListener::Get(*n.obj_breakeffwig.SceneObject(), false).onClick = [this](SceneObject&) { ShowTemp(); };
    UIEventListener::Get(*n.templabelwig.SceneObject(), false).onClick = [this](SceneObject&) { HideTemp(); };
    reply(OperationCode::HeroStarUp, [this](auto request) { HeroBreakBack(request); });
}

SceneObject* HeroBreakMono::herospine() const { return FigureShelf::Of(n.obj_breakspine).Shown(); }

void HeroBreakMono::RefreshBreakBoard() {
    HOOK(this);
    if (m_fashion) n.spr_herocard.sprite(m_fashion->card);
    const bool highest = prohero->Star == heroes::Setting(settings::MostStars);
    Ptr<ActorbreachData> now, next;
    GetActorBreachData(prohero->Id, prohero->Star, n.obj_herostarBefore.SceneObject().get(), now);
    if (!highest) GetActorBreachData(prohero->Id, prohero->Star + 1, n.obj_herostarAfter.SceneObject().get(), next);
    ShowValues({n.lbl_lv, n.lbl_heroatk, n.lbl_herodef, n.lbl_herohp, n.lbl_herores}, now.get(), prohero->Level);
    ShowValues({n.lbl_lvafter, n.lbl_heroatkafter, n.lbl_herodefafter, n.lbl_herohpafter, n.lbl_heroresafter},
               next.get(), now ? now->maxLevel : prohero->Level);
    n.obj_upwig.show(!highest);
    n.obj_staruplimit.show(highest);
    br = now ? DataTool::Parser(now->cost) : nullptr;
    ShowPrice();

    int missing = 0;
    canbreak = now && !highest && prohero->Level == now->maxLevel && (!br || DataTool::IsEnough(*br, missing));
    n.btn_herobreak.sprite(canbreak ? "common_btn_buttontype3" : "common_btn_unablebuttontype3");
    n.lbl_btnlab.text("<color={0}>{1}</color>", canbreak ? "#5cbeed" : "#ababab", Tol::inst().Word(BreakWord));
    if (canbreak)
        n.btn_herobreak.click([this] { ClickHeroBreak(); });
    else
        UIEventListener::Remove(*n.btn_herobreak.SceneObject());
}

void HeroBreakMono::ShowValues(const Column& column, const ActorbreachData* star, int level) {
    auto value = [&](const std::string& base, float ActorbreachData::* more) {
        return star ? DataTool::ToInt32String(DataTool::StringToSingle(base, level) + star->*more) : "";
    };
    column.mostLevel.text(star ? std::to_string(star->maxLevel) : "");
    column.attack.text(value(acdata->atk, &ActorbreachData::atk));
    column.defence.text(value(acdata->def, &ActorbreachData::def));
    column.health.text(value(acdata->hp, &ActorbreachData::hp));
    column.runeDefence.text(value(acdata->magicDef, &ActorbreachData::magicDef));
}

void HeroBreakMono::ShowPrice() {
    const auto player = DataCenter::Instance();
    const int coins = br ? br->Coins : 0;
    n.lbl_money.text(Amount(coins, player->GetXCount(Tol::GoldId, false) >= coins));
    SceneObject& grid = *n.obj_materialgrid.SceneObject();
    int place = 0;
    if (br)
        for (auto& [item, needed] : br->Items) {
            const int owned = player->GetXCount(item, false);
            if (const auto icon = EquipItemShow(&grid, item, 1, true, false, {}, false, place++))
                icon->ShowCount(Format("{0}/{1}", Amount(owned, owned >= needed), needed));
        }
    while (grid.ChildCount() > place) DestroyEnhance(&grid.Child(grid.ChildCount() - 1));
}

void HeroBreakMono::CloseHeroBreak() {
    HOOK(this);
    Notify(NotifyConst::UI_HEROINFO_SPINE, {true});
    Notify(NotifyConst::UI_HEROINFO_REFRESH);
    Destroy(&Owner());
}

// ---- the break

void HeroBreakMono::ClickHeroBreak() {
    HOOK(this);
    send::StarUpHero(prohero->Id);
}

void HeroBreakMono::HeroBreakBack(Ptr<Tolvan::W5::Net::Request> request) {
    HOOK(this, request);
    prohero = GetHeroInfo(prohero->Id);
    Fly(1, 0.1f);
    RefreshBreakBoard();
}

void HeroBreakMono::TestAni() {
    HOOK(this);
    Fly(0.65f, 0.2f);
}

// The icons are created for each flight, so that they show the price that has just been paid.
void HeroBreakMono::Fly(float scale, float firstWait) {
    StopShow();
    for (auto& icon : std::exchange(effitemlist, {})) DestroyEnhance(icon.get());
    n.obj_breakeffwig.show();
    PlaySkeletonAni(herospine(), 0, FigureShelf::LookOf(asdata.get(), {}, 0).idle, true);
    const float count = br ? float(br->Items.size()) : 0;
    if (br)
        for (auto& [item, needed] : br->Items) {
            const auto icon = AddChildSync("EquipItem", n.obj_breakspine.SceneObject().get());
            const float i = float(effitemlist.size());
            EquipItemMono::Of(*icon).Show(item, 0);
            icon->GetTransform().SetLocalPosition({(i - (count - 1) / 2) * IconStep, IconHeight, 0});
            icon->GetTransform().SetLocalScale({scale, scale, scale});
            effitemlist.push_back(icon);
            show_.push_back(StartRoutineSafeExt(FlyOne(icon, i * IconSeconds + firstWait)));
        }
    After(effdelay + count * IconSeconds, &HeroBreakMono::DelayBreakEffFinish);
}

Routine HeroBreakMono::FlyOne(Ref<SceneObject> icon, float wait) {
    co_await Seconds(wait);
    Tween::Scale(*icon, {}, effdelay);
    auto flash = [this] { PlayUISkeletonAni(n.eff_itemin.SceneObject().get(), 0, "in", false); };
    Tween::LocalPosition(*icon, {}, effdelay).OnComplete({this, flash});
}

void HeroBreakMono::After(float seconds, void (HeroBreakMono::*step)()) {
    show_.push_back(StartRoutineSafeExt(YieldWaitExecute([this, step] { (this->*step)(); }, seconds)));
}

void HeroBreakMono::StopShow() {
    for (auto& routine : std::exchange(show_, {})) routine.Stop();
}

void HeroBreakMono::DelayBreakEffFinish() {
    HOOK(this);
    StopShow();
    PlaySkeletonAni(herospine(), 0, asdata && !asdata->winIdleAni.empty() ? asdata->winIdleAni : AniConst::IDLE1WIN,
                    true);
    After(CheerSeconds, &HeroBreakMono::ShowTempTrue);
}

void HeroBreakMono::ShowTemp() {
    HOOK(this);
    ShowTempTrue();
}

void HeroBreakMono::ShowTempTrue() {
    HOOK(this);
    StopShow();
    n.obj_breakeffwig.hide();
    n.lbl_diatitle.text(acdata->NameByWord());
    n.lbl_diatext.text(acdata->DescribeByWord());
    n.templabelwig.show();
    PlayUISkeletonAni(n.eff_breaksucc.SceneObject().get(), 0, "in", false, "loop");
}

void HeroBreakMono::HideTemp() {
    HOOK(this);
    n.templabelwig.hide();
}
