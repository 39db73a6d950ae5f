#include "game/devtools/editor/BattleEditorUIMono.h"

#include "engine/io/Files.h"
#include "engine/object/Scene.h"
#include "engine/text/TextGraphic.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Dropdown.h"
#include "engine/ui/widgets/Toggle.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/devtools/editor/ElementRows.h"
#include "game/devtools/editor/RowInFile.h"
#include "game/screens/hero/HeroInfoPanelMono.h"
#include "game/ui/stack/GUIScreenManager.h"

using enum ELEMENTTYPE;
using Self = BattleEditorUIMono;

CLASS(BattleEditorUIMono, Base<BaseMono>,
      KEEPS(BattleEditorUIMono, m_EditorMono, m_LevenName, m_Text_WaveNum, m_Button_Close, m_Button_Save,
            m_Button_NextWave, m_Button_LastWave, m_CurrentWaveNum, m_Tollgates, m_SelectPos, m_BattleElementList,
            m_BattleElementList_Select, m_Dropdown_AddElement_Type, m_AllSelectElementDatas, m_FilterElementDatas,
            isEditDirty, isSaving));

static constexpr float Delay = 0.2f;
static constexpr int Saved = 80270011; // a word

Ref<BattleEditorUIMono>& BattleEditorUIMono::Instance() {
    static PerGame<Ref<BattleEditorUIMono>> instance;
    return *instance;
}

void BattleEditorUIMono::OnCreate() { Instance() = this; }

void BattleEditorUIMono::Start() {
    GUIScreenManager::SetBGSpriteVisible(false);
    m_EditorMono = BattleEditorStartMono::Instance();
    m_EditorMono->OnClickPos = Action<Vector2>::Of<&Self::OnClickTerrainPosition>(this);
    m_EditorMono->OnTerrainDrag = Action<TerrainEditorMono&, TerrainEditorMono&, bool>::Of<&Self::OnElementDrag>(this);
    m_EditorMono->OnElementArrived = {this, [this] { // unless an edited row already shows it
                                          if (m_SelectElements != ShownElements(m_SelectPos)) UpdateElements();
                                      }};

    auto button = [this](const char* name, Action<> action) {
        const auto found = GetSelfChildComponent<engine::Button>(name);
        found->onClick.Add(std::move(action));
        return found;
    };
    m_Button_Close = button("Button_Close", Action<>::Of<&Self::OnClickClose>(this));
    m_Button_Save = button("Button_Save", Action<>::Of<&Self::OnClickSave>(this));
    m_Button_NextWave = button("Button_NextWave", Action<>::Of<&Self::OnClickNextWave>(this));
    m_Button_LastWave = button("Button_LastWave", Action<>::Of<&Self::OnClickLastWave>(this));
    m_LevenName = GetSelfChildComponent<engine::TextGraphic>("LevelName");
    m_Text_WaveNum = GetSelfChildComponent<engine::TextGraphic>("Text_WaveNum");

    m_BattleElementList = GetSelfChildComponent<GUIElementListFilter>("ElementList");
    m_BattleElementList->m_Button_AddElement->onClick.Add(Action<>::Of<&Self::OnClickAddElement>(this));
    m_BattleElementList->Owner().SetActive(false);
    m_Dropdown_AddElement_Type = GetSelfChildComponent<engine::Dropdown>("Dropdown_AddElement_Type");
    m_Dropdown_AddElement_Type->SetOptions({ELEMENTTYPE_ALL, "TERRAIN", "ENEMY", "PROP"});
    m_Dropdown_AddElement_Type->onChanged.Add(Action<int>::Of<&Self::OnAddElementTypeChange>(this));
    m_BattleElementList_Select = GetSelfChildComponent<GUIElementListFilter>("ElementList_Select");
    m_BattleElementList_Select->m_Button_AddElement->onClick.Add(Action<>::Of<&Self::OnClickSelectAddElement>(this));
    CloseSelectGUI();

    for (auto [kind, name] : {std::pair{PROP, "Toggle_Prop"}, {TERRAIN, "Toggle_Terrain"}, {ENEMY, "Toggle_Role"}}) {
        m_Tollgates[kind] = GetSelfChildComponent<engine::Toggle>(name);
        m_Tollgates[kind]->onChanged.Add(Action<bool>::Of<&Self::OnTollgateShowChange>(this));
    }
    GetAllSelectElementDatas();
    if (!m_EditorMono->mission) return;
    m_LevenName->SetText(m_EditorMono->mission->subtitleId);
    UpdateWaveNum();
}

// ---- the board

void BattleEditorUIMono::OnClickTerrainPosition(Vector2 pos) {
    m_SelectPos = pos;
    m_BattleElementList->Owner().SetActive(true);
    UpdateElements();
    if (m_SelectElements.empty() || !m_SelectElements[0]->m_actor) return;
    HeroInfoPanelMono::Open(nullptr, nullptr, m_SelectElements[0]->m_id);
}

void BattleEditorUIMono::OnElementDrag(TerrainEditorMono& source, TerrainEditorMono& target, bool copy) {
    engine::LogInfo("OnPointerDrag called. original :{0} Target :{1} iscopy: {2}", source.Name(), target.Name(), copy);
    for (const auto& element : ShownElements(source.m_bElement->m_place)) {
        isEditDirty = true;
        const auto clone = element->Clone();
        if (!copy) m_EditorMono->DelElement(element);
        m_EditorMono->AddElement(clone->m_eType, clone->m_id, target.m_bElement->m_place, clone->m_triggerRound);
    }
    UpdateEditorAll();
}

void BattleEditorUIMono::OnTollgateShowChange(bool) { UpdateEditorAll(); }
bool BattleEditorUIMono::isElementTypeShow(ELEMENTTYPE type) const { return m_Tollgates.at(type)->on; }

void BattleEditorUIMono::UpdateEditorAll() {
    UpdateWaveNum();
    TollgateShowRefresh();
    UpdateElements();
}

void BattleEditorUIMono::UpdateWaveNum() {
    m_CurrentWaveNum = m_EditorMono->CurrentWave();
    m_Text_WaveNum->SetText(Format("<color=darkblue>当前波数: </color> {0}", m_CurrentWaveNum));
}

void BattleEditorUIMono::TollgateShowRefresh() {
    for (auto& [kind, toggle] : m_Tollgates) m_EditorMono->ShowOrHide(kind, toggle->on);
}

std::vector<Ptr<BattleElement>> BattleEditorUIMono::ShownElements(Vector2 place) const {
    auto elements = m_EditorMono->GetPlaceAllInfo(place);
    std::erase_if(elements, [this](auto& element) { return !isElementTypeShow(element->m_eType); });
    return elements;
}

void BattleEditorUIMono::UpdateElements() {
    m_SelectElements = ShownElements(m_SelectPos);
    m_BattleElementList->ClearElements();
    for (auto& element : m_SelectElements)
        m_BattleElementList->AddElement<BattleEditorUI_Element>().SetElement(element);
    m_BattleElementList->UpdateAllElements();
}

void BattleEditorUIMono::DelElement(const Ptr<BattleElement>& e) {
    m_EditorMono->DelElement(e);
    UpdateElements();
}

// ---- the list of all that can be added

void BattleEditorUIMono::OpenSelectGUI() {
    m_BattleElementList_Select->Owner().SetActive(true);
    UpdateAddSelectAllElements();
}

void BattleEditorUIMono::CloseSelectGUI() {
    m_BattleElementList_Select->ClearElements();
    m_BattleElementList_Select->Owner().SetActive(false);
}

void BattleEditorUIMono::GetAllSelectElementDatas() {
    auto add = [this](const auto& table) {
        if (table)
            for (auto& [id, row] : *table) m_AllSelectElementDatas[id] = row;
    };
    add(Tol::inst().GetExcelDic<PropData>());
    add(Tol::inst().GetExcelDic<ActorData>());
    add(Tol::inst().GetExcelDic<TerrainData>());
}

void BattleEditorUIMono::UpdateAddSelectAllElements() {
    using Row = BattleEditorUI_Element_Select;
    if (m_AllSelectElementDatas.empty()) GetAllSelectElementDatas();
    const std::string& chosen = m_Dropdown_AddElement_Type->Chosen();
    m_FilterElementDatas.clear();
    for (auto& [id, row] : m_AllSelectElementDatas)
        if (chosen == ELEMENTTYPE_ALL || chosen == engine::NameOfValue(Row::Get_ELEMENTTYPE_Type(row->baseDataType)))
            m_FilterElementDatas[id] = row;
    if (!m_BattleElementList_Select->ActiveAndEnabled()) return;
    m_BattleElementList_Select->ClearElements();
    for (auto& [id, row] : m_FilterElementDatas) m_BattleElementList_Select->AddElement<Row>().SetData(row);
    m_BattleElementList_Select->UpdateAllElements();
}

// ---- waves, saving, leaving

void BattleEditorUIMono::OnClickNextWave() { Leave(Action<>::Of<&Self::InvokeNextWave>(this)); }
void BattleEditorUIMono::OnClickLastWave() { Leave(Action<>::Of<&Self::InvokeLastWave>(this)); }
void BattleEditorUIMono::OnClickClose() { Leave(Action<>::Of<&Self::BackSelector>(this)); }

void BattleEditorUIMono::Leave(Action<> step) {
    auto saveFirst = [this, step] {
        SaveToExcel();
        if (!isEditDirty) step();
    };
    if (!ShowSaveConfirmDialog({this, saveFirst}, step, {})) step();
}

bool BattleEditorUIMono::ShowSaveConfirmDialog(Action<>, Action<>, Action<>) const { return isEditDirty; }

void BattleEditorUIMono::InvokeNextWave() { InvokeStep(&BattleEditorStartMono::NextWave); }
void BattleEditorUIMono::InvokeLastWave() { InvokeStep(&BattleEditorStartMono::LastWave); }

void BattleEditorUIMono::InvokeStep(void (BattleEditorStartMono::*step)()) {
    Invoke(
        [this, step] {
            (m_EditorMono.get()->*step)();
            isEditDirty = false;
            Invoke(Action<>::Of<&Self::UpdateEditorAll>(this), Delay);
        },
        Delay);
}

void BattleEditorUIMono::BackSelector() {
    Invoke(
        [this] {
            isEditDirty = false;
            engine::Scene::Load("BattleEditorSelector");
        },
        Delay);
}

void BattleEditorUIMono::SaveToExcel() {
    if (!isEditDirty) return;
    const BattleEditorStartMono& board = *m_EditorMono;
    const std::string terrain = board.TerrainToString(), enemies = board.EnemyToString(), props = board.PropToString();
    std::string fault;
    if (!board.isOK())
        fault = "an id on the board has no row in its table";
    else if (!board.IsWhole())
        fault = "an element is not on the board";
    else
        fault = WriteColumns(engine::GetFolders().builtIn + "/tables/TollgateRecord.json", board.tollgate->id,
                             {{"terrianIDs", terrain}, {"monsterPosition", enemies}, {"terrianProp", props}});
    if (!fault.empty()) return Tol::inst().TipsTextWithCustomText("Not saved: " + fault + ".");
    board.tollgate->terrianIDs = terrain;
    board.tollgate->monsterPosition = enemies;
    board.tollgate->terrianProp = props;
    isSaving = true;
    isEditDirty = false;
    FeedBackTips(Saved);
}
