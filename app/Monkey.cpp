#include "app/Monkey.h"

#include "engine/base/Strings.h"
#include "engine/input/Input.h"
#include "engine/object/SceneBook.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Display.h"
#include "game/battle/director/BattleCache.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/BattleCenter.h"
#include "game/config/TextList.h"
#include "game/config/rows/StoryRows.h"
#include "game/data/DataCache.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/story/guide/GuideCheck.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "server/SeasonedPlayer.h"

using engine::Input;
using Tolvan::W5::Common::OperationCode;

namespace {

constexpr float FrameTime = 1 / 60.0f;
constexpr int Columns = 8, Rows = 4;
constexpr double BetweenMishaps = 30; // seconds, at least

constexpr const char* Token = "monkey";
constexpr const char* Typings[] = {"Robin",       "",       "7",      "-1",
                                   "99999999999", "ひかり", "<b>{0}", "a name that is far too long"};
constexpr std::pair<const char*, const char*> FormEntries[] = {{"inp_account", "robin"},
                                                               {"inp_password", "seven lamps"},
                                                               {"inp_recovery", "harbour stair"},
                                                               {"inp_realname", "Robin Holm"},
                                                               {"inp_age", "30"},
                                                               {"inp_uid", "robin"},
                                                               {"inp_pwd", "seven lamps"}};
constexpr const char* Languages[] = {"en", "jp", "kr", "cn", "en"};
constexpr const char* OtherEditions[] = {"Korea",          "TapTap",     "Steam", "Appstore", "English",
                                         "China_QUICKSDK", "GooglePlay", "Korea", "TapTap"};

void Must(const std::string& fault) {
    if (!fault.empty()) throw std::runtime_error(fault);
}

Options OptionsOf(Options options, int seed) {
    options.language = Languages[size_t(seed) % std::size(Languages)];
    if (seed % 3 == 0) options.edition = OtherEditions[size_t(seed / 3 - 1) % std::size(OtherEditions)];
    return options;
}

// Returns a time two minutes before a full hour, so that some monkeys play through midnight.
engine::DateTime StartOf(int seed) {
    constexpr double hour = 60 * 60;
    return engine::DateTime::Of(2025, 1, 1).AddSeconds(engine::Random(uint64_t(seed)).Int(0, 365 * 8) * 3 * hour - 120);
}

int Refuse(server::GameServer&, server::Player&, const server::OpInfo&, server::OpInfo&) {
    return server::ErrorCode::ServerError;
}

} // namespace

Monkey::Monkey(Options options, int seed, Report report)
    : lockstep_(StartOf(seed)), client_(OptionsOf(std::move(options), seed)), seed_(seed), random_(uint64_t(seed)),
      report_(std::move(report)) {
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
    const bool seasoned = IsSeasoned();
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
    if (seasoned && !client_.GoHome(Token)) report_("finding", "the player doesn't reach the home screen");
}

void Monkey::Frame() {
    ++frames_;
    if (mishap_ == Mishap::Restart) serverGoneAt_ = Seconds();
    if (mishap_ == Mishap::AnswersLate)
        client_.Leap(FrameTime);
    else
        client_.Step(FrameTime);
}

void Monkey::Does(const std::string& what) { report_("does", Format("{0:0.0} s: {1}", Seconds(), what)); }

// ---- looking

std::vector<std::string> Monkey::OpenScreens() {
    std::vector<std::string> names;
    if (GUIScreenManager::hasInstance())
        for (auto& screen : GUIScreenManager::Instance()->m_screenStack)
            if (screen && screen->IsOpen()) names.push_back(engine::Replace(screen->Name(), "(Clone)", ""));
    return names;
}

std::vector<SceneObject*> Monkey::Listeners() {
    std::vector<SceneObject*> listeners;
    for (engine::Scene* scene : {&engine::SceneBook::Inst().scene, &engine::SceneBook::Inst().kept})
        for (SceneObject* root : scene->Roots())
            for (SceneObject* object : root->Tree(false))
                if (Input::Listener(object) == object) listeners.push_back(object);
    return listeners;
}

std::string Monkey::PathOf(SceneObject& object) {
    const std::string name = engine::Replace(object.Name(), "(Clone)", "");
    return object.Parent() && !object.Get<GUIScreen>() ? PathOf(*object.Parent()) + "/" + name : name;
}

// ---- deeds

void Monkey::Act() {
    if (restarts && engine::Game::QuitAsked()) {
        Does("starts the game again");
        if (mishap_ == Mishap::Restart) EndMishap(); // the new program also starts its server again
        client_.CloseGame();
        OpenGame();
        client_.Boot();
    }
    if (mishap_ != Mishap::None && Seconds() >= mishapEnds_) {
        Does("ends the mishap");
        EndMishap();
    }
    if (Seconds() > mishapEnds_ + BetweenMishaps && Chance(1)) BeginMishap();

    if (hand_.Visible("ServiceSheet/btn_no")) sheetSeenAt_ = Seconds();
    // A seasoned player came in past the form, so the account that the gate remembers has no password.
    if (Client::IsOpen("LoginPanel") || (IsSeasoned() && Client::IsOpen("LoginGatePanel"))) loginSeenAt_ = Seconds();
    if (!FightOn() && !FillInForm()) DoAnything();
    hand_.Wait(Chance(15) ? 0 : random_.Float(0.1f, 0.9f)); // some presses come before the last has had its effect

    for (auto& screen : OpenScreens())
        if (reached_.insert(screen).second) report_("reached", screen);
    CheckProgress();
    CheckGoods();
}

void Monkey::DoAnything() {
    if (Chance(4)) {
        Does("goes back");
        sheetSeenAt_ = Seconds(); // a sheet that is just opening closes unseen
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
}

// Random presses nearly always give a battle up, so the monkey fights every other one to the end. Returns false in the
// others, and if something else needs a press.
bool Monkey::FightOn() {
    const Tol& tol = Tol::inst();
    const bool inBattle = tol.isInBattle() && tol.battleManager;
    if (std::exchange(inBattle_, inBattle) != inBattle) fightsItOut_ = inBattle && Chance(50);
    if (!fightsItOut_ || tol.dataCache->m_guideNoviceData || !hand_.Reachable("battlePanel/btn_speed")) return false;

    if (Chance(20) && UseBoard()) return true;
    const bool byHand = !tol.isAIEnable(RoleNews::PlayerSide);
    const std::string button = Chance(30) ? "battlePanel/btn_auto" : "battlePanel/btn_action";
    if (byHand && hand_.Reachable(button)) {
        Does("taps " + button);
        hand_.Tap(button);
    } else {
        Does("watches the battle");
        hand_.Wait(1);
    }
    return true;
}

// Random typing never makes an account, so now and then a page's form or the login is filled in properly.
bool Monkey::FillInForm() {
    if (!Client::IsOpen("LoginGatePanel") || !Chance(25)) return false;
    const bool page = hand_.Reachable("ServiceForm/btn_send");
    if (!page && !hand_.Reachable("LoginPanel/inp_pwd")) return false;
    Does("fills in the form");
    for (auto [field, text] : FormEntries)
        if (hand_.Reachable(field)) hand_.Type(field, text);
    hand_.Tap(page ? "ServiceForm/btn_send" : "LoginPanel/btn_middle");
    return true;
}

Vector2 Monkey::AnyPoint() {
    const Vector2 size = engine::Display::Size();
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
        if (const auto cells = engine::Split(step->clickName, "|"); cells.size() > 1 && Chance(70)) {
            from = Lenient::Point(cells[0]).XY();
            to = Lenient::Point(cells[1]).XY();
        }

    const auto onScreen = [&](Vector2 cell) {
        const Vector3 place = first->GetTransform().Position() + Vector3(cell * Tol::Dir);
        return tol.battleCenter->mainCamera->WorldToScreen(place).XY();
    };
    Does(Format("moves from cell {0}, {1} to {2}, {3}", from.x, from.y, to.x, to.y));
    if (from == to)
        hand_.TapAt(onScreen(from));
    else
        hand_.DragAlong({onScreen(from), onScreen(to)});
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
    case Mishap::Cut:
        Does("cuts the connection");
        engine::UdpSocket::Lose(true, true);
        break;
    case Mishap::AnswersLost:
        Does("loses the answers");
        engine::UdpSocket::Lose(false, true);
        break;
    case Mishap::AnswersLate: Does("holds the answers back"); break;
    case Mishap::Restart:
        Does("stops the server");
        client_.CloseServer();
        break;
    case Mishap::Refusals:
        Does("lets the server refuse");
        for (int number = 0; number <= std::numeric_limits<int16_t>::max(); ++number)
            if (const auto code = OperationCode(number); const auto operation = server::FindOperation(code)) {
                refused_[code] = operation;
                server::AddOperation(code, Refuse);
            }
        break;
    case Mishap::None: break;
    }
}

void Monkey::EndMishap() {
    engine::UdpSocket::Lose(false, false);
    for (auto [code, operation] : std::exchange(refused_, {})) server::AddOperation(code, operation);
    if (std::exchange(mishap_, Mishap::None) == Mishap::Restart) Must(client_.OpenServer());
}
