#include "app/Client.h"

#include "app/CheckedIn.h"

#include "engine/base/Random.h"
#include "engine/base/Strings.h"
#include "engine/content/Assets.h"
#include "engine/content/Data.h"
#include "engine/content/Template.h"
#include "engine/io/Codec.h"
#include "engine/io/Device.h"
#include "engine/io/Files.h"
#include "engine/io/MainQueue.h"
#include "engine/io/Preferences.h"
#include "engine/io/ThreadPool.h"
#include "engine/io/WebRequest.h"
#include "engine/object/Scene.h"
#include "engine/object/Time.h"
#include "engine/picture/Display.h"
#include "engine/picture/Texture.h"
#include "engine/service/StandIns.h"
#include "engine/sound/Sound.h"
#include "game/battle/director/BattleHost.h"
#include "game/config/KnownIds.h"
#include "game/config/rows/MissionRows.h"
#include "game/data/DataCache.h"
#include "game/data/GamePlayerInfomation.h"
#include "game/devtools/Tools.h"
#include "game/facade/NotifyConst.h"
#include "game/facade/Tol.h"
#include "game/framework/base/Constants.h"
#include "game/net/web/ServerConst.h"
#include "game/platform/GameRenderSettings.h"
#include "game/platform/GameSetting.h"
#include "game/platform/channels/GamePotSDK.h"
#include "game/platform/login/LoginGateMono.h"
#include "game/platform/login/LoginManager.h"
#include "game/platform/start/EntryPoint.h"
#include "game/ui/kit/GUIScreenBaseMono.h"
#include "game/ui/kit/Layouts.h"
#include "game/ui/stack/GUIScreenLoaderW5.h"
#include "game/ui/stack/GUIScreenManager.h"
#include "server/SeasonedPlayer.h"
#include "server/web/Accounts.h"
#include "server/web/OwnAccounts.h"

#include <boost/json/value.hpp>
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

namespace {

constexpr float Frame = 1 / 60.0f;
constexpr std::string_view UsualEdition = "Japan";

// Returns in one line what is wrong with the content: a file that the program can't do without is missing or broken.
std::string FindFault(const std::string& screen) {
    static constexpr std::string_view needed[] = {"GUIScreenManager", "waitPanel", "ClientSettings", "GameSetting"};
    const engine::AssetSource& content = engine::Assets::BuiltIn();
    if (!content.Has("GUIScreenManager")) return "there is no game in the content folder " + content.Where();
    const bool isKnown =
        Tools::Has(screen) || content.Has(screen) || !Layouts::Widgets(screen).empty(); // or not drawn yet
    if (!screen.empty() && !isKnown) return "there is no screen \"" + screen + "\"";
    for (auto& [path, name] : content.Contents()) {
        if (name != screen && std::ranges::find(needed, name) == std::end(needed)) continue;
        std::string bytes, error;
        engine::Data root;
        engine::JsonValue json;
        if (!content.Read(path, bytes)) return content.Where() + path + " can't be read";
        if (path.ends_with(".xml") && !engine::ReadXml(bytes, root, error)) return content.Where() + path + ":" + error;
        if (path.ends_with(".xml") && root.name != "ui" && root.name != "object" && root.name != "use")
            return content.Where() + path + " is not a template";
        if (path.ends_with(".data") && !engine::ParseJson(bytes, json))
            return content.Where() + path + " is not valid JSON";
    }
    return content.Has("GameSetting") ? "" : "the content folder " + content.Where() + " has no GameSetting";
}

// Each edition has its own accounts, so each except the default one has its own folder too.
std::string FolderName(const Options& options) {
    const std::string& edition = options.edition;
    const bool further = edition != UsualEdition && edition.find('/') == edition.npos &&
                         engine::FileExists(options.content + "/editions/" + edition + ".data");
    return further ? "tolvan-" + edition : "tolvan";
}

// Returns the file with the login or with its key if this user can't read it, for example because root has played here.
// The client would set it aside as damaged, and without it another server can't find the player.
std::string FindUnreadable(const std::string& folder) {
    const auto readable = [](const std::string& file) { return std::ifstream(file).good(); };
    for (const char* name : {"/key", "/preferences.json"})
        if (const std::string file = folder + name;
            engine::FileExists(file) && !readable(file) && !readable(file + ".copy"))
            return file;
    return "";
}

struct HostWithoutStories : BattleHost {
    bool HasDialogues() override { return false; }
    bool HasShows() override { return false; }
};

uint64_t RandomSeed() {
    uint64_t seed;
    engine::SecureRandom(sizeof seed).copy(reinterpret_cast<char*>(&seed), sizeof seed);
    return seed;
}

std::string NewScratchName() {
    std::error_code missing; // TMPDIR may name a folder that isn't there
    const std::filesystem::path folder = std::filesystem::temp_directory_path(missing);
    return (missing ? "/tmp" : folder) / ("tolvan-" + engine::Hex(engine::SecureRandom(12)));
}

// Makes the folders that the options name. A client that keeps nothing has its downloads in `scratch`, which is set
// here.
std::string OpenFolders(const Options& options, std::string& scratch) {
    engine::Folders folders;
    if (!options.data.empty()) {
        folders = {options.data, options.data + "/cache"};
    } else if (options.screen.empty() && options.pack.empty()) {
        folders = engine::UserFolders(FolderName(options));
    } else {
        if (scratch.empty()) scratch = NewScratchName();
        folders.temporary = scratch;
    }
    folders.package = folders.builtIn = options.content;
    if (!engine::SetFolders(folders))
        return "cannot write to " + (folders.persistent.empty() ? folders.temporary : folders.persistent);
    if (!folders.persistent.empty())
        if (std::string file = FindUnreadable(folders.persistent); !file.empty())
            return "cannot read " + file + ": check its permissions";
    return "";
}

// Opens window and sound, as far as the options want them.
std::string OpenDisplay(const Options& options) {
    using engine::Display;
    Display::SetSize(options.width, options.height);
    if (options.offscreen) {
        if (!Display::Open(Display::Mode::Offscreen, options.width, options.height))
            return "this machine cannot draw without a display";
        Display::SetPause(1e9); // only the pictures that are asked for are drawn
    } else if (!options.headless) {
        if (!Display::Open(Display::Mode::Window, options.width, options.height, "Tolvan"))
            return "cannot open a window; --headless runs without one";
        engine::ThisDevice().hasBrowser = true;
        if (auto icon = engine::Assets::Load<engine::Texture>("window_icon")) Display::SetIcon(*icon);
        if (options.fits) {
            GameRenderSettings::Restore();
            Display::FitDesktop();
        }
        engine::Sound::Open();
        engine::Assets::SetFrameBudget(0.008);
    }
    return "";
}

} // namespace

Client::~Client() {
    CloseGame();
    engine::SetFolders({});
    if (held_ >= 0) ::close(held_);
    if (!scratch_.empty()) engine::DeleteFolder(scratch_);
}

// ---- starting and ending

std::string Client::Open() {
    const std::string fault = OpenGame();
    return fault.empty() ? OpenServer() : fault;
}

std::string Client::OpenGame() {
    if (std::string fault = OpenFolders(options, scratch_); !fault.empty()) return fault;
    game_.emplace();
    WatchTheLobby();
    if (std::string fault = FindFault(options.screen); !fault.empty()) return fault;
    if (!options.edition.empty() && !GameSetting::ChooseEdition(options.edition))
        return "there is no edition " + options.edition + ", only " + engine::Join(GameSetting::Editions(), ", ");
    engine::ruleRandom.Seed(RandomSeed());
    engine::effectRandom.Seed(RandomSeed());
    if (std::string fault = OpenDisplay(options); !fault.empty()) return fault;
    if (pastOpening) {
        static HostWithoutStories host;
        BattleHost::Enter(&host);
        GamePlayerInfomation::SetPlayedGameOpenning(true);
    }
    // Not saved yet: another program may be using the folder.
    if (!options.language.empty()) engine::Preferences::SetText(ConfigConst::LanguageType, options.language);
    ServerConst::SetBootstrapHost(options.bootstrap);
    const std::string host = ServerConst::BootstrapHost(); // the one of the options, or else of the content's settings
    hasOtherWeb_ = !host.empty();
    if (hasOtherWeb_ && !ServerConst::IsBootstrapHost(host)) return "the web API " + host + " needs https";
    if (serving_ && !hasOtherWeb_) NameServers();
    return "";
}

void Client::CloseGame() {
    engine::Display::Close();
    engine::Display::SetPause(0);
    game_.reset();
}

// Locks the data folder, because two programs would overwrite each other's logins, and players who have lost their
// login can't get back into their game.
bool Client::HoldFolder() {
    const std::string& folder = engine::GetFolders().persistent;
    if (held_ >= 0) ::close(held_);
    held_ = folder.empty() ? -1 : ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    return held_ < 0 || ::flock(held_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; // some disks can't lock
}

std::string Client::OpenServer() {
    const std::string& folder = engine::GetFolders().persistent;
    if (!HoldFolder()) {
        if (game_) engine::Preferences::TakeBack();
        return "Tolvan is already running: " + folder +
               " is in use. Quit that game first, or name another folder with --data";
    }
    if (hasOtherWeb_) return "";
    if (Tools::Has(options.screen) && !Tools::NeedsServer(options.screen)) return "";
    if (!port_) port_.emplace();
    server::ServerOptions wanted{.port = port_->Number(),
                                 .content = options.content,
                                 .webPort = port_->Number(),
                                 .stepped = options.headless,
                                 .own = true};
    if (!folder.empty() && options.screen.empty()) wanted.state = folder + "/players.db";
    if (std::string fault = server.Start(wanted); !fault.empty()) {
        if (game_) engine::Preferences::TakeBack();
        return fault;
    }
    server.With([this](server::GameServer& game) { game.world.pastOpening = pastOpening; });
    serving_ = true;
    if (game_) NameServers();
    return "";
}

void Client::CloseServer() {
    server.Stop();
    serving_ = false;
}

// Makes this client's server the web API. The server of a single screen keeps no players, so it doesn't count as the
// player's own.
void Client::NameServers() { ServerConst::SetBootstrapHost(server.WebAddress(), options.screen.empty()); }

void Client::Boot() {
    EntryPoint::DefineScenes();
    engine::Scene::Load(0);
}

// ---- running

// Waits after a frame: for the whole length of the frame if another server may have something to send, otherwise only
// while a transfer or a job is running, and no longer than the frame.
void Client::KeepPace(float dt) const {
    if (hasOtherWeb_) return std::this_thread::sleep_for(std::chrono::duration<float>(dt));
    auto busy = [] { return (engine::RunningTransfers() > 0 || engine::RunningJobs() > 0) && !engine::HasQueued(); };
    for (const engine::Stopwatch waited; busy() && waited.Seconds() < dt;)
        std::this_thread::sleep_for(std::chrono::microseconds(100));
}

void Client::Step(float dt) {
    game_->Step(dt);
    Serve(dt);
}

void Client::Serve(float dt) {
    if (!options.headless) return;
    serverTime_ += dt;
    if (serving_) server.Step(uint64_t(serverTime_ * 1000));
    KeepPace(dt);
}

bool Client::StepUntil(const std::function<bool()>& test, float seconds) {
    for (const double end = engine::Time::RealNow() + seconds; !test(); Step(Frame)) {
        if (engine::Time::RealNow() >= end) return false;
        if (!options.headless) std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return true;
}

bool Client::IsOpen(const std::string& screen) {
    const auto found = GUIScreenManager::hasInstance() ? GUIScreenManager::GetScreenFromName(screen) : nullptr;
    return found && found->IsOpen();
}

// ---- ways past the gate

bool Client::LogIn(const std::string& token) {
    if (!StepUntil([] { return IsOpen("LoginGatePanel"); }, 60)) return false;

    if (GameSetting::Instance()->handler != "SDKHandler_GamePot") {
        GoHomeByToken(token);
        return true;
    }

    // Logs in to the platform and links that account to the player. The rest is the normal login.
    constexpr auto provider = NCommon::LoginType::GOOGLE;
    engine::Channel& channel = engine::Channel::Inst();
    GamePlayerInfomation::SetIsGameAgreed(true);
    GamePotSDK::Instance()->SetLoginType(provider);
    channel.Login(int(provider), {});
    if (!StepUntil([&] { return !channel.Member().id.empty(); }, 1)) return false;
    server.With([&](server::GameServer& game) {
        server::OpenAccount(game.world, channel.Member().id, channel.Member().token, game.world.PlayerOf(token).key);
    });
    dynamic_cast<LoginGateMono&>(*GUIScreenManager::GetScreenFromName("LoginGatePanel")).OnClickTouchStart();
    return true;
}

// Gets past the login of the other editions, as if the web API had granted the token.
void Client::GoHomeByToken(const std::string& token) {
    server.With([&](server::GameServer& game) {
        game.world.PlayerOf(token).Kept<server::Logins>().edition = int(GameSetting::Instance()->retailID);
    });
    GamePlayerInfomation::Instance().SetServerOne("127.0.0.1", server.Port());
    LoginManager::Instance()->SaveLoginToken("1", token, 0, false, SDKLoginType::NONE);
    LoginManager::Instance()->LoginGameServer();
}

bool Client::GoHome(const std::string& token) {
    if (!LogIn(token)) return false;
    const bool home = StepUntil([] { return IsOpen("HomePanel") && !GUIScreenManager::isLoadingScreen(); }, 60);
    Tol::inst().Notify(NotifyConst::LOADING_HIDE);
    return home;
}

std::string Client::ShowTool(const std::string& name) {
    const auto ready = std::make_shared<bool>(false);
    Tools::Prepare([ready] { *ready = true; });
    if (!StepUntil([&] { return *ready; }, 30)) return "the tables aren't loaded";
    return Tools::Open(name, options.toolArguments);
}

std::string Client::Show(const std::string& screen) {
    if (Tools::Has(screen)) return ShowTool(screen);
    if (!engine::Assets::Load<engine::Template>(screen)) return "there is no screen \"" + screen + "\"";
    const auto* type = TolvanEngine::GUIScreenLoaderW5::GetTypeFromAssetName(screen);
    if (!type->Is(engine::ClassOf<GUIScreenBaseMono>()) || hasOtherWeb_ || screen == "gallery") {
        Tol::inst().Init([=] { GUIScreenManager::Instance()->ShowScreenInQuene(type, screen); });
        return StepUntil([&] { return IsOpen(screen); }, 10) ? "" : "the screen \"" + screen + "\" doesn't open";
    }

    constexpr const char* token = "sample";
    CountAsCheckedIn(true);
    server.With([&](server::GameServer& game) { server::Season(game, game.world.PlayerOf(token)); });
    GamePlayerInfomation::SetPlayedGameOpenning(true);
    if (screen == "GameUpdatePanel") // slow answers keep it open
        server.WithWeb([](server::WebServer& web) { web.mischief = [](auto&, auto& reply) { reply.late = 3; }; });
    bool& sheets = engine::ServiceScript::Inst().sheets;
    const bool usually = std::exchange(sheets, false); // the phone's first question would cover the screen
    Boot();
    if (screen != "LoginGatePanel" && screen != "GameUpdatePanel") {
        if (!GoHome(token)) return "the sample player doesn't reach the home screen";
        if (const auto& mission = Tol::inst().dataManager.TryGet<MissionData>(mission_ids::First)) {
            Tol::inst().dataCache->missionID = mission->id; // as if the player had chosen it
            Tol::inst().dataCache->LastChapter = mission->chapter;
        }
        GUIScreenManager::ShowScreen(screen, [](Ref<GUIScreen> shown) {
            const auto home = GUIScreenManager::GetScreenFromName("HomePanel");
            if (shown != home && shown->LayerType() == GUILayerType::Normal) GUIScreenManager::CloseScreen(home.get());
        });
    }
    const bool opens = StepUntil([&] { return IsOpen(screen); }, 30);
    sheets = usually;
    return opens ? "" : "the screen \"" + screen + "\" doesn't open";
}
