#include "game/screens/rewards/ItemShowNormalMono.h"

#include "engine/cutscene/MotionPlayer.h"
#include "engine/picture/Renderer.h"
#include "game/facade/NotifyConst.h"
#include "game/net/wire/Enumerations.h"
#include "game/screens/rewards/Reveal.h"
#include "game/ui/kit/Numbered.h"
#include "game/ui/stack/GUIScreenManager.h"

CLASS(ItemShowNormalMono, Base<BaseMono>, KEEPS(ItemShowNormalMono, data, eff_weaponup01, eff_weaponup),
      Member<&ItemShowNormalMono::IsPlaying>, Call<&ItemShowNormalMono::SetItem>, Call<&ItemShowNormalMono::HideShow>);

static constexpr int BestQuality = 5, BestBreak = 4;

// Equipment and weapons number their kinds in the same column.
static bool IsFragment(const BaseData& row) {
    return row.baseDataType == DataEnum::Item && row.type == int(Tolvan::W5::Common::ItemType::Debris);
}

bool ItemShowNormalMono::IsSpecial(const BaseData& row) { return row.specialShow == 2 || row.specialShow == 3; }

const UINode& ItemShowNormalMono::Part(std::string_view name, int number) {
    return Numbered(BaseNode::Of<Itemshow_normalNode>(Owner()), name, number);
}

void ItemShowNormalMono::SetItem(int itemId) {
    HOOK(this, itemId);
    const auto row = Tol::inst().GetBaseData(itemId);
    if (!row) return;
    data = row;
    IsPlaying = IsSpecial(*data);
    n.spr_normaltype.freshSprite(
        Format(IsFragment(*data) ? "boxshop_spr_fragment{0}" : "boxshop_spr_normal{0}", data->quality));
    n.lbl_getname.text(data->NameByWord());
    n.spr_getnormal.freshSprite(data->icon, 1.5f);
    BaseNode::Of<Itemshow_normalNode>(Owner()).ShowStar(data->star);
    n.spr_item_period.hide();
    NormalShowEff();
}

void ItemShowNormalMono::NormalShowEff() {
    HOOK(this);
    Owner().SetActive(true);
    if (!IsSpecial(*data)) return BreakEff();
    n.spr_normaltype.hide(); // until it has been announced
    const bool rarest = data->specialShow == 3;
    const auto kept = rarest ? &ItemShowNormalMono::eff_weaponup : &ItemShowNormalMono::eff_weaponup01;
    if (this->*kept) return PlayWeaponUPEff(*(this->*kept));
    AddChild(rarest ? "ui_eff_weaponup" : "ui_eff_weaponup_01", n.ui_eff_weaponup_parent.SceneObject().get(),
             {this, [this, kept](Ref<SceneObject> effect, const Value::List&) { SetPlayEff(*(this->*kept = effect)); }},
             {}, {this, [this] { BreakEff(); }});
}

void ItemShowNormalMono::SetPlayEff(SceneObject& effect) {
    HOOK(this, effect);
    for (auto* renderer : effect.GetAllInChildren<engine::Renderer>(true))
        renderer->order += GUIScreenManager::GetLayerSortingOrder(GUILayerType::Menu) + 60;
    PlayWeaponUPEff(effect);
}

void ItemShowNormalMono::PlayWeaponUPEff(SceneObject& effect) {
    HOOK(this, effect);
    reveal::Play(&effect, "in");
    StartRoutineSafeExt(WaitNextBreak());
}

Routine ItemShowNormalMono::WaitNextBreak() {
    HOOK_ROUTINE(this);
    co_await Seconds(3.1f);
    if (data->period != 0) n.spr_item_period.show().sprite(Format("item_period_{0}", data->period));
    BreakEff();
}

void ItemShowNormalMono::BreakEff() {
    HOOK(this);
    n.spr_normaltype.show();
    const int own = std::clamp(data->quality, 0, BestBreak);
    const bool flashes = reveal::MayFlash();
    if (auto* motion = n.spr_normaltype ? n.spr_normaltype.SceneObject()->Get<engine::MotionPlayer>() : nullptr) {
        motion->SetEnabled(flashes);
        if (!flashes) motion->GetTransform().SetLocalScale({1, 1, 1});
    }
    for (int i = 0; i <= BestBreak; ++i)
        if (auto& effect = Part("ui_eff_broken{0}", i); effect && i == own && flashes)
            reveal::Play(effect, "in");
        else if (effect)
            effect.hide();
    StartRoutineSafeExt(NormalEffStepTwo(flashes ? 0.33f : 0));
}

Routine ItemShowNormalMono::NormalEffStepTwo(float wait) {
    HOOK_ROUTINE(this, wait);
    if (wait > 0) co_await Seconds(wait);
    ShowGlows(data->quality, !IsFragment(*data));
    if (IsPlaying) co_await Seconds(3);
    IsPlaying = false;
    Notify(NotifyConst::UI_CALL_PLAYEND);
}

void ItemShowNormalMono::ShowGlows(int quality, bool both) {
    for (int i = 0; i <= BestQuality; ++i) {
        if (auto& glow = Part("eff_lq{0}", i)) glow.show(i == quality);
        if (auto& glow = Part("eff_l1q{0}", i)) glow.show(i == quality && both);
    }
}

void ItemShowNormalMono::HideShow() {
    HOOK(this);
    StopAllResRoutine();
    ShowGlows(-1, false);
    for (auto& effect : {eff_weaponup01, eff_weaponup})
        if (effect) effect->SetActive(false);
    Owner().SetActive(false); // which ends its routines
}
