#include "game/story/guide/TutorialMono.h"

#include "engine/base/Strings.h"
#include "game/config/rows/StoryRows.h"

SCREEN(TutorialMono, KEEPS(TutorialMono, guideId, m_guide, m_picNames, m_textIds, m_count, currentindex, m_endAct));

static bool IsNone(const std::string& entry) { return entry.empty() || entry == "0"; }

void TutorialMono::Start() {
    HOOK(this);
    n.btn_close.click([this] { CloseThis(); });
    n.btn_nextguide.click([this] { ClickNext(); });
    n.btn_prevguide.click([this] { ClickPrev(); });
}

void TutorialMono::DemandOpen(const std::string& param) {
    HOOK(this, param);
    int id = 0;
    TransGuideId(engine::TryParse(param, id) ? id : 0, true);
}

void TutorialMono::TransGuideId(int guideid, bool isFirst) {
    HOOK(this, guideid, isFirst);
    guideId = guideid;
    m_guide = Tol::inst().dataManager.TryGet<GuideData>(guideid);
    m_picNames.clear();
    m_textIds.clear();
    if (m_guide && !m_guide->textID.empty()) {
        m_textIds = engine::Split(m_guide->textID, "|");
        m_picNames = engine::Split(m_guide->picture, "|");
        m_picNames.resize(m_textIds.size());
    } else
        engine::LogError("the tutorial {0} has no pages", guideid);
    m_count = int(m_textIds.size());
    currentindex = std::max(0, std::min(currentindex, m_count - 1));
    MakeDots();
    n.btn_close.show(!isFirst);
    ShowPage();
}

void TutorialMono::MakeDots() {
    SceneObject& row = *n.obj_tutorpt.SceneObject();
    while (row.ChildCount() < m_count) row.Child(0).Copy(&row);
    for (int i = 0; i < row.ChildCount(); ++i) row.Child(i).SetActive(i < m_count);
}

void TutorialMono::ShowPage() {
    for (int i = 0; i < m_count; ++i) n.obj_tutorpt.SceneObject()->Child(i).Child(0).SetActive(i == currentindex);
    const bool last = currentindex >= m_count - 1;
    n.btn_prevguide.show(currentindex > 0);
    n.btn_nextguide.show(!last);
    if (last) n.btn_close.show();

    const std::string picture = m_count ? m_picNames[size_t(currentindex)] : "";
    const std::string text = m_count ? m_textIds[size_t(currentindex)] : "";
    n.spr_tuspr.show(!IsNone(picture));
    n.lbl_tutext.show(!IsNone(picture) && !IsNone(text));
    n.lbl_tufulltext.show(IsNone(picture) && !IsNone(text));
    if (!IsNone(picture)) n.spr_tuspr.freshSprite(picture, 1);
    if (!IsNone(text)) (IsNone(picture) ? n.lbl_tufulltext : n.lbl_tutext).text(engine::ToInt(text));
}

void TutorialMono::ClickNext() {
    HOOK(this);
    if (currentindex >= m_count - 1) return;
    ++currentindex;
    ShowPage();
}

void TutorialMono::ClickPrev() {
    HOOK(this);
    if (currentindex <= 0) return;
    --currentindex;
    ShowPage();
}

void TutorialMono::SetCloseAct(Action<> act) {
    HOOK(this, act);
    m_endAct = std::move(act);
}

void TutorialMono::CloseThis() {
    HOOK(this);
    if (n.btn_close && !n.btn_close.SceneObject()->Active()) return; // the back key comes here too
    GUIScreenBaseMono::CloseThis();
    std::exchange(m_endAct, {})(); // a second tap may come before it has closed
}
