#include "game/story/dialogue/DialogStoryMono.h"

#include "engine/base/Strings.h"
#include "engine/cutscene/Cutscene.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/Canvas.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/view/BattleCenter.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/story/cutscene/PlayTalk.h"
#include "game/ui/stack/GUIScreenManager.h"

CLASS(DialogStoryMono, Base<BaseMono>, KEEPS(DialogStoryMono, Worldposition, m_isSkip),
      Call<&DialogStoryMono::ShowSkip>);

static constexpr float LongestLine = 380;
static constexpr Vector2 BubbleMargin{55, 82};

static Ref<engine::Cutscene> PresentShow() {
    auto director = Tol::inst().battleManager;
    return director ? director->m_Cutscene : nullptr;
}

// Start would be too late: a show may talk in its very first moment.
void DialogStoryMono::OnCreate() {
    HOOK(this);
    ScreenPart::OnCreate();
    n.canvasSort.SceneObject()->GetOrAdd<engine::Canvas>().SetOrder(
        GUIScreenManager::GetLayerSortingOrder(GUILayerType::Overlay) + 10);
    on(NotifyConst::TALK_EVENT, Tol::NotifyDelegate::Of<&DialogStoryMono::TalkEvent>(this));
    n.btn_skip.hide();
    if (PresentShow()) ShowSkip();
}

void DialogStoryMono::ShowSkip() {
    HOOK(this);
    n.btn_skip.show().click([this] { OnClickSkip(); });
    if (auto director = Tol::inst().battleManager; director && director->m_aniDialog)
        show_ = director->m_aniDialog->Name();
}

void DialogStoryMono::OnClickSkip() {
    HOOK(this);
    const auto show = PresentShow();
    if (!show || std::exchange(m_isSkip, true)) return;
    Tol::inst().SeverAddUp(true, 0, show_);
    show->SkipAll();
}

void DialogStoryMono::OnDestroyBefore() {
    HOOK(this);
    if (!m_isSkip && !show_.empty() && Tol::inst().battleManager && !GUIScreenBaseMono::isQuiting())
        Tol::inst().SeverAddUp(false, 0, show_);
}

void DialogStoryMono::TalkEvent(const Value::List& param) {
    HOOK(this, param);
    ++talks_;
    const auto text = param.at(0).To<std::string>();
    const bool caption = text.find("story|") != std::string::npos;
    if (text != PlayTalk::Stop && !caption) {
        n.pos.show();
        StartRoutineSafeExt(ShowTalk(param));
        return;
    }
    for (auto* part : {&n.pos, &n.spr_base_text, &n.spr_base_text2}) part->hide();
    n.lbl_showTalk.show(caption);
    if (caption) Type(n.lbl_showTalk, engine::ToInt(engine::Split(text, "|").at(1)));
}

Routine DialogStoryMono::ShowTalk(Value::List param) {
    HOOK_ROUTINE(this, param);
    const int word = engine::ToInt(engine::Split(param.at(0).To<std::string>(), "|").at(0));
    const bool second = param.at(3).To<int>() == 1;
    const int talk = talks_;
    n.lbl_contentSize1.text(word);
    n.lbl_contentSize2.text(word);
    co_await EndOfFrame();
    if (talk != talks_) co_return; // stopped or replaced within the frame

    Vector2 size{n.lbl_contentSize1.TextMesh()->PreferredWidth(), n.lbl_contentSize1.UIRect()->Size().y};
    if (size.x > LongestLine)
        size = {n.lbl_contentSize2.UIRect()->Size().x, n.lbl_contentSize2.TextMesh()->PreferredHeight()};
    (second ? n.spr_base_text2 : n.spr_base_text).UIRect()->SetSize(size + BubbleMargin);
    n.spr_base_text.show(!second);
    n.spr_base_text2.show(second);
    n.lbl_contentShow.text("");
    n.lbl_contentShow2.text("");
    n.pos.show();
    Type(second ? n.lbl_contentShow2 : n.lbl_contentShow, word);
    Worldposition = param.at(2).To<Vector3>();
    UpdatePosition(*Worldposition);
}

void DialogStoryMono::Type(const UINode& label, int word) {
    typing_.Complete();
    typing_ = TolvanExtensions::DoTextTypeWriter(*label.TextMesh(), Tol::inst().Word(word));
}

void DialogStoryMono::Update() {
    HOOK(this);
    if (Worldposition) UpdatePosition(*Worldposition);
}

void DialogStoryMono::UpdatePosition(Vector3 worldPosition) {
    HOOK(this, worldPosition);
    if (auto centre = Tol::inst().battleCenter)
        n.pos.Transform()->SetPosition(centre->WorldToUIPosition(worldPosition));
}
