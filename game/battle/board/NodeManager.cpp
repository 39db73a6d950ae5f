#include "game/battle/board/NodeManager.h"

#include "engine/base/Random.h"
#include "engine/input/BoxCollider2D.h"
#include "engine/picture/Sprite.h"
#include "game/assets/loading/AssetHolder.h"
#include "game/assets/loading/ResManager.h"
#include "game/battle/board/TerrainNews.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/CurrentDownMono.h"
#include "game/battle/view/TerrainEvent.h"
#include "game/battle/view/TerrainMono.h"
#include "game/framework/base/TolvanExtensions.h"

CLASS(NodeManager, Base<BaseMono>,
      KEEPS(NodeManager, m_offsetPos, m_terrain, m_terrainEvent, list_netCode, dic_netInfo, dic_terrain,
            dic_terrainNews, m_tempTerrain, m_currentTip),
      Call<&NodeManager::GetTerrainNews>, Call<&NodeManager::DestroyTemp>);

namespace {
constexpr float DirectorDelay = 0.5f; // seconds
constexpr float LiftedY = 10;         // the board's height between two waves

NodeManager::Piece LoadedSprite(const char* name) {
    auto resources = Tol::inst().resManager;
    const auto holder = resources ? resources->GetLoadedAssetHolder(name) : nullptr;
    return NodeManager::Piece(holder ? dynamic_cast<engine::Sprite*>(holder->asset.get()) : nullptr);
}

// The piece of the outline for a set of sides or corners, and by how many degrees it is turned anticlockwise.
struct Outline {
    int marks;
    NodeManager::Piece (*piece)();
    float angle;
};
using N = NodeManager;
enum { Left = 1, Right = 2, Up = 4, Down = 8 };
const Outline edges[] = {
    {0, N::movej0, 0},
    {Left | Right | Up | Down, N::moveb4, 0},
    {Left | Right | Up, N::moveb3, 0},
    {Left | Right | Down, N::moveb3, 180},
    {Right | Up | Down, N::moveb3, 270},
    {Left | Up | Down, N::moveb3, 90},
    {Left | Right, N::moveb2_1, 0},
    {Up | Down, N::moveb2_1, 90},
    {Right | Up, N::moveb2, 270},
    {Left | Up, N::moveb2, 0},
    {Right | Down, N::moveb2, 180},
    {Left | Down, N::moveb2, 90},
    {Up, N::moveb1, 270},
    {Down, N::moveb1, 90},
    {Right, N::moveb1, 180},
    {Left, N::moveb1, 0},
};
enum { UpLeft = 1, DownLeft = 2, UpRight = 4, DownRight = 8 };
const Outline corners[] = {
    {UpLeft | DownLeft | UpRight | DownRight, N::movej4, 0},
    {UpLeft | DownLeft | UpRight, N::movej3, 180},
    {UpLeft | DownLeft | DownRight, N::movej3, 270},
    {UpLeft | UpRight | DownRight, N::movej3, 90},
    {DownLeft | UpRight | DownRight, N::movej3, 0},
    {UpLeft | DownLeft, N::movej2, 90},
    {UpRight | DownRight, N::movej2, 270},
    {UpLeft | UpRight, N::movej2, 0},
    {DownLeft | DownRight, N::movej2, 180},
    {UpLeft | DownRight, N::movej2_1, 90},
    {DownLeft | UpRight, N::movej2_1, 0},
    {UpLeft, N::movej1, 90},
    {DownLeft, N::movej1, 180},
    {UpRight, N::movej1, 0},
    {DownRight, N::movej1, 270},
};
} // namespace

void NodeManager::OnCreate() {
    HOOK(this);
    Tol::inst().nodeManager = this;
}

void NodeManager::Start() {
    HOOK(this);
    Init();
}

void NodeManager::OnDestroyAfter() {
    HOOK(this);
    if (Tol::inst().nodeManager == this) Tol::inst().nodeManager = nullptr;
}

void NodeManager::Init() {
    HOOK(this);
    m_terrain = &SceneObject::Make("Terrain");
    m_terrain->GetTransform().SetPosition(m_offsetPos);
    auto& area = m_terrain->GetOrAdd<engine::BoxCollider2D>();
    area.size = {9.6f, 4.8f};
    area.offset = {4.2f, 1.8f};
    m_terrainEvent = &m_terrain->GetOrAdd<TerrainEvent>();

    for (int x = 0; x < Columns; ++x)
        for (int y = 0; y < Rows; ++y) {
            NetInfo info{.Type = NetInfo::Cell, .X = float(x), .Y = float(y)};
            info.NetCode = GetNewNetCode(info);
            SceneObject& object = SceneObject::Make("", m_terrain.get());
            object.Add<engine::BoxCollider2D>().size = {Tol::Dir, Tol::Dir};
            auto& cell = object.Add<TerrainNews>();
            cell.Setm_info(info);
            object.Add<TerrainMono>();
            dic_terrain[cell.m_place()] = &object;
            dic_terrainNews[cell.m_place()] = &cell;
            cells_[x][y] = &cell;
        }
    AddChild("currentDownTip", m_terrain.get(), {this, [this](Ref<SceneObject> marker, const Value::List&) {
                                                     if (marker) m_currentTip = &marker->GetOrAdd<CurrentDownMono>();
                                                 }});
    StartRoutine(AddDirector());
}

Routine NodeManager::AddDirector() {
    co_await Seconds(DirectorDelay);
    Tol::inst().TolvanKing->Add<BattleManager>();
}

// ---- cells

SceneObject* NodeManager::GetTerrain(float x, float y) const {
    HOOK_RETURN(this, x, y);
    const TerrainNews* cell = GetTerrainNews(x, y);
    return cell ? &cell->Owner() : nullptr;
}

TerrainNews* NodeManager::GetTerrainNews(float x, float y) const {
    HOOK_RETURN(this, x, y);
    if (!TolvanExtensions::IsValidPlace({x, y})) return nullptr;
    const int column = int(x), row = int(y);
    return float(column) == x && float(row) == y ? cells_[column][row].get() : nullptr;
}

Ref<TerrainMono> NodeManager::GetTerrainMono(float x, float y) const {
    HOOK_RETURN(this, x, y);
    const TerrainNews* cell = GetTerrainNews(x, y);
    return cell ? cell->m_terrainMono() : nullptr;
}

bool NodeManager::GetRandomPropPlace(Vector2& _place) const {
    HOOK_RETURN(this, engine::hook::Out(_place));
    std::vector<Vector2> free;
    for (auto& [place, cell] : dic_terrainNews)
        if (cell->IsCanRefreshProp()) free.push_back(place);
    _place = free.empty() ? Vector2(-1, -1) : free[size_t(engine::ruleRandom.Int(0, int(free.size())))];
    return !free.empty();
}

// ---- names

std::string NodeManager::GetNewNetCode(const NetInfo& _info) {
    HOOK_RETURN(this, _info);
    std::string code;
    switch (_info.Type) {
    case NetInfo::Role: code = Format("role_{0}", _info.Id); break;
    case NetInfo::Prop: code = Format("prop_{0}_{1}{2}", _info.Id, int(_info.X), int(_info.Y)); break;
    case NetInfo::Cell: code = Format("terrain_{0}{1}", int(_info.X), int(_info.Y)); break;
    default: engine::LogError("NetInfo no type"); return code;
    }
    if (std::ranges::count(list_netCode, code)) code += Format("_{0}", list_netCode.size());
    return list_netCode.emplace_back(code);
}

void NodeManager::RegisterNetKey(const std::string& _netCode, Ref<SceneObject> _obj) {
    HOOK(this, _netCode, _obj);
    dic_netInfo[_netCode] = _obj;
}

// ---- between two waves

void NodeManager::SaveTempItem() {
    HOOK(this);
    m_tempTerrain = &SceneObject::Make("TempTerrain");
    m_tempTerrain->GetTransform().SetPosition(m_offsetPos);
    for (auto& [place, cell] : dic_terrainNews) cell->m_terrainMono()->TempManage(m_tempTerrain.get());
    Tol::inst().battleManager->TempBattleItem(*m_tempTerrain);
    m_terrain->GetTransform().SetPosition({m_offsetPos.x, LiftedY, 0});
}

void NodeManager::DestroyTemp() {
    HOOK(this);
    if (m_tempTerrain) Destroy(std::exchange(m_tempTerrain, nullptr).get());
    if (m_terrain) m_terrain->GetTransform().SetPosition(m_offsetPos);
}

// ---- the outline of a unit's moves

void NodeManager::ShowMoveRange(RoleNews* _role) {
    HOOK(this, _role);
    for (auto& [place, cell] : dic_terrainNews) CheckPlace(_role, place.x, place.y);
}

void NodeManager::CheckPlace(RoleNews* _role, float x, float y) {
    HOOK(this, _role, x, y);
    auto view = GetTerrainMono(x, y);
    auto open = [&](float dx, float dy) { return _role->IsCanMoveTo({x + dx, y + dy}); };
    if (!open(0, 0)) {
        view->SetMoveTip(false, {}, 0, 1);
        return view->SetMoveJTip(false, {}, 0, 1);
    }
    const float alpha = _role->group() == RoleNews::PlayerSide ? 1 : 0.5f;
    const int closed = Left * !open(-1, 0) | Right * !open(1, 0) | Up * !open(0, 1) | Down * !open(0, -1);
    const Outline& edge = *std::ranges::find(edges, closed, &Outline::marks);
    view->SetMoveTip(true, edge.piece(), edge.angle, alpha);

    auto inner = [&](float dx, float dy) { return open(dx, 0) && open(0, dy) && !open(dx, dy); };
    const int marked =
        UpLeft * inner(-1, 1) | DownLeft * inner(-1, -1) | UpRight * inner(1, 1) | DownRight * inner(1, -1);
    if (marked == 0) return view->SetMoveJTip(false, {}, 0, alpha);
    const Outline& corner = *std::ranges::find(corners, marked, &Outline::marks);
    view->SetMoveJTip(true, corner.piece(), corner.angle, alpha);
}

NodeManager::Piece NodeManager::moveb1() {
    HOOK_RETURN();
    return LoadedSprite("moveb1");
}

NodeManager::Piece NodeManager::moveb2() {
    HOOK_RETURN();
    return LoadedSprite("moveb2");
}

NodeManager::Piece NodeManager::moveb2_1() {
    HOOK_RETURN();
    return LoadedSprite("moveb2_1");
}

NodeManager::Piece NodeManager::moveb3() {
    HOOK_RETURN();
    return LoadedSprite("moveb3");
}

NodeManager::Piece NodeManager::moveb4() {
    HOOK_RETURN();
    return LoadedSprite("moveb4");
}

NodeManager::Piece NodeManager::movej0() {
    HOOK_RETURN();
    return LoadedSprite("movej0");
}

NodeManager::Piece NodeManager::movej1() {
    HOOK_RETURN();
    return LoadedSprite("movej1");
}

NodeManager::Piece NodeManager::movej2() {
    HOOK_RETURN();
    return LoadedSprite("movej2");
}

NodeManager::Piece NodeManager::movej2_1() {
    HOOK_RETURN();
    return LoadedSprite("movej2_1");
}

NodeManager::Piece NodeManager::movej3() {
    HOOK_RETURN();
    return LoadedSprite("movej3");
}

NodeManager::Piece NodeManager::movej4() {
    HOOK_RETURN();
    return LoadedSprite("movej4");
}
