// What is seen of one cell: its frame, the markers drawn on it, and its terrain. It is on the same object as the cell's
// TerrainNews, and does nothing until told to.
#pragma once
#include "game/framework/base/BaseMono.h"

class EffInfo;
class TerrainNews;

namespace engine {
class Sprite;
class SpriteRenderer;
} // namespace engine

class TerrainMono : public BaseMono {
public:
    static constexpr Color attackLightColor{1, 1, 1, 0.4f}; // of the thin frame

    void OnCreate() override;
    void AddItemEnd(Ref<SceneObject> inst, const Value::List& param); // frame and markers have arrived
    TerrainNews* news() const;
    Vector2 m_place() const;

    // ---- the outline of where a unit can go: an edge, and a corner over it
    void SetMoveTip(bool show, Held<engine::Sprite> sprite, float angle, float alpha);
    void SetMoveJTip(bool show, Held<engine::Sprite> sprite, float angle, float alpha);
    void HideMoveTip();
    bool isShowMoveTip() const;
    void ShowPoint(const std::vector<Vector2>& points, bool isShow); // a dragged unit's way across this cell

    // ---- the range of a skill. Without `atkState` something stops the skill before it gets here.
    void ShowSkillTip(bool atkState, int actionType);
    void HideAttackTip();
    void ForeShowRange(); // one more unit has announced a skill on it
    void HideForeShowRange(bool isAllClear);

    void ShowThinFrame();
    void ShowNoneFrame();
    void ShowNormalFrame();

    void RefreshShow();                   // the terrain, as the model has it now
    void TempManage(SceneObject* holder); // moves what the last wave has left here to `holder`

    Ref<SceneObject> attackTip, moveTip, movejTip, terrainFrame, startPoint, pointShow, bossShowTip;
    std::vector<Ref<SceneObject>> list_bossShowTips; // one for each further announcement, the oldest first
    Ref<SceneObject> terrainInst;                    // named after its effect's id
    Ref<engine::SpriteRenderer> moveTipRenderer, movejTipRenderer;

private:
    void SetFrameColor(Color color);
    EffInfo* terrainEff_ = nullptr; // even while it loads
};
