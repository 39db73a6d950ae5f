#include "engine/object/Game.h"

#include "engine/base/Lockstep.h"
#include "engine/base/Log.h"
#include "engine/io/MainQueue.h"
#include "engine/io/Preferences.h"
#include "engine/io/ThreadPool.h"
#include "engine/io/WebRequest.h"
#include "engine/object/FixedStep.h"
#include "engine/object/PerGame.h"
#include "engine/object/SceneBook.h"
#include "engine/object/Scheduler.h"
#include "engine/object/Time.h"
#include "engine/object/Timers.h"

#include <algorithm>
#include <atomic>
#include <mutex>

namespace engine {

Time::State Time::state;

void Stopwatch::Restart() { start_ = std::chrono::steady_clock::now().time_since_epoch().count(); }
double Stopwatch::Seconds() const {
    using Clock = std::chrono::steady_clock;
    return double(Clock::now().time_since_epoch().count() - start_) * Clock::period::num / Clock::period::den;
}

// ---- statics of the game
namespace {
struct Statics {
    std::vector<std::pair<void (*)(void*), void*>> forget;
};
Statics& All() {
    static Statics* all = new Statics;
    return *all;
}

struct State {
    bool running = false, quitAsked = false, quitting = false, sleepAllowed = true;
    int frameRate = -1;
};
State state;
void (*phases[size_t(Phase::Count)])() = {};
std::vector<void (*)(std::vector<std::string>&)>& Busy() {
    static auto* busy = new std::vector<void (*)(std::vector<std::string>&)>;
    return *busy;
}
std::vector<std::string> DueNow() {
    std::vector<std::string> lines;
    for (auto tell : Busy()) tell(lines);
    if (HasQueued()) lines.push_back("actions for the main thread");
    if (SceneBook::Inst().sceneWanted) lines.push_back("a change of scene");
    if (int transfers = RunningTransfers()) lines.push_back(Format("{0} web transfers", transfers));
    if (int jobs = RunningJobs()) lines.push_back(Format("{0} jobs of other threads", jobs));
    return lines;
}

struct Messages {
    Signal<std::string, std::string, int> listeners;
};
std::mutex messageLock;
std::vector<LogMessage> messages;
std::atomic<bool> messagesWaiting = false;

void KeepMessage(const LogMessage& message) {
    std::lock_guard lock(messageLock);
    if (messages.size() < 10'000) messages.push_back(message);
    messagesWaiting = true;
}
PerGame<Messages> logWritten;

void DeliverMessages() {
    std::vector<LogMessage> all;
    {
        std::lock_guard lock(messageLock);
        all.swap(messages);
        messagesWaiting = false;
    }
    for (auto& message : all)
        logWritten->listeners.Guarded("a listener of the log", message.text, message.stack, int(message.level));
}
} // namespace

void AtEndOfGame(void (*forget)(void*), void* what) { All().forget.emplace_back(forget, what); }

// ---- the game
static Game* current = nullptr;
Game& Game::Current() { return *Checked(current); }

Game::Game() {
    if (state.running) throw std::logic_error("one game at a time");
    state = {.running = true};
    current = this;
    Time::state = {};
    SceneBook::Inst();
    Timers::Inst();
    Scheduler::Inst();
}

Game::~Game() {
    state.quitting = true;
    SceneBook::Inst().Quit();
    auto& forget = All().forget;
    while (!forget.empty()) {
        auto [last, what] = forget.back();
        forget.pop_back();
        last(what);
    }
    Preferences::Save();
    SetLogListener(nullptr);
    {
        std::lock_guard lock(messageLock);
        messages.clear(); // the next game doesn't need them
    }
    current = nullptr;
    state = {};
    Time::state = {};
}

void Game::Step(float dt) {
    SceneBook& book = SceneBook::Inst();
    Scheduler& scheduler = Scheduler::Inst();
    auto& time = Time::state;
    ++time.frame;
    time.realDelta = dt;
    time.realNow += dt;
    time.delta = dt * time.scale;
    time.now += time.delta;
    Lockstep::Advance(dt);

    auto run = [](Phase phase) {
        if (auto* part = phases[size_t(phase)]) part();
    };
    if (messagesWaiting.load(std::memory_order_relaxed)) DeliverMessages();
    RunQueued();
    run(Phase::Loads);
    run(Phase::Input);
    book.RunStarts();
    FixedStep::RunDue();
    book.RunUpdates();
    run(Phase::Trees);
    Timers::Inst().Run();
    scheduler.RunRoutines();
    run(Phase::Tweens);
    book.RunLateUpdates();
    run(Phase::Pose);
    book.FlushDestroyed();
    run(Phase::Layout);
    run(Phase::Draw);
    run(Phase::Sound);
    scheduler.RunEndOfFrame();
    book.FlushDestroyed();
    if (book.sceneWanted) book.ChangeScene();
    scheduler.BreakOffOrphans();
    book.FreeMemory();
    Preferences::Tick(dt);
}

void Game::Run(float seconds, float dt) {
    for (int frames = std::max(1, int(std::lround(seconds / dt))); frames-- > 0;) Step(dt);
}

float Game::Leap(float longest, float dt) {
    float step = dt;
    if (!SceneBook::Inst().EveryFrame() && DueNow().empty()) {
        double due = Scheduler::Inst().NextDue();
        if (const double timer = Timers::Inst().NextDue(); timer >= 0 && (due < 0 || timer < due)) due = timer;
        if (due < 0 || due > dt)
            step = std::min(longest, due < 0 ? longest : float(due / std::max(Time::Scale(), 1e-6f)));
    }
    Step(std::max(step, dt));
    return std::max(step, dt);
}

std::vector<std::string> Game::Waiting() {
    auto lines = DueNow();
    for (auto& line : Scheduler::Inst().Waiting()) lines.push_back(line);
    for (auto& line : Timers::Inst().Waiting()) lines.push_back(line);
    return lines;
}
void Game::AddWaiting(void (*tell)(std::vector<std::string>& lines)) {
    if (std::ranges::find(Busy(), tell) == Busy().end()) Busy().push_back(tell);
}

bool Game::Running() { return state.running; }
void Game::Quit() { state.quitAsked = true; }
bool Game::QuitAsked() { return state.quitAsked; }
bool Game::Quitting() { return state.quitting; }
void Game::Pause(bool paused) {
    SceneBook::Inst().ForAll([paused](Component& c) { c.OnPause(paused); });
    if (paused) Preferences::Save(); // the system may end the client without notice
}
void Game::LowMemory() {
    SceneBook::Inst().ForAll([](Component& c) { c.OnLowMemory(); });
}

void Game::SetPhase(Phase phase, void (*run)()) { phases[size_t(phase)] = run; }
void Game::SetTargetFrameRate(int rate) { state.frameRate = rate; }
int Game::TargetFrameRate() { return state.frameRate; }
void Game::SetScreenSleep(bool allowed) { state.sleepAllowed = allowed; }
bool Game::ScreenSleep() { return state.sleepAllowed; }

Signal<std::string, std::string, int>& Game::LogWritten() {
    SetLogListener(KeepMessage);
    return logWritten->listeners;
}

} // namespace engine
