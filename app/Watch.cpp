#include "app/Watch.h"

#include "app/Client.h"
#include "app/CommandLine.h"
#include "engine/base/Strings.h"
#include "engine/object/Time.h"
#include "engine/picture/Display.h"
#include "game/battle/director/BattleManager.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/effects/SkillEffPlay.h"
#include "game/battle/units/RoleNews.h"
#include "game/battle/view/BattleCenter.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/devtools/battles/Skirmish.h"
#include "game/facade/NotifyConst.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <map>
#include <thread>

namespace {

constexpr const char* Usage = R"(Usage: tolvan watch MISSION [OPTION...]
Starts a mission in the window, or writes pictures of it.
  --team ID,ID,...   the heroes; the first four unless given
  --level N          the heroes' level; the mission's unless given
  --seed N
  --auto             the computer plays for the team from the start
  --charged          every rune skill is ready at every turn
  --shots DIR        pictures in place of a window; --at or --each-show says when
  --at 3,8-12/0.5    seconds from the start; from 8 to 12, every half second
  --each-show        five pictures a second of each skill when it first plays, and of bosses' entrances and breaks
  --size, --language and --content are those of the game.)";

constexpr float Frame = 1 / 60.0f, ShowGap = 0.2f;

struct Wishes {
    int mission = 0, level = 0, seed = 1;
    std::vector<int> team;
    bool autoPlay = false, charged = false, eachShow = false;
    std::string shots;
    std::vector<float> moments;
    Options client;

    std::string Read(const std::vector<std::string>& arguments) {
        std::vector<std::string> others;
        CommandLine line(Usage);
        line.Flag("--auto", autoPlay);
        line.Flag("--charged", charged);
        line.Flag("--each-show", eachShow);
        line.Number("--level", level, 0);
        line.Number("--seed", seed, 0);
        line.Text("--shots", "a folder", shots);
        line.Value("--team", "ids", [this](const std::string& ids) {
            return std::ranges::all_of(engine::Split(ids, ","),
                                       [this](auto& hero) { return Number(hero, team.emplace_back()); });
        });
        line.Value("--at", "seconds, such as 3,8-12/0.5", [this](const std::string& times) {
            return std::ranges::all_of(engine::Split(times, ","), [this](auto& time) { return AddMoments(time); });
        });
        for (const char* name : {"--size", "--language", "--content"}) line.PassOn(name, others);
        line.Numbers({&mission});
        if (std::string fault = line.Read(arguments); !fault.empty()) return fault;
        if (!mission) return "watch needs a mission, such as 21000250";
        if (team.size() > 4) return "a team has four heroes at most";
        if (shots.empty() != (moments.empty() && !eachShow)) return "--shots goes with --at or --each-show";
        if (std::string fault = Options::Read(others, client); !fault.empty()) return fault;
        client.screen = "battlePanel"; // as for any single screen, nothing is kept on the device
        client.headless = client.offscreen = !shots.empty();
        std::ranges::sort(moments, std::greater());
        return "";
    }

    template <class T> static bool Number(const std::string& text, T& to) {
        return engine::TryParse(text, to) && to >= 0;
    }

    // Returns false if `text` isn't like "3", "8-12" or "8-12/0.5".
    bool AddMoments(const std::string& text) {
        const auto stretch = engine::Split(text, "/"), ends = engine::Split(stretch[0], "-");
        if (stretch.size() > 2 || ends.size() > 2) return false;
        float first = 0, last = 0, gap = 1;
        if (!Number(ends.front(), first) || !Number(ends.back(), last)) return false;
        if (stretch.size() == 2 && !Number(stretch[1], gap)) return false;
        last = std::min(last, 3600.0f);
        if (last < first) return false;
        gap = std::max(gap, Frame);
        for (int i = 0; first + float(i) * gap <= last + Frame / 2; ++i) moments.push_back(first + float(i) * gap);
        return true;
    }

    Skirmish::Plan Plan() const {
        auto& row = Tol::inst().dataManager.TryGet<MissionData>(mission);
        if (!row) throw std::runtime_error(Format("there is no mission {0}", mission));
        const int at = level ? level : std::max(row->monsterLevel, 1);
        Skirmish::Plan plan{.mission = mission, .team = Skirmish::FirstHeroes(at), .seed = uint64_t(seed)};
        plan.enemies = plan.team;
        if (!team.empty()) plan.team.clear();
        for (int hero : team) plan.team.push_back({.id = hero, .level = at, .weaponLevel = at});
        // If every show is wanted, the computer plays both sides: nobody is there to bring the shows about by hand.
        plan.players[0] = autoPlay || eachShow ? Skirmish::Computer : Skirmish::Hand;
        plan.watched = false;
        return plan;
    }
};

void ChargeEverybody(const Value::List&) {
    for (RoleNews* unit : Tol::inst().battleManager->AllRoles())
        if (unit->uniqueSkill && unit->cdTime() < unit->uniqueSkill->CD) unit->SetcdTime(unit->uniqueSkill->CD);
}

class Photographer {
public:
    explicit Photographer(Wishes& wishes) : wishes_(wishes) { std::filesystem::create_directories(wishes.shots); }
    bool IsDone() const { return wishes_.moments.empty() && !wishes_.eachShow; }

    void Look(float now) {
        for (auto& moments = wishes_.moments; !moments.empty() && moments.back() <= now; moments.pop_back())
            Take(Format("{0:000.00}", moments.back()));
        if (!wishes_.eachShow) return;
        const std::string subject = Subject();
        if (std::exchange(subject_, subject) != subject) {
            wanted_ = subject == Boss || (!subject.empty() && !taken_.contains(subject));
            next_ = now + ShowGap;
        }
        if (!wanted_ || now < next_) return;
        Take(Format("{0}-{1:00}", subject, ++taken_[subject]));
        next_ += ShowGap;
    }

private:
    static constexpr const char* Boss = "boss"; // its entrance, and each break

    static std::string Subject() {
        auto& director = Tol::inst().battleManager;
        if (!director) return "";
        if (auto& mask = Tol::inst().battleCenter->m_breakMask; mask && mask->Active()) return Boss;
        const BaseSkillEff* effect = director->m_currentPlay ? director->m_currentPlay->m_seInfo : nullptr;
        return effect ? std::to_string(effect->m_skillShowID) : "";
    }

    void Take(const std::string& name) const {
        const std::string file = wishes_.shots + "/" + name + ".png";
        if (!engine::Display::SavePng(file)) throw std::runtime_error("cannot write " + file);
    }

    Wishes& wishes_;
    std::string subject_;
    std::map<std::string, int> taken_; // how many pictures of each subject
    bool wanted_ = false;
    float next_ = 0;
};

void TakePictures(Wishes& wishes, Skirmish& skirmish) {
    Photographer photographer(wishes);
    skirmish.Until([&] {
        photographer.Look(skirmish.SoFar().seconds);
        return photographer.IsDone();
    });
    if (!wishes.moments.empty()) std::printf("The battle is over after %.1f seconds.\n", skirmish.SoFar().seconds);
}

void PlayInTheWindow(Client& client, Skirmish& skirmish) {
    engine::Stopwatch clock;
    for (double last = 0; !engine::Game::QuitAsked() && !skirmish.IsOver();) {
        const double now = clock.Seconds();
        client.Step(float(now - std::exchange(last, now)));
        std::this_thread::sleep_for(std::chrono::duration<double>(Frame - (clock.Seconds() - now)));
    }
}

} // namespace

int WatchBattle(const std::vector<std::string>& arguments) try {
    Wishes wishes;
    if (std::string fault = wishes.Read(arguments); !fault.empty()) throw std::runtime_error(fault + " (see --help)");
    Client client(wishes.client);
    if (std::string fault = client.OpenGame(); !fault.empty()) throw std::runtime_error(fault);
    Skirmish skirmish([&](float dt) { client.Step(dt); });
    if (wishes.charged) Tol::inst().AddNotifyListener(NotifyConst::TURN_ROUND, ChargeEverybody);
    skirmish.Begin(wishes.Plan());
    if (wishes.shots.empty())
        PlayInTheWindow(client, skirmish);
    else
        TakePictures(wishes, skirmish);
    const auto faults = skirmish.SoFar().faults;
    for (auto& fault : faults) std::printf("fault: %s\n", fault.c_str());
    return faults.empty() ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "tolvan: %s\n", error.what());
    return 2;
}
