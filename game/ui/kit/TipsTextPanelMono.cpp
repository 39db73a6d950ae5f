#include "game/ui/kit/TipsTextPanelMono.h"

#include "engine/object/Layers.h"
#include "engine/picture/Camera.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/widgets/InputField.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/facade/BaseExtensions.h"
#include "game/facade/CommonWords.h"
#include "game/facade/NotifyConst.h"
#include "game/framework/extensions/RichTextExtension.h"
#include "game/net/wire/ErrorCode.h"
#include "game/ui/stack/GUIScreenManager.h"

#include <algorithm>

using Tolvan::W5::Common::ErrorCode;

SCREEN(TipsTextPanelMono, KEEPS(TipsTextPanelMono, m_action, m_TipsID, m_currentLayerType, m_TipsShow));

namespace {
enum { UsualConditionTitle = 80150070, NoCancel = -1 };
// The words for each kind of condition.
enum {
    ReachLevel = 80150066,
    BringHeroToLevel = 80150067,
    GiveHeroStars = 80150068,
    FinishChapter = 80150069,
    ClearMission = 80150071,
    ClearMissionFirst = 80008001
};
} // namespace

// In a battle's shows and close-ups the screens are not drawn. Nobody can have read the message on top of them, and a
// tap in the middle of the picture isn't meant for its button.
static bool IsDrawn() {
    const auto camera = GUIScreenManager::Instance()->GUI_Camera();
    return !camera || camera->Sees(engine::LayerUI);
}

void TipsTextPanelMono::RegisterCallBack() {
    HOOK(this);
    on(NotifyConst::TIPS_TEXT_BIG_SHOW, Tol::NotifyDelegate::Of<&TipsTextPanelMono::TipsShow>(this));
    on(NotifyConst::TIPS_TEXT_CUSTOMTEXT, Tol::NotifyDelegate::Of<&TipsTextPanelMono::CustomText>(this));
    on(NotifyConst::TIPS_TEXT_FONTSIZE, Tol::NotifyDelegate::Of<&TipsTextPanelMono::SetFontSize>(this));
    on(NotifyConst::TIPS_CONDITION, Tol::NotifyDelegate::Of<&TipsTextPanelMono::ConditionShow>(this));
    on(NotifyConst::HIDE_ALL_OTHER, Tol::NotifyDelegate::Of<&TipsTextPanelMono::HideAllOther>(this));
    on(NotifyConst::CLOSE_BATTLE_UI, Tol::NotifyDelegate::Of<&TipsTextPanelMono::HideAllOther>(this));
    n.btn_ok.click([this] {
        if (IsDrawn()) OnClickOK();
    });
    n.btn_cancel.click([this] { OnClickCancel(); });
    OnClickCancel();
}

// ---- a message

bool TipsTextPanelMono::ComesNext(const Said& said) {
    if (!Insists()) return false;
    next_.push_back(said);
    return true;
}

void TipsTextPanelMono::Repeat(const std::vector<Said>& all) {
    for (auto& [heard, args] : all) (this->*heard)(args);
}

void TipsTextPanelMono::AskAgainLater() {
    question_ = said_;
    questionOn_ = GUIScreenManager::TopShowedScreen();
    next_.push_back({&TipsTextPanelMono::AskAgain, {}});
}

// Does nothing if the screen that asked is closed or covered, because the player wouldn't know what it is about.
void TipsTextPanelMono::AskAgain(const Value::List&) {
    const auto question = std::exchange(question_, {});
    if (!m_TipsShow && GUIScreenManager::TopShowedScreen() == questionOn_) Repeat(question);
}

void TipsTextPanelMono::TipsShow(const Value::List& args) {
    HOOK(this, args);
    const Said said{&TipsTextPanelMono::TipsShow, args};
    if (ComesNext(said)) return;
    auto number = [&](size_t i) { return i < args.size() ? args[i].To<int>() : 0; };
    if (number(0) == ErrorCode::NetworkTimeout && m_TipsShow && Asks()) AskAgainLater();
    said_ = {said};
    m_action = args.size() > 4 ? args[4].To<Action<>>() : Action<>();
    ShowBox(number(1), number(2), number(3), false);
    m_TipsID = number(0);
    const Value::List inserted(args.begin() + long(std::min<size_t>(args.size(), 5)), args.end());
    n.lbl_content.text(Tol::inst().Word(m_TipsID, inserted));
    ShowOnLayer();
    // Messages about a lost connection cover everything.
    if (m_TipsID == ErrorCode::NetworkTimeout || m_TipsID == ErrorCode::Reconnect || m_TipsID == ErrorCode::DupLogin)
        m_currentLayerType = GUILayerType::Overlay;
    ShowScreen();
}

void TipsTextPanelMono::ShowBox(int title, int ok, int cancel, bool conditions) {
    n.lbl_content.show(!conditions);
    n.obj_conditionGrid.show(conditions);
    n.lbl_title.text(title < 1 ? words::UsualTitle : title);
    n.lbl_ok.text(ok < 1 ? words::Ok : ok);
    n.btn_cancel.show(cancel != NoCancel);
    if (cancel != NoCancel) n.lbl_cancel.text(cancel < 1 ? words::Cancel : cancel);
    if (auto place = n.btn_ok.Transform()) {
        const Vector3 at = place->LocalPosition();
        place->SetLocalPosition({cancel == NoCancel ? 0.0f : 120.0f, at.y, at.z});
    }
}

bool TipsTextPanelMono::Asks() const { return n.btn_cancel && n.btn_cancel.SceneObject()->Active(); }

// Questions appear below the guide, messages above it.
void TipsTextPanelMono::ShowOnLayer() {
    m_currentLayerType = Asks() ? GUILayerType::Notification : GUILayerType::Second;
    GUIScreenManager::Instance()->ChangeScreenParent(*this);
    n.panel.show();
    n.mask.show();
    m_TipsShow = true;
}

void TipsTextPanelMono::CustomText(const Value::List& args) {
    HOOK(this, args);
    const Said said{&TipsTextPanelMono::CustomText, args};
    if (ComesNext(said)) return;
    said_.push_back(said);
    const UINode* labels[] = {&n.lbl_content, &n.lbl_ok, &n.lbl_cancel, &n.lbl_title};
    for (size_t i = 0; i < std::min(args.size(), std::size(labels)); ++i) {
        const std::string text = args[i] ? args[i].To<std::string>() : "";
        if (text.empty()) continue;
        labels[i]->text(text);
        if (i == 0) m_TipsID = 0;
    }
}

void TipsTextPanelMono::SetFontSize(const Value::List& args) {
    HOOK(this, args);
    if (auto text = n.lbl_content.TextMesh()) text->SetSize(args.at(0).To<float>());
}

// ---- conditions that aren't met yet

void TipsTextPanelMono::ConditionShow(const Value::List& args) {
    HOOK(this, args);
    if (ComesNext({&TipsTextPanelMono::ConditionShow, args})) return;
    m_action = {};
    ShowBox(UsualConditionTitle, 0, NoCancel, true);
    for (auto* row : {&n.obj_condition_0, &n.obj_condition_1, &n.obj_condition_2, &n.obj_condition_3}) row->hide();

    auto& tol = Tol::inst();
    const auto row = tol.dataManager.TryGetBaseData(args.at(0).To<int>());
    auto* chapter =
        row && row->baseDataType == DataEnum::Chapter ? static_cast<const ChapterData*>(row.get()) : nullptr;
    auto* mission =
        row && row->baseDataType == DataEnum::Mission ? static_cast<const MissionData*>(row.get()) : nullptr;
    int line = 0;
    if (!chapter && !mission) ShowCondition(line, tol.Word(ErrorCode::Unopened), false);
    for (auto& one : BaseExtensions::Conditions(chapter   ? chapter->unlockCondition
                                                : mission ? mission->unlockCondition
                                                          : "")) {
        auto& hero = tol.dataManager.TryGet<ActorData>(one.hero);
        const std::string name = hero ? hero->NameByWord() : "";
        ShowCondition(line++,
                      one.type == 1 ? tol.Word(ReachLevel, one.value)
                                    : tol.Word(one.type == 2 ? BringHeroToLevel : GiveHeroStars, name, one.value),
                      one.met);
    }
    if (chapter && chapter->precedentChapter > 0) {
        auto& before = tol.GetExcelData<ChapterData>(chapter->precedentChapter);
        ShowCondition(line++, tol.Word(FinishChapter, before ? before->NameByWord() : ""),
                      BaseExtensions::IsChapterClear(chapter->precedentChapter));
    }
    if (chapter && chapter->front >= 1) ShowMissionCondition(line, ClearMission, chapter->front);
    if (mission && mission->lastCombat > 0) ShowMissionCondition(line, ClearMissionFirst, mission->lastCombat);
    ShowOnLayer();
}

void TipsTextPanelMono::ShowMissionCondition(int index, int word, int missionId) {
    auto& before = Tol::inst().GetExcelData<MissionData>(missionId);
    const std::string number = before ? before->subtitleId : "", name = before ? before->NameByWord() : "";
    ShowCondition(index, Tol::inst().Word(word, number, name), IsSectionClear(missionId));
}

void TipsTextPanelMono::ShowCondition(int index, const std::string& text, bool met) {
    if (index > 3) return; // there is room for four
    namespace Rich = TolvanEngine::Extensions::RichTextExtension;
    const UINode* const rows[][3] = {
        {&n.obj_condition_0, &n.lbl_condition_desc_0, &n.spr_condition_judge_0},
        {&n.obj_condition_1, &n.lbl_condition_desc_1, &n.spr_condition_judge_1},
        {&n.obj_condition_2, &n.lbl_condition_desc_2, &n.spr_condition_judge_2},
        {&n.obj_condition_3, &n.lbl_condition_desc_3, &n.spr_condition_judge_3},
    };
    auto& [row, label, judge] = rows[index];
    row->show();
    label->text(Rich::Color(text, met ? "#00FF7E" : "#FF3C00"));
    judge->sprite(met ? "common_spr_checkinmark" : "common_spr_x_red");
}

// ---- closing

void TipsTextPanelMono::Insist() {
    const auto screen = GUIScreenManager::GetScreenFromName(Info.asset);
    if (auto* box = dynamic_cast<TipsTextPanelMono*>(screen.get())) box->InsistNow({});
}

void TipsTextPanelMono::InsistNow(const Value::List&) {
    // The message that should insist hasn't been shown yet if others wait.
    if (!next_.empty()) return next_.push_back({&TipsTextPanelMono::InsistNow, {}});
    m_currentLayerType = GUILayerType::Overlay;
    ShowScreen();
}

bool TipsTextPanelMono::Insists() const { return m_TipsShow && LayerType() == GUILayerType::Overlay; }

void TipsTextPanelMono::TipsHide() {
    HOOK(this);
    n.panel.hide();
    n.mask.hide();
    m_TipsShow = false;
}

void TipsTextPanelMono::OnClickOK() {
    HOOK(this);
    TipsHide();
    const auto next = std::exchange(next_, {});
    if (m_action)
        m_action(); // it may show the next message
    else
        engine::InputField::Resume();
    Repeat(next);
}

void TipsTextPanelMono::OnClickCancel() {
    HOOK(this);
    TipsHide();
    m_action = {};
    engine::InputField::Resume();
}

void TipsTextPanelMono::HideAllOther(const Value::List& names) {
    HOOK(this, names);
    if (Insists()) return;
    // One list of names, or the names themselves.
    const Value::List& list = names.size() == 1 && names[0].GetKind() == Value::ListKind ? names[0].AsList() : names;
    if (list.empty() || std::ranges::count(list, Value(Info.asset))) OnClickCancel();
}

GUILayerType TipsTextPanelMono::LayerType() const {
    HOOK_RETURN(this);
    return m_currentLayerType;
}

bool TipsTextPanelMono::ManualClose() const {
    HOOK_RETURN(this);
    return true;
}

bool TipsTextPanelMono::isCheckTopShow() const {
    HOOK_RETURN(this);
    return false;
}

bool TipsTextPanelMono::IsShow() const {
    HOOK_RETURN(this);
    return GUIScreen::IsShow() && m_TipsShow;
}

int TipsTextPanelMono::TipsID() const {
    HOOK_RETURN(this);
    return m_TipsID;
}
