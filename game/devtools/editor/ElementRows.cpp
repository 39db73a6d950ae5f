#include "game/devtools/editor/ElementRows.h"

#include "engine/base/Strings.h"
#include "engine/text/TextGraphic.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/InputField.h"
#include "game/devtools/editor/BattleEditorUIMono.h"

using enum ELEMENTTYPE;
using Element = BattleEditorUI_Element;
using Select = BattleEditorUI_Element_Select;

CLASS(BattleEditorUI_Row, Base<GUIElement_Field>, Member<&BattleEditorUI_Row::m_ElementType>,
      Member<&BattleEditorUI_Row::m_ElementName>);
CLASS(Element, Base<BattleEditorUI_Row>, Member<&Element::m_ElementID>, Member<&Element::m_ElementParam>);
CLASS(Select, Base<BattleEditorUI_Row>, Member<&Select::m_ElementID>, Member<&Select::m_ElementSelect>);

static BattleEditorUIMono& Controls() { return *BattleEditorUIMono::Instance(); }

bool BattleEditorUI_Row::Filter(const std::string& field, const std::string& searchField) {
    if (field != SearchType_ID && field != SearchType_Name) return false;
    const std::string text = field == SearchType_ID ? std::to_string(Id()) : engine::ToLower(m_ElementName->text);
    return text.find(searchField) != text.npos;
}

// ---- an element of the chosen cell

void BattleEditorUI_Element::Start() {
    for (auto& field : {m_ElementID, m_ElementParam})
        field->onEndEdit.Add(Action<std::string>::Of<&Element::OnInputFieldChange>(this));
    Owner().FindInTree("Button_Del")->Get<engine::Button>()->onClick.Add(Action<>::Of<&Element::OnClickDel>(this));
    Owner().FindInTree("Button_Info")->Get<engine::Button>()->onClick.Add(Action<>::Of<&Element::OnClickInfo>(this));
}

void BattleEditorUI_Element::SetElement(Ptr<BattleElement> e) {
    m_Element = std::move(e);
    Show();
}

void BattleEditorUI_Element::Show() {
    m_ElementType->SetText(std::string(engine::NameOfValue(m_Element->m_eType)));
    m_ElementName->SetText(m_Element->m_Name());
    m_ElementID->SetText(std::to_string(m_Element->m_id));
    m_ElementParam->SetText(Format("{0}", m_Element->m_triggerRound));
    m_ElementParam->Owner().SetActive(m_Element->m_eType == PROP);
}

void BattleEditorUI_Element::OnClickDel() {
    Controls().isEditDirty = true;
    Controls().DelElement(Ptr(m_Element));
}

void BattleEditorUI_Element::OnInputFieldChange(std::string) {
    if (!BattleEditorUIMono::Instance()) return; // an edit also ends with the scene
    Controls().isEditDirty = true;
    SaveTo_Element();
}

void BattleEditorUI_Element::SaveTo_Element() {
    if (!m_Element) return;
    if (int id = 0; engine::TryParse(m_ElementID->text, id)) m_Element->m_id = id;
    if (int round = 0; m_Element->m_eType == PROP && engine::TryParse(m_ElementParam->text, round))
        m_Element->m_triggerRound = float(round);
    Controls().m_EditorMono->AddElement(m_Element->m_eType, m_Element->m_id, m_Element->m_place, 0, m_Element);
    Show();
}

// ---- a row of the tables

DataEnum BattleEditorUI_Element_Select::GetDataType(ELEMENTTYPE e_type) {
    return e_type == TERRAIN ? DataEnum::Terrain : e_type == ENEMY ? DataEnum::Actor : DataEnum::Prop;
}

ELEMENTTYPE BattleEditorUI_Element_Select::Get_ELEMENTTYPE_Type(DataEnum DataType) {
    return DataType == DataEnum::Actor ? ENEMY : DataType == DataEnum::Prop ? PROP : TERRAIN;
}

void BattleEditorUI_Element_Select::Start() {
    m_ElementSelect->onClick.Add(Action<>::Of<&Select::OnClickSelect>(this));
}

void BattleEditorUI_Element_Select::SetData(Ptr<BaseData> data) {
    m_eType = Get_ELEMENTTYPE_Type(data->baseDataType);
    m_Data = std::move(data);
    Show();
}

void BattleEditorUI_Element_Select::Show() {
    m_ElementType->SetText(std::string(engine::NameOfValue(m_eType)));
    m_ElementID->SetText(std::to_string(m_Data->id));
    m_ElementName->SetText(m_Data->NameByWord());
}

void BattleEditorUI_Element_Select::OnClickSelect() {
    Controls().isEditDirty = true;
    Controls().m_EditorMono->AddElement(m_eType, m_Data->id, Controls().m_SelectPos, 0);
    Controls().UpdateElements();
}

int BattleEditorUI_Element_Select::Id() const { return m_Data->id; }
