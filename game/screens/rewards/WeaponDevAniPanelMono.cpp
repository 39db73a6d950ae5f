#include "game/screens/rewards/WeaponDevAniPanelMono.h"

#include "game/config/rows/EquipRows.h"
#include "game/data/DataCenter.h"
#include "game/facade/NotifyConst.h"
#include "game/screens/rewards/CallPanelMono.h"
#include "game/screens/rewards/Reveal.h"
#include "game/ui/kit/ShowScreen.h"

SCREEN(WeaponDevAniPanelMono, KEEPS(WeaponDevAniPanelMono, m_weaponData), Call<&WeaponDevAniPanelMono::Demand>);

void WeaponDevAniPanelMono::Demand(int _weaponID) {
    HOOK(this, _weaponID);
    m_weaponData = Tol::inst().GetExcelData<WeaponData>(_weaponID);
}

std::vector<std::string> WeaponDevAniPanelMono::Check() const {
    HOOK_RETURN(this);
    if (!m_weaponData) return {};
    std::vector names{m_weaponData->line, m_weaponData->development};
    std::erase(names, "");
    return names;
}

std::vector<std::string> WeaponDevAniPanelMono::PreloadAssets() const {
    HOOK_RETURN(this);
    return Check();
}

void WeaponDevAniPanelMono::PreloadAssetComplete() {
    HOOK(this);
    Screen::PreloadAssetComplete();
    prepared_ = true;
    n.ui_eff_nameplate.hide();
    if (!m_weaponData) return;
    n.lbl_weaponName.text(m_weaponData->NameByQualityWord()).color({1, 1, 1, 0});
    n.spr_fake.sprite(m_weaponData->line, 1);
    n.spr_true.sprite(m_weaponData->development, 1);
}

void WeaponDevAniPanelMono::OnOpened() {
    HOOK(this);
    Screen::OnOpened();
    if (!prepared_) PreloadAssetComplete(); // not called yet if a picture is missing
    if (m_weaponData)
        StartRoutineSafeExt(PlayLine());
    else
        reveal::Tap(n.obj_deveffect_ray, [this] { ClickQuitForge(); });
}

Routine WeaponDevAniPanelMono::PlayLine() {
    HOOK_ROUTINE(this);
    co_await reveal::ForgeWeapon(reveal::Forge::Of(n), "in2", m_weaponData->quality);
    co_await reveal::ShowName(n.ui_eff_nameplate, n.lbl_weaponName, m_weaponData->star);
    co_await Seconds(1);
    reveal::Tap(n.obj_deveffect_ray, [this] { ClickQuitForge(); });
    if (m_weaponData->sound != 0) SoundPlay(m_weaponData->sound);
}

void WeaponDevAniPanelMono::ClickQuitForge() {
    HOOK(this);
    if (std::exchange(left_, true)) return;
    Notify(NotifyConst::UI_UFWEAPON);
    const int weapon = m_weaponData ? m_weaponData->id : 0, hero = m_weaponData ? m_weaponData->user : 0;
    auto& queue = DataCenter::Instance()->HeroStateQueue;
    if (!std::ranges::count(queue, hero, &std::pair<int, int>::first))
        queue.emplace_back(hero, CallPanelMono::OwnStar(hero));
    ::ShowScreen<CallPanelMono>([weapon](auto& screen) { screen.Demand(weapon); }, this);
}
