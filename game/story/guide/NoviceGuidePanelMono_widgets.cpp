// A step that points at a widget of a screen.
#include "game/story/guide/NoviceGuidePanelMono.h"

#include "engine/object/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/widgets/ScrollView.h"
#include "game/config/TextList.h"
#include "game/config/rows/StoryRows.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/story/guide/GuideCheck.h"
#include "game/story/guide/HighLightShowMono.h"
#include "game/ui/kit/UIEventListener.h"
#include "game/ui/widgets/Followers.h"
#include "game/ui/widgets/UIData.h"

using Kind = GuideCheck::BootType;

static constexpr const char* AskTheScreen = "GuideGetUI|";
static constexpr double LongestBlock = 3; // seconds for which taps are blocked while waiting for a child

Routine NoviceGuidePanelMono::HighLightShow() {
    HOOK_ROUTINE(this);
    mark_ = 0;
    co_await EndOfFrame();
    const auto step = m_guide();
    try {
        if (!step || !m_currentUI) co_return GiveUp();
        mark_ = 1;
        n.terrainActionTip.hide();
        co_await FindWidget(step);
        if (m_guide() != step) co_return;
        mark_ = 2;
        const Ref<SceneObject> widget = std::exchange(found_, nullptr);
        if (!widget) co_return GiveUp();

        mark_ = 3;
        n.click.show(step->bootType == Kind::OverlayStep);
        if (step->bootType == Kind::OverlayStep) {
            StopScrolling();
            CoverWidget(*step, *widget);
        }

        mark_ = 8;
        auto& marker = widget->GetOrAdd<HighLightShowMono>();
        marker.m_currentGuideId = step->id;
        mark_ = widget->ActiveInHierarchy() ? 9 : 10;
        if (!widget->ActiveInHierarchy()) HideControl();
        showing_ = StartRoutineSafeExt(widget->ActiveInHierarchy() ? ShowControl() : WaitActive(&marker));
    } catch (const std::exception& error) { Fail(error); }
}

Routine NoviceGuidePanelMono::FindWidget(Ptr<GuidenoviceData> step) {
    Ref<SceneObject> place;
    if (step->clickName.find(AskTheScreen) != std::string::npos) {
        auto* screen = m_currentUI->Get<GUIScreenBaseMono>();
        found_ = screen && screen->GuideGetUI(*step, place) ? place : nullptr;
        co_return;
    }

    place = m_currentUI;
    const auto parts = engine::Split(step->clickName, "|");
    const double unblockAt = engine::Time::RealNow() + LongestBlock;
    bool blocks = true;
    for (auto& part : parts) {
        if (int index = 0; parts.size() > 1 && engine::TryParse(part, index)) {
            while (place && place->ChildCount() <= index) {
                if (engine::Time::RealNow() >= unblockAt && std::exchange(blocks, false))
                    Notify(NotifyConst::WAIT_HIDE);
                co_await EndOfFrame();
            }
            place = place && index >= 0 ? &place->Child(index) : nullptr;
        } else if (place)
            place = TolvanExtensions::GetSelfChild(*place, part);
    }
    found_ = place;
}

// The mask takes every tap; the area over its hole passes one on.
void NoviceGuidePanelMono::CoverWidget(const GuidenoviceData& step, SceneObject& widget) {
    mark_ = 4;
    SceneObject& area = *n.click.SceneObject();
    n.click.color({1, 1, 1, 0});
    if (!step.pictureName.empty())
        TolvanExtensions::SetSprite(
            *n.click.Image(), step.pictureName,
            {this, [this](Ref<SceneObject>, const Value::List&) { n.click.color({1, 1, 1, 0.6f}); }});
    mark_ = 5;
    area.GetOrAdd<UpdateClickPostion>().SetFollower(widget);
    // The hole is as round as the button: round ones are about as wide as they are high, and no others are.
    const Vector2 size = Checked(widget.Rect())->Size();
    const bool round = std::abs(size.x - size.y) < 5;
    GetSelfChild("corners")->SetActive(!round);
    GetSelfChild("around")->SetActive(round);
    mark_ = 6;
    // Near the right or the upper edge the hand comes from the other side, or half of it couldn't be seen.
    const Vector3 middle = widget.GetTransform().ToWorld(widget.Rect()->Area().Center());
    const Vector2 room = Checked(Owner().Rect())->Size() / 2 - GetTransform().ToLocal(middle).XY();
    const auto side = [&](float left) { return left < 90 * step.scale ? -step.scale : step.scale; };
    n.ui_eff_rookie.Transform()->SetLocalScale({side(room.x), side(room.y), step.scale});
    n.ui_eff_rookie.Transform()->SetLocalPosition(Lenient::Point(step.aperture));
    UIEventListener::Get(area, false).onClick = [this, target = Ref<SceneObject>(&widget)](SceneObject&) {
        mark_ = 7;
        if (!target) return;
        // Saved before the widget asks for anything: a lesson that was paid for and not saved would come again.
        if (const auto present = m_guide(); present && present->succ == 1) Tol::inst().SaveGuide(present);
        target->Send("GuideClick");
    };
}

Routine NoviceGuidePanelMono::WaitActive(Ref<HighLightShowMono> marker) {
    HOOK_ROUTINE(this, marker);
    const auto step = m_guide();
    while (marker && !marker->Owner().ActiveInHierarchy()) co_await EndOfFrame();
    if (m_guide() != step) co_return;
    if (!marker) co_return GiveUp(); // a mask around nothing would trap the player for ever
    if (step->bootType == Kind::OverlayStep) StopScrolling();
    co_await ShowControl();
}

void NoviceGuidePanelMono::GiveUp() {
    currentInstanceID = 0;
    const auto step = m_guide();
    if (!step) return GuideEnd();
    Notify(step->bootType == Kind::ScreenStep ? NotifyConst::UIGUIDE_SKIP : NotifyConst::UIGUIDE_NEXT, {step->id});
}

// ---- lists stand still under the mask

void NoviceGuidePanelMono::StopScrolling() {
    if (!m_currentUI) return;
    for (auto* list : m_currentUI->GetAllInChildren<engine::ScrollView>()) {
        if (std::ranges::count(stopped_, Ref<engine::ScrollView>(list))) continue; // the step is shown once more
        UIData& stored = GetUIData(list->Owner());
        stored.m_bool_1 = std::exchange(list->horizontal, false);
        stored.m_bool_2 = std::exchange(list->vertical, false);
        stopped_.push_back(list);
    }
}

void NoviceGuidePanelMono::ResetScrollRect() {
    HOOK(this);
    for (auto& list : std::exchange(stopped_, {})) {
        if (!list) continue;
        const UIData& stored = GetUIData(list->Owner());
        list->horizontal = stored.m_bool_1;
        list->vertical = stored.m_bool_2;
    }
}
