// The controls beside the editor's board: waves, saving, which kinds are shown, what stands on the chosen cell, and all
// that can be added to it.
#pragma once
#include "game/devtools/editor/BattleEditorStartMono.h"
#include "game/ui/widgets/GUIElementList.h"

namespace engine {
class TextGraphic;
class Toggle;
} // namespace engine

class BattleEditorUIMono : public BaseMono {
public:
    static constexpr const char* ELEMENTTYPE_ALL = "所有类型";
    // What the designers call the three columns.
    static constexpr const char *ExcelColumName_Terrain = "地形模块", *ExcelColumName_Enemy = "敌方登场位置",
                                *ExcelColumName_Prop = "定时地图道具";
    static Ref<BattleEditorUIMono>& Instance();

    void OnCreate() override;
    void Start() override;

    // ---- the board
    void OnClickTerrainPosition(Vector2 pos);
    void OnElementDrag(TerrainEditorMono& source, TerrainEditorMono& target, bool copy);
    void OnTollgateShowChange(bool isEnable);
    bool isElementTypeShow(ELEMENTTYPE type) const;
    void UpdateEditorAll();
    void UpdateWaveNum();
    void TollgateShowRefresh();
    void UpdateElements();
    void DelElement(const Ptr<BattleElement>& e);

    // ---- the list of all that can be added
    void OnClickAddElement() { OpenSelectGUI(); }
    void OnClickSelectAddElement() { CloseSelectGUI(); }
    void OnAddElementTypeChange(int) { UpdateAddSelectAllElements(); }
    void OpenSelectGUI();
    void CloseSelectGUI();
    void GetAllSelectElementDatas();
    void UpdateAddSelectAllElements();

    // ---- waves, saving, leaving. With unsaved edits only saving works.
    void OnClickNextWave();
    void OnClickLastWave();
    void OnClickClose();
    void OnClickSave() { SaveToExcel(); }
    bool ShowSaveConfirmDialog(Action<> Save, Action<> NoSave, Action<> Cancel) const; // asks nothing; true if unsaved
    void InvokeNextWave();
    void InvokeLastWave();
    void BackSelector();
    void SaveToExcel(); // into the loaded row and the table's file; a message box says why if it can't

    Ref<BattleEditorStartMono> m_EditorMono;
    Ref<engine::TextGraphic> m_LevenName, m_Text_WaveNum;
    Ref<engine::Button> m_Button_Close, m_Button_Save, m_Button_NextWave, m_Button_LastWave;
    int m_CurrentWaveNum = 1;
    OrderedMap<ELEMENTTYPE, Ref<engine::Toggle>> m_Tollgates;
    Vector2 m_SelectPos;
    Ref<GUIElementListFilter> m_BattleElementList, m_BattleElementList_Select;
    std::vector<Ptr<BattleElement>> m_SelectElements;
    Ref<engine::Dropdown> m_Dropdown_AddElement_Type;
    OrderedMap<int, Ptr<BaseData>> m_AllSelectElementDatas, m_FilterElementDatas;
    bool isEditDirty = false, isSaving = false;

private:
    void Leave(Action<> step);
    void InvokeStep(void (BattleEditorStartMono::*step)());
    std::vector<Ptr<BattleElement>> ShownElements(Vector2 place) const;
};
