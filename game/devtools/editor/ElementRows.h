// The rows of the editor's two lists. Both can be searched by id and by name.
#pragma once
#include "game/config/DataEnum.h"
#include "game/devtools/editor/BattleElement.h"
#include "game/ui/widgets/GUIElementList.h"

struct BaseData;
namespace engine {
class TextGraphic;
}

class BattleEditorUI_Row : public GUIElement_Field {
public:
    static constexpr const char *SearchType_ID = "ID", *SearchType_Name = "Name";
    std::vector<std::string> GetFieldsOptions() override { return {SearchType_ID, SearchType_Name}; }
    bool Filter(const std::string& field, const std::string& searchField) override;

    Ref<engine::TextGraphic> m_ElementType, m_ElementName;

protected:
    virtual int Id() const = 0;
};

class BattleEditorUI_Element : public BattleEditorUI_Row { // an element of the chosen cell
public:
    void Start() override;
    void SetElement(Ptr<BattleElement> e);
    void Show();
    void OnClickDel();
    void OnClickInfo() {}
    void OnInputFieldChange(std::string str);
    void SaveTo_Element();

    Ptr<BattleElement> m_Element;
    Ref<engine::InputField> m_ElementID, m_ElementParam;

private:
    int Id() const override { return m_Element->m_id; }
};

class BattleEditorUI_Element_Select : public BattleEditorUI_Row { // a row of the tables, which can be added to the cell
public:
    static DataEnum GetDataType(ELEMENTTYPE e_type);
    static ELEMENTTYPE Get_ELEMENTTYPE_Type(DataEnum DataType);

    void Start() override;
    void SetData(Ptr<BaseData> data);
    void Show();
    void OnClickSelect();

    Ptr<BaseData> m_Data;
    ELEMENTTYPE m_eType = ELEMENTTYPE::TERRAIN;
    Ref<engine::TextGraphic> m_ElementID;
    Ref<engine::Button> m_ElementSelect;

private:
    int Id() const override;
};
