// The board of the tollgate editor. It lays one wave of the session's mission out, lets its screen change the elements,
// and writes them as the three texts of the tollgate's row. docs/tools.md explains how to use it.
#pragma once
#include "game/devtools/editor/ElementViews.h"

struct TollgateData;

class BattleEditorStartMono : public BaseMono {
public:
    using Element = Ptr<BattleElement>;
    static Ref<BattleEditorStartMono>& Instance();

    void OnCreate() override;
    void Start() override;
    void Init();

    int CurrentWave() const;
    void NextWave(); // each builds the board anew, from the row
    void LastWave();

    // Places a new element, or with `_be` shows again one whose fields were changed.
    void AddElement(ELEMENTTYPE _eType, int _id, Vector2 _place, float _triggerRound, Element _be = nullptr);
    void DelElement(const Element& _be);
    std::vector<Element> GetPlaceAllInfo(Vector2 _place) const; // terrain, enemies, props
    void ShowOrHide(ELEMENTTYPE _eType, bool _isShow);

    bool isOK() const;    // every id has its row
    bool IsWhole() const; // every element is on the board: none is still loading, or could not be placed
    std::string TerrainToString() const;
    std::string EnemyToString() const;
    std::string PropToString() const;
    void TestToStrShow() const;

    Action<Vector2> OnClickPos;
    Action<TerrainEditorMono&, TerrainEditorMono&, bool> OnTerrainDrag;
    Action<BattleEditorStartMono&> InitCallback;
    Action<> OnElementArrived; // an enemy or a prop has been loaded and is listed from now on
    bool isCanClick = false;

    Ptr<MissionData> mission;
    std::vector<std::string> tollgateIDs;
    Ptr<TollgateData> tollgate;
    std::vector<Ref<SceneObject>> breakImg; // the markers of a boss's parts, by their number
    OrderedMap<Vector2, Ref<TerrainEditorMono>> m_terrainDic;
    std::vector<Ref<RoleEditorMono>> m_roleList;
    std::vector<Ref<PropEditorMono>> m_propList;
    Ref<SceneObject> m_terrain;
    int inited = 0; // cells whose template is there
    Ref<TerrainEditorMono> m_SelectedTE;

private:
    void ChooseTollgate();
    void CreateTerrain();
    void CreateCell(const std::string& name, Vector2 place, int terrain, float side);
    void RandomPropTerrain(); // the cell beside the board, for props that come anywhere
    void ChangeTerrain(int _id, Vector2 _place);
    void WaitInit();
    void CerateEnemy();
    void CreateProp();
    void AddEnemy(Element element);
    void AddProp(Element element);
    void OnClickTerrain(TerrainEditorMono& te);
    void Load(const std::string& asset, SceneObject& parent, Action<SceneObject&> arrived);
    static bool SortPlace(const Element& a, const Element& b); // whether a comes first
    std::vector<Element> Sorted(ELEMENTTYPE kind) const;

    int board_ = 0;   // counts the boards, so that what was asked for by an earlier one is dropped
    int missing_ = 0; // things of this board that aren't there yet, or never will be
};

struct EditorSetting {};
