#include "game/devtools/editor/BattleEditorStartMono.h"

#include "engine/base/Strings.h"
#include "engine/input/BoxCollider2D.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"
#include "engine/skeleton/FigureRenderer.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/WaveLayout.h"
#include "game/battle/view/PropPlayMono.h"
#include "game/battle/view/RoleMono.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCache.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"

using enum ELEMENTTYPE;
using engine::Split, engine::ToFloat, engine::ToInt;

CLASS(BattleEditorStartMono, Base<BaseMono>,
      KEEPS(BattleEditorStartMono, OnClickPos, isCanClick, mission, tollgateIDs, tollgate, m_terrainDic, m_roleList,
            m_propList, m_terrain, inited, m_SelectedTE),
      Member<&BattleEditorStartMono::breakImg>);

static constexpr int Columns = 8, Rows = 4, Cells = Columns * Rows + 1, PropOrder = 20;
static constexpr Vector3 BoardCorner{-4.2f, -2.2f, 0};

static float& Wave() { return Tol::inst().dataCache->m_wave; }

// Finds the view of this very element, or else of one that equals it.
template <class T> static auto FindView(std::vector<Ref<T>>& views, const Ptr<BattleElement>& element) {
    const auto own = std::ranges::find_if(views, [&](auto& view) { return view->m_bElement == element; });
    return own != views.end() ? own
                              : std::ranges::find_if(views, [&](auto& view) { return *view->m_bElement == *element; });
}
template <class T> static void RemoveView(std::vector<Ref<T>>& views, const Ptr<BattleElement>& element) {
    const auto found = FindView(views, element);
    if (found == views.end()) return;
    Destroy(&(*found)->Owner());
    views.erase(found);
}

Ref<BattleEditorStartMono>& BattleEditorStartMono::Instance() {
    static PerGame<Ref<BattleEditorStartMono>> instance;
    return *instance;
}

void BattleEditorStartMono::OnCreate() { Instance() = this; }
void BattleEditorStartMono::Start() { Tol::inst().Init(Action<>::Of<&BattleEditorStartMono::Init>(this)); }

void BattleEditorStartMono::Init() {
    mission = Tol::inst().GetExcelData<MissionData>(Tol::inst().dataCache->missionID);
    engine::LogInfo("{0}---{1}", mission->id, mission->tollgateId);
    tollgateIDs = Split(mission->tollgateId, "|");
    AddChild(mission->backGround, nullptr, [](Ref<SceneObject> map, const Value::List&) {
        auto& camera = *engine::Checked(map->GetInChildren<engine::Camera>());
        camera.Owner().GetOrAdd<engine::ColliderTester>();
        // Farther back than in a battle, and to the side: the random cell is seen too, and the lists cover no cell.
        const Vector2 screen = engine::Display::Size();
        camera.size = std::max(4.5f, 8 * screen.y / screen.x); // a narrow window shows as much to the sides
        camera.GetTransform().SetLocalPosition(camera.GetTransform().LocalPosition() + Vector3(1.65f, 0, 0));
    });
    Wave() = 1;
    ChooseTollgate();
    isCanClick = true;
    InitCallback(*this);
}

// ---- waves

int BattleEditorStartMono::CurrentWave() const { return int(std::ceil(Wave())); }

void BattleEditorStartMono::NextWave() {
    const float last = float(BattleCache::Inst().GetBattleWave(*mission)), next = Wave() + 1;
    Wave() = std::min(next, last);
    if (next <= last) ChooseTollgate();
}

void BattleEditorStartMono::LastWave() {
    const float previous = Wave() - 1;
    Wave() = std::max(previous, 1.0f);
    if (previous >= 1) ChooseTollgate();
}

void BattleEditorStartMono::ChooseTollgate() {
    m_roleList.clear();
    m_propList.clear();
    const int id = ToInt(tollgateIDs.at(size_t(CurrentWave() - 1)));
    engine::LogInfo("TollgateData id : #######{0}  ===wave : {1}  ==missionID:{2}", id, Wave(), mission->id);
    tollgate = Tol::inst().GetExcelData<TollgateData>(id);
    CreateTerrain();
}

// ---- the board

void BattleEditorStartMono::Load(const std::string& asset, SceneObject& parent, Action<SceneObject&> arrived) {
    ++missing_;
    AddChild(asset, &parent, {this, [this, arrived, board = board_](Ref<SceneObject> copy, const Value::List&) {
                                  if (board != board_) return Destroy(copy.get());
                                  --missing_;
                                  arrived(*copy);
                              }});
}

void BattleEditorStartMono::CreateTerrain() {
    m_terrainDic.clear();
    Destroy(m_terrain.get());
    ++board_;
    inited = missing_ = 0;
    m_terrain = &SceneObject::Make("Terrain");
    m_terrain->GetTransform().SetPosition(BoardCorner);

    const auto terrains = WaveLayout(*tollgate).terrains;
    for (int y = 0; y < Rows; ++y)
        for (int x = 0; x < Columns; ++x)
            CreateCell(Format("{0}{1}", x, y), {float(x), float(y)}, terrains[size_t(y * Columns + x)], 1.1f);
    RandomPropTerrain();
}

void BattleEditorStartMono::RandomPropTerrain() { CreateCell("-1-1", BattleElement::RandomCell, 0, 1); }

void BattleEditorStartMono::ChangeTerrain(int _id, Vector2 _place) {
    m_terrainDic.at(_place)->Init(std::make_shared<BattleElement>(TERRAIN, _id, _place, 0));
}

void BattleEditorStartMono::CreateCell(const std::string& name, Vector2 place, int terrain, float side) {
    SceneObject& object = SceneObject::Make(name, m_terrain.get());
    object.GetTransform().SetLocalPosition({place.x * Tol::Dir, place.y * Tol::Dir, 0});
    object.Add<engine::BoxCollider2D>().size = {side, side};
    auto& cell = object.Add<TerrainEditorMono>();
    cell.OnClick = Action<TerrainEditorMono&>::Of<&BattleEditorStartMono::OnClickTerrain>(this);
    cell.OnDrag = {
        this, [this](TerrainEditorMono& from, TerrainEditorMono& to, bool copy) { OnTerrainDrag(from, to, copy); }};
    m_terrainDic[place] = &cell;
    ChangeTerrain(terrain, place);
    Load("TerrainItem", object,
         [this, &cell](SceneObject&) { cell.Init(Action<>::Of<&BattleEditorStartMono::WaitInit>(this)); });
}

void BattleEditorStartMono::WaitInit() {
    if (++inited < Cells) return;
    TolvanExtensions::SetChildLayer(*m_terrain, LayerConst::Terrain);
    CerateEnemy();
    CreateProp();
}

void BattleEditorStartMono::CerateEnemy() {
    for (const std::string& entry : Split(tollgate->monsterPosition, "|", true)) {
        auto fields = Split(entry, "*");
        fields.resize(3);
        AddElement(ENEMY, ToInt(fields[0]), {ToFloat(fields[1]), ToFloat(fields[2])}, 0);
    }
}

void BattleEditorStartMono::CreateProp() {
    for (const std::string& entry : Split(tollgate->terrianProp, "|", true)) {
        auto fields = Split(entry, "*");
        fields.resize(4);
        AddElement(PROP, ToInt(fields[0]), {ToFloat(fields[2]), ToFloat(fields[3])}, ToFloat(fields[1]));
    }
}

void BattleEditorStartMono::OnClickTerrain(TerrainEditorMono& te) {
    if (m_SelectedTE) m_SelectedTE->SelectedTip->SetActive(false);
    if (isCanClick) OnClickPos(te.m_bElement->m_place);
    m_SelectedTE = &te;
    te.SelectedTip->SetActive(true);
}

// ---- elements

void BattleEditorStartMono::AddElement(ELEMENTTYPE _eType, int _id, Vector2 _place, float _triggerRound, Element _be) {
    if (_be) {
        _be->ResfreshExcelData();
    } else if (_eType == TERRAIN) {
        _be = m_terrainDic.at(_place)->m_bElement;
        _be->InitData(TERRAIN, _id, _place, _triggerRound);
    } else {
        _be = std::make_shared<BattleElement>(_eType, _id, _place, _eType == PROP ? _triggerRound : 0);
    }
    if (_be->m_eType == TERRAIN) m_terrainDic.at(_be->m_place)->TerrainShow();
    if (_be->m_eType == ENEMY) AddEnemy(_be);
    if (_be->m_eType == PROP) AddProp(_be);
}

void BattleEditorStartMono::AddEnemy(Element element) {
    if (const auto known = FindView(m_roleList, element); known != m_roleList.end()) {
        (*known)->Init(element);
        return (*known)->BodyShow();
    }
    engine::LogInfo("{0}*{1}", element->m_place.x, element->m_place.y);
    const auto cell = m_terrainDic.find(element->m_place);
    if (cell == m_terrainDic.end()) {
        ++missing_;
        return engine::LogError("The enemy {0} stands on no cell", element->m_id);
    }
    Load("AI", cell->second->Owner(), [this, element](SceneObject& unit) {
        engine::DestroyNow(unit.Get<RoleMono>()); // the view for a battle's unit, which doesn't exist here
        auto& role = unit.Add<RoleEditorMono>();
        role.Init(element);
        m_roleList.push_back(&role);
        OnElementArrived();
    });
}

void BattleEditorStartMono::AddProp(Element element) {
    const auto effect = element->m_prop ? Tol::inst().GetExcelData<EffData>(element->m_prop->effId) : nullptr;
    RemoveView(m_propList, element);
    const auto cell = m_terrainDic.find(element->m_place);
    const bool placed = cell != m_terrainDic.end();
    if (!placed) engine::LogError("The prop {0} lies on no cell", element->m_id);
    auto arrived = [=, this](SceneObject& prop) {
        auto& view = prop.Add<PropEditorMono>();
        view.Init(element);
        m_propList.push_back(&view);
        if (auto* figure = prop.Get<engine::FigureRenderer>(); figure && placed && effect) {
            figure->order = PropOrder;
            prop.Add<PropPlayMono>();
            PlaySkeletonAni(&prop, 0, effect->effAni, true);
        }
        OnElementArrived();
    };
    Load(!placed  ? "eff_dxError"
         : effect ? effect->effModel
                  : "eff_djError",
         placed ? cell->second->Owner() : *m_terrain, arrived);
}

void BattleEditorStartMono::DelElement(const Element& _be) {
    if (_be->m_eType == TERRAIN) AddElement(TERRAIN, 0, _be->m_place, 0);
    if (_be->m_eType == ENEMY) RemoveView(m_roleList, _be);
    if (_be->m_eType == PROP) RemoveView(m_propList, _be);
}

std::vector<Ptr<BattleElement>> BattleEditorStartMono::GetPlaceAllInfo(Vector2 _place) const {
    std::vector<Element> all;
    if (const auto cell = m_terrainDic.find(_place); cell != m_terrainDic.end() && cell->second->m_bElement->m_id > 0)
        all.push_back(cell->second->m_bElement);
    for (auto& role : m_roleList) all.push_back(role->m_bElement);
    for (auto& prop : m_propList) all.push_back(prop->m_bElement);
    std::erase_if(all, [&](auto& element) { return element->m_place != _place; });
    return all;
}

void BattleEditorStartMono::ShowOrHide(ELEMENTTYPE _eType, bool _isShow) {
    if (_eType == TERRAIN)
        for (auto& [place, cell] : m_terrainDic) TolvanExtensions::SetActiveCheck(cell->m_terrainShow, _isShow);
    if (_eType == ENEMY)
        for (auto& role : m_roleList) role->Owner().SetActive(_isShow);
    if (_eType == PROP)
        for (auto& prop : m_propList) prop->Owner().SetActive(_isShow);
}

// ---- the texts

bool BattleEditorStartMono::SortPlace(const Element& a, const Element& b) {
    const auto key = [](const Element& one) { return std::tuple(one->m_place.y, one->m_place.x, one->m_triggerRound); };
    return key(a) < key(b);
}

std::vector<Ptr<BattleElement>> BattleEditorStartMono::Sorted(ELEMENTTYPE kind) const {
    std::vector<Element> all;
    for (auto& [place, cell] : m_terrainDic) all.push_back(cell->m_bElement);
    for (auto& role : m_roleList) all.push_back(role->m_bElement);
    for (auto& prop : m_propList) all.push_back(prop->m_bElement);
    std::erase_if(all, [kind](auto& element) { return element->m_eType != kind; });
    std::ranges::stable_sort(all, SortPlace);
    return all;
}

bool BattleEditorStartMono::isOK() const {
    for (const ELEMENTTYPE kind : {TERRAIN, ENEMY, PROP})
        if (std::ranges::any_of(Sorted(kind), [](auto& one) { return one->m_id > 0 && !one->HasRow(); })) return false;
    return true;
}

bool BattleEditorStartMono::IsWhole() const { return inited == Cells && missing_ == 0; }

std::string BattleEditorStartMono::TerrainToString() const {
    std::vector<std::string> entries;
    for (auto& one : Sorted(TERRAIN))
        if (one->m_place != BattleElement::RandomCell) entries.push_back(std::to_string(one->HasRow() ? one->m_id : 0));
    return engine::Join(entries, "|");
}

std::string BattleEditorStartMono::EnemyToString() const {
    std::vector<std::string> entries;
    for (auto& one : Sorted(ENEMY))
        // An enemy with the id 0 marks the place of a rival in an exam or a duel.
        if (one->m_place != BattleElement::RandomCell && (one->HasRow() || one->m_id == 0))
            entries.push_back(Format("{0}*{1}*{2}", one->m_id, one->m_place.x, one->m_place.y));
    return engine::Join(entries, "|");
}

std::string BattleEditorStartMono::PropToString() const {
    std::vector<std::string> entries;
    for (auto& one : Sorted(PROP))
        if (one->HasRow())
            entries.push_back(
                Format("{0}*{1}*{2}*{3}", one->m_id, one->m_triggerRound, one->m_place.x, one->m_place.y));
    return engine::Join(entries, "|");
}

void BattleEditorStartMono::TestToStrShow() const {
    engine::LogError("{0}", tollgate->terrianIDs == TerrainToString());
    engine::LogError("{0}", tollgate->monsterPosition == EnemyToString());
    engine::LogError("{0}", tollgate->terrianProp == PropToString());
}
