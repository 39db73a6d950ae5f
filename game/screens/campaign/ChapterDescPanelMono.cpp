#include "game/screens/campaign/ChapterDescPanelMono.h"

#include "engine/text/TextMesh.h"
#include "game/config/rows/MissionRows.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/net/ProtocolGame_SendRequest.h"
#include "game/ui/kit/UIEventListener.h"

SCREEN(ChapterDescPanelMono, KEEPS(ChapterDescPanelMono, m_chapter, chapterID, m_isPlayEnd, m_hideColor, m_showColor));

static constexpr float LettersASecond = 30;

// In UTF-16 units, so that all languages are typed at the same speed.
static int Letters(std::string_view text) {
    int count = 0;
    for (unsigned char byte : text) count += byte >= 0xf0 ? 2 : (byte & 0xc0) != 0x80;
    return count;
}

void ChapterDescPanelMono::DemandByChapterID(int chapterID) {
    HOOK(this, chapterID);
    this->chapterID = chapterID;
    m_chapter = Tol::inst().GetExcelData<ChapterData>(chapterID);
}

void ChapterDescPanelMono::Start() {
    HOOK(this);
    UIEventListener::Get(Owner(), false).onClick = Action<SceneObject&>::Of<&ChapterDescPanelMono::OnClickSkip>(this);
}

void ChapterDescPanelMono::OnOpening() {
    HOOK(this);
    Screen::OnOpening();
    Init();
    StartPlay();
}

void ChapterDescPanelMono::Init() {
    HOOK(this);
    n.lbl_desc.text("").hide();
    n.lbl_title.text(m_chapter ? m_chapter->Describe1ByWord() + " " + m_chapter->NameByWord() : "")
        .color(m_hideColor)
        .hide();
    n.nextTween.hide();
    n.ui_eff_foreword.hide();
}

void ChapterDescPanelMono::StartPlay() {
    HOOK(this);
    StartRoutineSafeExt(PlayAni());
}

Routine ChapterDescPanelMono::PlayAni() {
    HOOK_ROUTINE(this);
    co_await Seconds(0.5f);
    PlayUISkeletonAni(n.ui_eff_foreword.show().SceneObject().get(), 0, "in", false, "loop");
    co_await Seconds(2.6f);
    engine::Tween::Color(*n.lbl_title.show().SceneObject(), m_showColor, 0.1f);
    co_await Seconds(0.18f);

    const std::string body = m_chapter && m_chapter->describeId2 ? Tol::inst().Word(m_chapter->describeId2) : "";
    const float typing = float(Letters(body)) / LettersASecond;
    TolvanExtensions::DoTextTypeWriter(*n.lbl_desc.show().TextMesh(), body, typing);
    co_await Seconds(typing + 0.5f);
    n.nextTween.show();
    m_isPlayEnd = true;
}

void ChapterDescPanelMono::OnClickSkip(SceneObject& target) {
    HOOK(this, target);
    if (m_isPlayEnd) CloseThis();
}

void ChapterDescPanelMono::CloseThis() {
    HOOK(this);
    if (m_chapter && m_isPlayEnd) send::ChapterRead(chapterID);
    Screen::CloseThis();
}
