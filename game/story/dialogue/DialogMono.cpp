#include "game/story/dialogue/DialogMono.h"

#include "engine/object/Scene.h"
#include "engine/skeleton/FigureRenderer.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/battle/board/NodeManager.h"
#include "game/config/TextList.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/story/sound/SoundManager.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/stack/GUIScreenManager.h"

using engine::FigureRenderer;

SCREEN(DialogMono, KEEPS(DialogMono, m_dialogId, m_dialog, m_playEnd, m_playAudioEnd, m_isAuto, m_autoNext, mask));

namespace {

enum Layout { Named, OnBlack, Aside };
constexpr int Slots = 4;
// Added to the layer's order. The masks dim the listeners; the speaker and the texts are in front of the masks.
enum Order { Listeners = 4, FarMask = 5, NearMask = 9, Speaker = 16, Texts = 20, Buttons = 21 };

struct Role {
    int name;
    const std::string &model, &offset, &idle, &act;
    float scale;
};

Role RoleIn(const DialogData& l, int slot) {
    switch (slot) {
    case 1: return {l.nameId1, l.model1, l.offset1, l.idle1, l.act1, l.scale1};
    case 2: return {l.nameId2, l.model2, l.offset2, l.idle2, l.act2, l.scale2};
    case 3: return {l.nameId3, l.model3, l.offset3, l.idle3, l.act3, l.scale3};
    default: return {l.nameId4, l.model4, l.offset4, l.idle4, l.act4, l.scale4};
    }
}

bool HasText(const DialogData& line) { return line.type >= Named && line.type <= Aside; }

void ShowBattleHud(bool shown) {
    if (engine::Scene::Active().Name() == Tol::BattleSence) BaseMono::Notify(NotifyConst::BATTLE_MAIN_SHOW, {shown});
}

void StopVoices() {
    if (auto sounds = Tol::inst().soundManager) sounds->StopDialog();
}

template <class Play> void Animate(Play play) { // a missing animation must not stop the line
    try {
        play();
    } catch (const std::runtime_error& error) { engine::LogError("{0}", error.what()); }
}

} // namespace

void DialogMono::Start() {
    HOOK(this);
    for (auto [canvas, order] :
         {std::pair(&n.mask2, FarMask), {&n.mask1, NearMask}, {&n.under, Texts}, {&n.up, Buttons}})
        canvas->SceneObject()->GetOrAdd<engine::Canvas>().SetOrder(LayerSortingOrder() + order);
    mask = Owner().Get<engine::Image>();
    const auto bind = [this](const Ref<SceneObject>& widget, void (DialogMono::*handler)()) {
        UIEventListener::Get(*widget, false).onClick = [this, handler](SceneObject&) { (this->*handler)(); };
    };
    bind(&Owner(), &DialogMono::OnClickNext);
    bind(n.btn_skip.SceneObject(), &DialogMono::OnClickSkip);
    bind(n.btn_autoPlay.SceneObject(), &DialogMono::OnClickAutoPlay);
    bind(n.btn_autoStop.SceneObject(), &DialogMono::OnClickAutoStop);
    on(NotifyConst::DIALOG_AUDIO_END, Tol::NotifyDelegate::Of<&DialogMono::PlayDialogAudioEndBack>(this));
    OnClickAutoStop();
    ShowBattleHud(false);
    m_dialogId = Tol::inst().dataCache->m_dialogId;
    PlayDialog();
}

void DialogMono::OnOpening() {
    HOOK(this);
    if (auto board = Tol::inst().nodeManager) board->DestroyTemp();
    Notify(NotifyConst::LOADING_HIDE);
    Owner().SetActive(true);
    Screen::OnOpening();
}

// ---- a line

void DialogMono::PlayDialog() {
    HOOK(this);
    m_playEnd = false;
    m_dialog = Tol::inst().GetExcelData<DialogData>(m_dialogId);
    if (!m_dialog) return Close();
    StopVoices();
    PlayVoices();
    for (int slot = 1; slot <= Slots; ++slot) ShowFigure(slot);
    ShowText();
}

void DialogMono::PlayContent() { HOOK(this); }

void DialogMono::PlayVoices() {
    auto& tol = Tol::inst();
    auto voices =
        m_dialog->soundIDs.empty() ? std::vector<int>() : BaseData::SplitToInt32ListError(m_dialog->soundIDs, '|', 0);
    m_playAudioEnd = !tol.soundManager || voices.empty() || !std::ranges::all_of(voices, [&](int id) {
        auto& sound = tol.GetExcelData<SoundData>(id);
        return sound && !sound->cn.empty();
    });
    if (m_playAudioEnd) return;
    tol.soundManager->AddNextDialogSound(std::make_shared<std::vector<int>>(voices.begin() + 1, voices.end()));
    SoundPlay(voices.front());
}

void DialogMono::ShowFigure(int slot) {
    const Role role = RoleIn(*m_dialog, slot);
    auto& figure = m_spine_role[size_t(slot - 1)];
    if (figure && figure->Name() != role.model) DestroyEnhance(&std::exchange(figure, nullptr)->Owner());
    if (figure)
        RoleAni(*figure, role.idle, role.act, slot);
    else if (!role.model.empty())
        AddChild(role.model, GetSelfChild(Format("role{0}", slot)).get(),
                 Tol::LoadDelegate::Of<&DialogMono::AddSpineEnd>(this), {slot, role.model});
}

void DialogMono::AddSpineEnd(Ref<SceneObject> inst, const Value::List& param) {
    HOOK(this, inst, param);
    const int slot = param.at(0).To<int>();
    auto& figure = m_spine_role.at(size_t(slot - 1));
    if (!m_dialog || figure || RoleIn(*m_dialog, slot).model != param.at(1).To<std::string>())
        return DestroyEnhance(inst.get()); // it comes too late for its line
    const Role role = RoleIn(*m_dialog, slot);
    inst->SetLayer(Owner().Layer());
    inst->SetActive(true);
    inst->SetName(role.model);
    inst->GetTransform().SetLocalScale({role.scale, role.scale, role.scale});
    if (slot >= 3) inst->GetTransform().SetLocalEuler({0, 0, 0});
    figure = GetSafeComponent<FigureRenderer>(*inst);
    if (figure) RoleAni(*figure, role.idle, role.act, slot);
}

void DialogMono::RoleAni(FigureRenderer& figure, const std::string& loopAni, const std::string& actAni, int index) {
    HOOK(this, figure, loopAni, actAni, index);
    figure.Owner().SetActive(true);
    figure.order = LayerSortingOrder() + (index == m_dialog->position ? Speaker : Listeners) - index;
    figure.GetTransform().SetLocalPosition(Lenient::Point(RoleIn(*m_dialog, index).offset));
    const auto present = figure.GetTracks().Present(0);
    if (!actAni.empty()) {
        Animate([&] { TolvanExtensions::SetAnimationEx(figure, 0, actAni, false); });
        if (!loopAni.empty()) Animate([&] { TolvanExtensions::AddAnimationEx(figure, 0, loopAni, true, 0); });
    } else if (!loopAni.empty() && !(present && present->name == loopAni))
        Animate([&] { TolvanExtensions::SetAnimationEx(figure, 0, loopAni, true); });
}

std::string DialogMono::GetTalkName(int index) const {
    HOOK_RETURN(this, index);
    if (index >= 1 && index <= Slots) return Tol::inst().Word(RoleIn(*m_dialog, index).name);
    auto& user = DataCenter::Instance()->User;
    return user ? user->Name : "";
}

void DialogMono::ShowText() {
    const int layout = m_dialog->type;
    typing_.Kill();
    n.type1.show(layout == Named);
    n.type2.show(layout == OnBlack);
    n.type3.show(layout == Aside);
    if (!HasText(*m_dialog)) return;
    mask->SetColor({0, 0, 0, layout == OnBlack ? 1.0f : 0.0f});
    if (layout != OnBlack) (layout == Named ? n.lbl_name1 : n.lbl_name3).text(GetTalkName(m_dialog->position));
    const UINode& label = layout == Named ? n.lbl_content1 : layout == OnBlack ? n.lbl_content2 : n.lbl_content3;
    typing_ = TolvanExtensions::DoTextTypeWriter(*label.TextMesh(), m_dialog->DescribeByWord())
                  .OnComplete(Action<>::Of<&DialogMono::CanNext>(this));
}

// ---- going on

void DialogMono::CanNext() {
    HOOK(this);
    m_playEnd = true;
    if (!m_isAuto || !m_playAudioEnd || closed_) return;
    m_autoNext.Stop();
    m_autoNext = StartRoutineSafeExt(WaitAutoNext());
}

void DialogMono::PlayDialogAudioEndBack(const Value::List& param) {
    HOOK(this, param);
    m_playAudioEnd = true;
    if (m_isAuto && m_dialog && (m_playEnd || !HasText(*m_dialog))) CanNext();
}

Routine DialogMono::WaitAutoNext() {
    HOOK_ROUTINE(this);
    co_await Seconds(1);
    m_autoNext = {}; // OnClickNext may stop m_autoNext, which is this routine
    OnClickNext();
}

void DialogMono::OnClickAutoPlay() {
    HOOK(this);
    m_isAuto = true;
    n.btn_autoPlay.hide();
    n.btn_autoStop.show();
    if (m_playEnd) CanNext();
}

void DialogMono::OnClickAutoStop() {
    HOOK(this);
    m_isAuto = false;
    n.btn_autoPlay.show();
    n.btn_autoStop.hide();
}

void DialogMono::OnClickNext() {
    HOOK(this);
    if (!m_playEnd || closed_) return;
    if (m_dialog->nextId < 1) {
        Tol::inst().SeverAddUp(false, m_dialog->id, "");
        return Close();
    }
    m_autoNext.Stop();
    m_dialogId = m_dialog->nextId;
    PlayDialog();
}

void DialogMono::OnClickSkip() {
    HOOK(this);
    if (m_dialog && !closed_) Tol::inst().SeverAddUp(true, m_dialog->id, "");
    Close();
}

void DialogMono::Close() {
    HOOK(this);
    if (std::exchange(closed_, true)) return;
    StopVoices();
    m_autoNext.Stop();
    typing_.Kill();
    engine::Tween::Kill(Owner());
    for (auto* part : {&n.up, &n.under, &n.role1, &n.role2, &n.role3, &n.role4, &n.mask1, &n.mask2}) part->hide();
    std::exchange(Tol::inst().dataCache->m_endAct, {})();
    GUIScreenManager::CloseScreen(this);
    ShowBattleHud(true);
}
