// Builds the board of 8 by 4 cells and knows each of them by its place; half a second later it adds the director. It
// also parks what is left of a wave while the next is laid out, and outlines where a unit can move.
//
// In a battle it is Tol::inst().nodeManager. Cells are listed column by column, each from the bottom.
#pragma once
#include "game/battle/board/NetInfo.h"
#include "game/framework/base/BaseMono.h"

class CurrentDownMono;
class RoleNews;
class TerrainEvent;
class TerrainMono;
class TerrainNews;

namespace engine {
class Sprite;
}

class NodeManager : public BaseMono {
public:
    static constexpr int Columns = 8, Rows = 4;

    void OnCreate() override;
    void Start() override;
    void OnDestroyAfter() override;
    void Init();

    // ---- cells; null off the board
    SceneObject* GetTerrain(float x, float y) const;
    TerrainNews* GetTerrainNews(float x, float y) const;
    Ref<TerrainMono> GetTerrainMono(float x, float y) const;
    bool GetRandomPropPlace(Vector2& _place) const; // false and (-1, -1) if none is free

    // ---- names of what is on the board: "terrain_53"
    std::string GetNewNetCode(const NetInfo& _info);
    void RegisterNetKey(const std::string& _netCode, Ref<SceneObject> _obj);

    // ---- between two waves the board is lifted out of sight, and the old wave stays where it was
    void SaveTempItem();
    void DestroyTemp();

    // ---- the outline of a unit's moves
    void ShowMoveRange(RoleNews* _role);
    void CheckPlace(RoleNews* _role, float x, float y);

    // ---- its pieces, null unless they are loaded: borders, the plain fill, and inner corners
    using Piece = Held<engine::Sprite>;
    static Piece moveb1(), moveb2(), moveb2_1(), moveb3(), moveb4();
    static Piece movej0(), movej1(), movej2(), movej2_1(), movej3(), movej4();

    Vector3 m_offsetPos{-4.2f, -2.2f, 0}; // the middle of the cell (0, 0) in the world
    Ref<SceneObject> m_terrain;
    Ref<TerrainEvent> m_terrainEvent;
    std::vector<std::string> list_netCode;
    OrderedMap<std::string, Ref<SceneObject>> dic_netInfo; // for scripts
    OrderedMap<Vector2, Ref<SceneObject>> dic_terrain;
    OrderedMap<Vector2, TerrainNews*> dic_terrainNews;
    Ref<SceneObject> m_tempTerrain;
    Ref<CurrentDownMono> m_currentTip; // null until its template is loaded

private:
    Routine AddDirector();

    Ref<TerrainNews> cells_[Columns][Rows]; // an array, as the rules look cells up all the time
};
