#include "app/Monkey.h"

#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/object/World.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Screen.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/BattleCenter.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/DataCache.h"
#include "game/data/DataCenter.h"
#include "game/data/UserInfo.h"
#include "game/net/CSBehaviour.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/story/Points.h"
#include "game/story/guide/GuideCheck.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "server/Goods.h"
#include "server/SeasonedPlayer.h"

using engine::Input;
using Tolvan::W5::Common::OperationCode;

namespace {

constexpr float FrameTime = 1 / 60.0f;
constexpr int Columns = 8, Rows = 4;
// Seconds of game time.
constexpr double StuckAfter = 60, Aftermath = 30, GoodsSettleIn = 3;

constexpr const char* Token = "monkey";
constexpr const char* Typings[] = {"Robin",       "",       "7",      "-1",
                                   "99999999999", "ひかり", "<b>{0}", "a name that is far too long"};
// What the client rightly logs when it can't reach its servers.
constexpr const char* ErrorsOfMishaps[] = {"NET ERROR", "HTTP request timeout", "ECONNREFUSED", "Failed to connect",
                                           "Status : "};
constexpr const char* ErrorOfDeclining = "OnPurchaseProductFailed Code: -99"; // a purchase, on the store's sheet

void Must(const std::string& fault) {
    if (!fault.empty()) throw std::runtime_error(fault);
}

std::vector<std::string> OpenScreens() {
    std::vector<std::string> names;
    if (GUIScreenManager::hasInstance())
        for (auto& screen : GUIScreenManager::Instance()->m_screenStack)
            if (screen && screen->IsOpen()) names.push_back(engine::Replace(screen->Name(), "(Clone)", ""));
    return names;
}

// All that is shown and listens to presses, covered or not.
std::vector<SceneObject*> Listeners() {
    std::vector<SceneObject*> listeners;
    for (engine::Scene* scene : {&engine::World::Inst().scene, &engine::World::Inst().kept})
        for (SceneObject* root : scene->Roots())
            for (SceneObject* object : root->Tree(false))
                if (Input::Listener(object) == object) listeners.push_back(object);
    return listeners;
}

// From its screen on, without the canvases above that.
std::string PathOf(SceneObject& object) {
    const std::string name = engine::Replace(object.Name(), "(Clone)", "");
    return object.Parent() && !object.Get<GUIScreen>() ? PathOf(*object.Parent()) + "/" + name : name;
}

int Refuse(server::GameServer&, server::Player&, const server::OpInfo&, server::OpInfo&) {
    return server::ErrorCode::ServerError;
}

} // namespace

Monkey::Monkey(Options options, int seed, Report report)
    : client_(std::move(options)), seed_(seed), random_(uint64_t(seed)), report_(std::move(report)) {
    hand_.frame = [this] { Frame(); };
}

Monkey::~Monkey() {
    if (mishap_ != Mishap::Restart) EndMishap();
    client_.CloseGame();
}

void Monkey::OpenGame() {
    Must(client_.OpenGame());
    engine::ruleRandom.Seed(uint64_t(seed_));
    engine::effectRandom.Seed(uint64_t(seed_));
    engine::Game::LogWritten().Add([this](std::string text, std::string, int kind) {
        if (kind != int(engine::LogLevel::Information) && kind != int(engine::LogLevel::Warning)) Heard(text);
    });
}

// Every other new player has the opening behind them, or few would ever see the town.
void Monkey::Start() {
    const bool seasoned = seed_ % 2 == 1;
    client_.pastOpening = seed_ % 4 != 0;
    OpenGame();
    Must(client_.OpenServer());
    client_.server.With([&](server::GameServer& game) {
        game.world.random.Seed(uint64_t(seed_));
        if (!seasoned) return;
        server::Player& player = game.world.PlayerOf(Token);
        player.state.User->Name = "Robin";
        server::Season(game, player);
    });
    client_.Boot();
    if (seasoned && !client_.GoHome(Token)) report_("finding", "the player doesn't get home");
}

void Monkey::Frame() {
    ++frames_;
    mishap_ == Mishap::AnswersLate ? client_.Leap(FrameTime) : client_.Step(FrameTime);
}

void Monkey::Does(const std::string& what) { report_("does", Format("{0:0.0} s: {1}", Seconds(), what)); }

// ---- deeds

void Monkey::Act() {
    if (engine::Game::QuitAsked()) {
        Does("starts the game again");
        client_.CloseGame();
        OpenGame();
        client_.Boot();
    }
    if (mishap_ != Mishap::None && Seconds() >= mishapEnds_) Does("ends the mishap"), EndMishap();
    if (Seconds() > mishapEnds_ + Aftermath && Chance(1)) BeginMishap();

    if (Chance(4)) {
        Does("goes back");
        hand_.Back();
    } else if (Chance(8)) {
        const Vector2 from = AnyPoint(), to = AnyPoint();
        Does(Format("drags from {0:0}, {1:0} to {2:0}, {3:0}", from.x, from.y, to.x, to.y));
        hand_.DragAlong({from, to});
    } else if (!(Chance(25) && UseBoard()) && (Chance(5) || !UseWidget())) {
        const Vector2 point = AnyPoint();
        Does(Format("taps at {0:0}, {1:0}", point.x, point.y));
        hand_.TapAt(point);
    }
    hand_.Wait(Chance(15) ? 0 : random_.Float(0.1f, 0.9f)); // some presses come before the last has had its effect

    for (auto& screen : OpenScreens())
        if (reached_.insert(screen).second) report_("reached", screen);
    CheckProgress();
    CheckGoods();
}

Vector2 Monkey::AnyPoint() {
    const Vector2 size = engine::Screen::Size();
    return {random_.Float(0, size.x - 1), random_.Float(0, size.y - 1)};
}

// Moves a hero to any cell. Where the guide shows a move, it makes that one: by chance it would take hours.
// False without a board.
bool Monkey::UseBoard() {
    Tol& tol = Tol::inst();
    if (!tol.isInBattle() || !tol.battleCenter || !tol.battleCenter->mainCamera) return false;
    SceneObject* first = BattleCache::Inst().GetTerrain({0, 0});
    const auto team = tol.battleManager->GetGroupRoleNews(RoleNews::PlayerSide);
    if (!first || team.empty()) return false;

    Vector2 from = team[size_t(random_.Int(0, int(team.size())))]->m_place;
    Vector2 to{float(random_.Int(0, Columns)), float(random_.Int(0, Rows))};
    if (const auto step = tol.dataCache->m_guideNoviceData; step && step->bootType == GuideCheck::BoardStep)
        if (const auto cells = engine::Split(step->clickName, "|"); cells.size() > 1 && Chance(70))
            from = PointOf(cells[0], "*").XY(), to = PointOf(cells[1], "*").XY();

    const auto onScreen = [&](Vector2 cell) {
        const Vector3 place = first->GetTransform().Position() + Vector3(cell * Tol::Dir);
        return tol.battleCenter->mainCamera->WorldToScreen(place).XY();
    };
    Does(Format("moves from cell {0}, {1} to {2}, {3}", from.x, from.y, to.x, to.y));
    from == to ? hand_.TapAt(onScreen(from)) : hand_.DragAlong({onScreen(from), onScreen(to)});
    return true;
}

// The less a widget has been used, the likelier it is next. False if none can be reached.
bool Monkey::UseWidget() {
    std::multimap<float, SceneObject*> byTurn;
    for (SceneObject* object : Listeners())
        byTurn.emplace(float(1 + uses_[PathOf(*object)]) * random_.Float(0.1f, 1), object);
    const auto next = std::ranges::find_if(byTurn, [&](auto& entry) { return hand_.Reachable(entry.second); });
    if (next == byTurn.end()) return false;

    const engine::Widget widget(next->second);
    const std::string path = PathOf(*next->second);
    ++uses_[path];
    if (Chance(5)) {
        Does("holds " + path);
        hand_.Hold(widget, random_.Float(0.5f, 2));
    } else if (Chance(8)) {
        const Vector2 way = (AnyPoint() - hand_.Place(widget)) * 0.5f;
        Does(Format("drags {0} by {1:0}, {2:0}", path, way.x, way.y));
        hand_.DragBy(widget, way);
    } else {
        Does("taps " + path);
        hand_.Tap(widget);
    }
    if (Input::Focus() && Chance(70)) {
        const std::string text = Typings[random_.Int(0, int(std::size(Typings)))];
        Does("types \"" + text + "\"");
        hand_.Type(Input::Focus()->Owner(), text);
    }
    return true;
}

// ---- mishaps

void Monkey::BeginMishap() {
    mishap_ = Mishap(random_.Int(int(Mishap::Cut), int(Mishap::Restart) + 1));
    mishapEnds_ = Seconds() + random_.Float(1, Chance(30) ? 40 : 6);
    switch (mishap_) {
    case Mishap::Cut: Does("cuts the connection"), engine::UdpSocket::Lose(true, true); break;
    case Mishap::AnswersLost: Does("loses the answers"), engine::UdpSocket::Lose(false, true); break;
    case Mishap::AnswersLate: Does("holds the answers back"); break;
    case Mishap::Restart: Does("stops the server"), client_.CloseServer(); break;
    case Mishap::Refusals:
        Does("lets the server refuse");
        for (int number = 0; number <= std::numeric_limits<int16_t>::max(); ++number)
            if (const auto code = OperationCode(number); const auto operation = server::FindOperation(code))
                refused_[code] = operation, server::AddOperation(code, Refuse);
        break;
    case Mishap::None: break;
    }
}

void Monkey::EndMishap() {
    engine::UdpSocket::Lose(false, false);
    for (auto [code, operation] : std::exchange(refused_, {})) server::AddOperation(code, operation);
    if (std::exchange(mishap_, Mishap::None) == Mishap::Restart) Must(client_.OpenServer());
}

// ---- findings

void Monkey::Heard(const std::string& error) {
    const auto isIn = [&](const char* part) { return error.find(part) != error.npos; };
    if (isIn(ErrorOfDeclining)) return;
    if (Seconds() < mishapEnds_ + Aftermath && std::ranges::any_of(ErrorsOfMishaps, isIn)) return;
    report_("finding", "an error in the log: " + error);
}

// Clocks tick and figures breathe on a screen that is stuck too, so only the screens and their widgets count.
void Monkey::CheckProgress() {
    const std::string screens = engine::Join(OpenScreens(), " ");
    size_t view = std::hash<std::string>()(screens);
    for (SceneObject* object : Listeners()) view = view * 31 + std::hash<std::string>()(object->Name());
    if (std::exchange(view_, view) != view || mishap_ != Mishap::None) viewSince_ = Seconds();
    if (Seconds() - viewSince_ < StuckAfter) return;
    SceneObject* middle = Input::Under(engine::Screen::Size() * 0.5f);
    report_("finding", Format("for a minute no press has changed anything; open: {0}; in the middle: {1}", screens,
                              middle ? PathOf(*middle) : "nothing"));
    viewSince_ = Seconds();
}

void Monkey::CheckGoods() {
    const bool quiet = mishap_ == Mishap::None && CSBehaviour::hasInstance() &&
                       CSBehaviour::Instance()->IsConnected() && !CSBehaviour::Instance()->isRequesting() &&
                       Client::IsOpen("HomePanel") && !Client::IsOpen("TipsTextPanel");
    const std::string difference = quiet ? GoodsThatDiffer() : "";
    if (std::exchange(difference_, difference) != difference) differenceSince_ = Seconds();
    if (!difference.empty() && Seconds() - differenceSince_ >= GoodsSettleIn)
        report_("finding", "the goods differ: " + difference);
}

// The first difference, or an empty text. Energy is left out: it comes by itself, on each side by its own clock.
std::string Monkey::GoodsThatDiffer() {
    using Goods = std::map<std::string, int>;
    if (!DataCenter::hasInstance() || !DataCenter::Instance()->User) return "";
    Goods here, there;
    const auto addItems = [](Goods& goods, auto& items) {
        for (auto& [id, item] : items)
            if (id != server::Energy) goods[Format("item {0}", id)] = item->Count;
    };
    const auto addHero = [](Goods& goods, auto& hero) {
        goods[Format("the level of hero {0}", hero.Id)] = hero.Level;
        goods[Format("the stars of hero {0}", hero.Id)] = hero.Star;
    };

    const DataCenter& data = *DataCenter::Instance();
    for (auto& [group, items] : data.ItemCache) addItems(here, items);
    for (auto& [id, piece] : data.Equips) here["the piece " + id] = 1;
    for (auto& [id, hero] : data.Heros)
        if (hero->noInit) addHero(here, *hero);
    client_.server.With([&](server::GameServer& game) {
        const server::Player* player = game.world.Find(DataCenter::UserId());
        if (!player) return;
        addItems(there, player->state.Items);
        for (auto& [id, piece] : player->state.Equiments) there["the piece " + id] = 1;
        for (auto& [id, hero] : player->state.Heros) addHero(there, *hero);
    });

    for (auto& [what, count] : there) here.try_emplace(what, 0);
    for (auto& [what, count] : here)
        if (count != there[what]) return Format("{0}: {1} in the client, {2} on the server", what, count, there[what]);
    return "";
}
