#include "game/screens/rewards/ItemShowWeaponMono.h"

#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "game/config/rows/EquipRows.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/screens/rewards/Reveal.h"
#include "game/ui/widgets/EffectComponents.h"

CLASS(ItemShowWeaponMono, Base<BaseMono>, KEEPS(ItemShowWeaponMono, m_weaponData, anicur, m_weaponEff),
      Member<&ItemShowWeaponMono::IsPlaying>, Call<&ItemShowWeaponMono::SetItem>, Call<&ItemShowWeaponMono::HideShow>);

static constexpr int ForgeSound = 86001004;

void ItemShowWeaponMono::SetItem(int itemId) {
    HOOK(this, itemId);
    const auto& row = Tol::inst().dataManager.TryGet<WeaponData>(itemId);
    if (!row) return engine::LogError("Error: do not contains id:{0}", itemId);
    m_weaponData = row;
    IsPlaying = true;
    for (auto* widget : {&n.lbl_wapname, &n.weaponwig_starGrid, &n.eff_circleeff}) widget->hide();
    if (auto* easing = n.obj_deveffect_ray ? n.obj_deveffect_ray.SceneObject()->Get<CCCurveAni>() : nullptr)
        anicur = easing->OnlyCurve_One;
    n.spr_fake.sprite(row->line, 1);
    n.spr_true.sprite(row->development, 1);
    Play();
}

void ItemShowWeaponMono::Play() {
    HOOK(this);
    Owner().SetActive(true);
    HideLights();
    SoundPlay(ForgeSound);
    reveal::Play(n.eff_finishflash, "in");
    reveal::Play(n.ui_eff_develop, "loop1");
    reveal::Play(n.obj_forgetrueeff, "loop1", "loop2");

    const reveal::Wipe wipe{n.spr_fakeweaponmask, n.spr_trueweaponmask};
    wipe.Reset();
    if (!n.spr_trueweaponmask) return Finished();
    auto follow = [this] {
        if (n.obj_runlight)
            n.obj_runlight.Transform()->SetLocalPosition({2, (1 - n.spr_trueweaponmask.Image()->fill) * 750 - 405, 0});
    };
    n.obj_runlight.show();
    follow();
    wipe.Run(4, &anicur).OnStep({this, follow}).OnComplete({this, [this] { Finished(); }});
}

void ItemShowWeaponMono::Finished() {
    if (!IsPlaying) return; // hidden in the meantime
    n.obj_runlight.hide();
    reveal::Play(n.eff_circleeff, "in", "loop");
    n.lbl_wapname.show().text(m_weaponData->NameByQualityWord());
    n.weaponwig_starGrid.show();
    BaseNode::Of<Itemshow_weaponNode>(Owner()).ShowStar(m_weaponData->star);

    const std::string name =
        "ui_eff_weaponLight" + (m_weaponData->quality < 1 ? "" : std::to_string(m_weaponData->quality));
    if (m_weaponEff.contains(name)) return Shine(m_weaponEff[name]);
    auto arrived = [this, name](Ref<SceneObject> light, const Value::List&) {
        TolvanExtensions::SetChildLayer(*light, LayerConst::UI);
        Shine(m_weaponEff[name] = light);
    };
    AddChild(name, n.ui_eff_weaponLight_parent.SceneObject().get(), {this, arrived}, {},
             {this, [this] { Shine(nullptr); }});
}

void ItemShowWeaponMono::Shine(Ref<SceneObject> light) {
    if (!std::exchange(IsPlaying, false)) return;
    reveal::Play(light.get(), "", "loop");
    StartRoutineSafeExt(PlayEndNext());
}

Routine ItemShowWeaponMono::PlayEndNext() {
    HOOK_ROUTINE(this);
    co_await Seconds(2);
    Notify(NotifyConst::UI_CALL_PLAYEND);
}

void ItemShowWeaponMono::HideLights() {
    for (auto& [name, light] : m_weaponEff)
        if (light) light->SetActive(false);
}

void ItemShowWeaponMono::HideShow() {
    HOOK(this);
    StopAllResRoutine();
    HideLights();
    IsPlaying = false;
    Owner().SetActive(false); // which ends its routines
}
