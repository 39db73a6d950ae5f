#include "game/battle/hud/BattleUIMono.h"

#include "engine/skeleton/FigureGraphic.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/hud/BossLabelMono.h"
#include "game/battle/view/BattleCenter.h"
#include "game/config/Settings.h"

CLASS(BattleUIMono, Base<BaseMono>, KEEPS(BattleUIMono, ui_eff_waring, ui_eff_intrusion, list_skilllab),
      Call<&BattleUIMono::SetShowWarning>, Call<&BattleUIMono::SetShowIntrusion>, Call<&BattleUIMono::CreateSkillLabel>,
      Call<&BattleUIMono::KillSkillLab>);

using Entry = Ptr<engine::PlayedAnimation>;

struct BattleUIMono::Banner {
    const char* asset;
    int sound;
    Ref<SceneObject> BattleUIMono::* object;
    Action<Entry> played;
};

static void GoOnWithTheWave() {
    if (auto& director = Tol::inst().battleManager) director->LoadShowPoint2();
}

// ---- banners

void BattleUIMono::SetShowWarning(bool isshow) {
    HOOK(this, isshow);
    ShowBanner({"ui_eff_waring", settings::WarningSound, &BattleUIMono::ui_eff_waring,
                Action<Entry>::Of<&BattleUIMono::WaringPlayComplete>(this)},
               isshow);
}

void BattleUIMono::SetShowIntrusion(bool isshow) {
    HOOK(this, isshow);
    ShowBanner({"ui_eff_intrusion", settings::IntrusionSound, &BattleUIMono::ui_eff_intrusion,
                Action<Entry>::Of<&BattleUIMono::IntrusionPlayComplete>(this)},
               isshow);
}

void BattleUIMono::ShowBanner(const Banner& banner, bool isshow) {
    if (isshow) SoundPlay_SysConfig(banner.sound);
    if (const Ref<SceneObject>& object = this->*banner.object) {
        object->SetActive(isshow);
        if (isshow) PlayUISkeletonAni(object.get(), 0, "in", false);
        return;
    }
    if (!isshow) return;
    const auto play = [this, banner](Ref<SceneObject> copy, const Value::List&) {
        auto* figure = copy->Get<engine::FigureGraphic>();
        if (!figure || !figure->GetTracks().Set(0, "in", false)) {
            engine::LogError("the banner {0} can't be played", banner.asset);
            DestroyEnhance(copy.get());
            return GoOnWithTheWave();
        }
        ReplaceMultilanguage(*copy);
        figure->GetTracks().completed.Add(banner.played);
        this->*banner.object = copy;
    };
    Tol::inst().AddChild(banner.asset, Tol::inst().battleCenter->skillCanvas.get(), {this, play}, {},
                         {this, [] { GoOnWithTheWave(); }});
}

void BattleUIMono::WaringPlayComplete(Entry entry) {
    HOOK(this, entry);
    SetShowWarning(false);
    GoOnWithTheWave();
}

void BattleUIMono::IntrusionPlayComplete(Entry entry) {
    HOOK(this, entry);
    SetShowIntrusion(false);
    GoOnWithTheWave();
}

// ---- the names of announced skills

void BattleUIMono::CreateSkillLabel(const std::string& skillname, Vector3 labpos) {
    HOOK(this, skillname, labpos);
    const auto place = [=, this, killed = labelsKilled_](Ref<SceneObject> label, const Value::List&) {
        const auto& center = Tol::inst().battleCenter;
        if (killed != labelsKilled_ || !center) return DestroyEnhance(label.get());
        list_skilllab.push_back(label);
        label->GetTransform().SetPosition(center->WorldToUIPosition(labpos));
        label->Add<BossLabelMono>().InitAndPlay(skillname);
    };
    AddChild("BossSkillLabel", &Owner(), {this, place});
}

void BattleUIMono::KillSkillLab() {
    HOOK(this);
    ++labelsKilled_;
    for (auto& label : std::exchange(list_skilllab, {})) DestroyEnhance(label.get());
}
