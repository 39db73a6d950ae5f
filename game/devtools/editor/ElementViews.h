// What the editor's board is made of: cells, enemies and props, each with its element.
#pragma once
#include "game/devtools/editor/BattleElement.h"
#include "game/framework/base/BaseMono.h"

struct ActorshowData;
struct WeaponData;

// Shows one figure or marker at a time. One that arrives after another was asked for is dropped.
class ElementView : public BaseMono {
public:
    Ptr<BattleElement> m_bElement;

protected:
    void Replace(Ref<SceneObject>& shown, const std::string& asset, SceneObject& parent, Action<SceneObject&> arrived,
                 Action<> failed = {});

private:
    int turn_ = 0;
};

class TerrainEditorMono : public ElementView {
public:
    void Init(Ptr<BattleElement> _be) { m_bElement = std::move(_be); }
    void Init(Action<> _act); // call it when its template has been loaded
    void TerrainShow();
    void AddError();
    static bool isClickOnUI();

    Ref<SceneObject> m_terrainShow, terrainFrame, SelectedTip;
    Action<TerrainEditorMono&> OnClick;
    Action<TerrainEditorMono&, TerrainEditorMono&, bool> OnDrag; // from, to, and whether it is to be copied
};

class RoleEditorMono : public ElementView {
public:
    void Init(Ptr<BattleElement> _be);
    void Start() override;
    void BodyShow();
    void AddBodyEnd(SceneObject& _inst);
    void AddError();
    void Ani_Idle();
    void TurnAround();
    void ShowBreak(); // a marker for each part that breaks

    bool HaveBreakPart() const;
    std::string modelName() const;

    bool m_isEnemy = false;
    Ptr<ActorshowData> m_actorShow;
    Ptr<WeaponData> m_weapon;
    Ref<SceneObject> roleControl, AIControl, bodyShadow, body;
    std::vector<int> m_partNews;
    std::vector<Ref<SceneObject>> m_partShow;
};

class PropEditorMono : public ElementView {
public:
    void Init(Ptr<BattleElement> _be) { m_bElement = std::move(_be); }
};
