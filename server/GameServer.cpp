#include "server/GameServer.h"

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "game/config/rows/ShopRows.h"
#include "game/net/transport/Bytes.h"
#include "game/net/transport/Framing.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/WireCodec.h"
#include "server/Doings.h"
#include "server/Events.h"
#include "server/Exam.h"
#include "server/Friends.h"
#include "server/Operation.h"
#include "server/web/OwnAccounts.h"

#include <chrono>
#include <cstring>

namespace server {
using namespace Tolvan::W5;

// Milliseconds.
static constexpr uint64_t FlushEvery = 5, TendEvery = 1000;
static constexpr uint64_t GreetAfter = 5000;     // by then the client shows its bar
static constexpr uint64_t ShortTimeout = 30'000; // of a session without a request yet, or one that is over
static constexpr uint64_t Timeout = 180'000;     // a running client sends something every minute
static constexpr uint64_t ComesWithin = 600'000; // milliseconds from a new player's web login to their first session

static constexpr int DiskIsFull = 80150087; // the id of the text that says so
// A step receives what has arrived, for up to 5 ms, or 100 datagrams if these take longer. A slow disk leaves only some
// ten steps a second: if each received just 100, the datagrams of a school would pile up beside those of a stranger.
static constexpr int AlwaysReceived = 100;
static constexpr auto LongestReceiving = std::chrono::milliseconds(5);
// A step ends after this many answers or this much time, since the answers and the web calls wait for its end.
static constexpr size_t MostOwed = 30;
static constexpr auto LongestStep = std::chrono::milliseconds(20);
static constexpr auto ToKeepAndSend = std::chrono::milliseconds(2); // about what each answer takes after the step
static constexpr int MaxWaiting = 256; // segments that a client has not acknowledged; with so many, it gets no answers

std::string GameServer::Open(const ServerOptions& options) {
    own_ = options.own;
    if (!world.LoadTables(options.content) && !options.content.empty())
        return "the tables in the content folder " + options.content + " are missing or damaged";
    if (std::string fault = world.Load(options.state); !fault.empty()) return fault;
    const int error = socket_.Bind(options.listen, options.port);
    if (!error) {
        for (auto& [key, player] : OrderedMap(world.Players())) SeeOff(key); // their sessions ended with the server
        return "";
    }
    world.store.Close();
    return "cannot listen on " + options.listen + ":" + std::to_string(options.port) + ": " + std::strerror(error);
}

void GameServer::Close() {
    Commit();
    world.store.Close();
    sessions_.clear();
    playing_.clear();
    silent_.clear();
    busy_.clear();
    buffered_ = 0;
    greeted_.clear();
    asking_ = {};
    theirs_.clear();
    expected_.clear();
    inbox_.Close();
    socket_.Close();
}

void GameServer::Wait() {
    if (pause_ > 0) inbox_.Wait(pause_);
}

void GameServer::Step(uint64_t now) {
    now_ = now;
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + LongestReceiving;
    for (int i = 0; i < AlwaysReceived || Clock::now() < end; ++i) {
        const auto next = inbox_.Next();
        if (!next) break;
        Receive(next->bytes, next->from);
    }
    AnswerInTurns();
    SettleExams(*this);
    Commit();
    if (now - flushed_ >= FlushEvery) Flush();
    if (now - tended_ >= TendEvery) Tend();
    pause_ = !asking_.Empty() ? 0 : busy_.empty() ? 50 : FlushEvery;
}

// ---- datagrams

void GameServer::Receive(std::string_view datagram, const engine::UdpPeer& from) {
    if (datagram.size() < 24 || datagram.size() > Net::MaxDatagram)
        return log_.Complain(from, "a datagram of the wrong length");
    uint64_t conversation = Net::Get<uint64_t>(datagram, 0);
    if (conversation == 0) return Greet(datagram, from);

    auto found = sessions_.find(conversation);
    if (found == sessions_.end()) return Control(from, Commands::CmdRe0); // one that has ended: start over
    Session& session = *found->second;
    if (session.over) {
        if (session.reason != Commands::CmdNOP) Control(from, session.reason);
        return;
    }
    session.kcp.Update(uint32_t(now_));
    const bool isWhole = datagram.size() >= Core::KCP::IKCP_OVERHEAD && session.kcp.Input(datagram) == 0;
    Mind(session); // it also keeps what came before a broken segment
    if (session.kcp.BytesToRead() > limits.request) {
        log_.Complain(from, "a request that is too long");
        return Forget(session);
    }
    if (!isWhole) return log_.Complain(from, "a broken segment");
    session.peer = from;
    session.heard = now_;
    NoteWhatIsTold(session);
    Queue(session);
}

void GameServer::Queue(Session& session) {
    if (session.asks || session.over || session.kcp.PeekSize() < 0 || session.kcp.WaitSnd() >= MaxWaiting) return;
    session.asks = true;
    const std::string household = HouseholdOf(session.greeted.Host());
    const std::string key = session.player ? session.player->key : world.KeyOf(session.token);
    // A stranger can make up names without end, so all new ones together have the turns of one player.
    theirs_[household].Add(world.Players().contains(key) ? key : "", session.kcp.Conv);
    asking_.Add(household, household);
}

// Answers at least one request, however slow the machine is.
void GameServer::AnswerInTurns() {
    using Clock = std::chrono::steady_clock;
    auto now = Clock::now();
    const auto end = now + LongestStep;
    while (!asking_.Empty()) {
        const std::string household = asking_.Next();
        auto& theirs = theirs_[household];
        const auto found = sessions_.find(theirs.Next());
        const bool isHere = found != sessions_.end();
        if (isHere) {
            Session& session = *found->second;
            session.asks = false;
            if (std::string request; !session.over && session.Next(request)) HandleRequest(session, request);
            Queue(session);
            Mind(session);
        }
        const auto before = std::exchange(now, Clock::now());
        // Turns of forgotten conversations cost nothing more, as they need no answer. Otherwise a stranger could leave
        // such turns behind faster than they come up.
        const auto toKeepAndSend = isHere ? ToKeepAndSend : ToKeepAndSend.zero();
        const auto worked = uint64_t((now - before + toKeepAndSend) / std::chrono::microseconds(1));
        asking_.Charge(worked);
        theirs.Charge(worked);
        if (theirs.Empty()) theirs_.erase(household);
        if (letters_.size() >= MostOwed || now >= end) break;
    }
}

void GameServer::Greet(std::string_view datagram, const engine::UdpPeer& from) {
    Net::Hello hello;
    hello.Read(datagram);
    if (auto twin = greeted_.find(hello.public1); twin != greeted_.end()) { // it came twice
        if (!twin->second->over && twin->second->hello == datagram) twin->second->Greet();
        return;
    }
    if (Commands reason = world.Refusal(hello.token); reason != Commands::CmdNOP) return Control(from, reason);
    if (sessions_.size() >= limits.sessions && silent_.empty()) return;

    uint64_t conversation;
    do conversation = Net::NumberConversation(hello.public1);
    while (conversation == 0 || sessions_.contains(conversation));
    try {
        auto session = std::make_unique<Session>(socket_, from, datagram, conversation);
        session->heard = now_;
        session->Greet();
        if (sessions_.size() >= limits.sessions) Forget(*silent_.begin()->second);
        session->place = ++hellos_;
        silent_[session->place] = session.get();
        greeted_[hello.public1] = session.get();
        sessions_[conversation] = std::move(session);
    } catch (const std::exception&) { log_.Complain(from, "a hello without keys"); }
}

// Counts the bytes that a conversation holds. Called after each change of that.
void GameServer::Mind(Session& session) {
    const size_t bytes = session.kcp.BytesToRead() + session.kcp.BytesToSend();
    buffered_ += bytes - std::exchange(session.buffered, bytes);
    busy_.insert(&session);
}

// If the sessions hold too much, forgets some of the household that holds the most: first those without a request, the
// largest first. It frees enough that the next datagram doesn't start this again. A real client is told to start over
// when it next sends something.
void GameServer::MakeRoom() {
    if (buffered_ <= limits.buffered) return;
    std::map<std::string, std::vector<Session*>> holders;
    for (auto& [conversation, session] : sessions_)
        if (session->buffered > 0) holders[HouseholdOf(session->greeted.Host())].push_back(session.get());
    const auto heldBy = [](auto& household) {
        size_t bytes = 0;
        for (const Session* one : household.second) bytes += one->buffered;
        return bytes;
    };
    while (buffered_ > limits.buffered / 4 * 3) {
        auto& most = std::ranges::max_element(holders, {}, heldBy)->second;
        std::ranges::sort(most, {}, [](Session* one) { return std::pair(!one->player, one->buffered); });
        for (; !most.empty() && buffered_ > limits.buffered / 4 * 3; most.pop_back()) Forget(*most.back());
    }
}

void GameServer::Forget(Session& session) {
    buffered_ -= session.buffered;
    silent_.erase(session.place);
    busy_.erase(&session);
    greeted_.erase(Net::Get<uint64_t>(session.hello, 8));
    if (const Ptr<Player> player = session.player) {
        auto& theirs = playing_[player->key];
        std::erase(theirs, &session);
        if (theirs.empty()) {
            playing_.erase(player->key);
            log_.Went(player->state.User->Id, now_);
            SeeOff(player->key);
        }
    }
    sessions_.erase(uint64_t(session.kcp.Conv));
}

// Removes a player who has only looked in, once their last session is over.
void GameServer::SeeOff(const std::string& key) {
    if (!world.Players().contains(key) || expected_.contains(key) || playing_.contains(key)) return;
    const Ptr<Player> player = world.Players().at(key);
    if (!player->passingBy) return;
    ForgetAccounts(world, *player);
    world.Remove(*player);
}

void GameServer::Control(const engine::UdpPeer& to, Commands command) {
    socket_.Send(Net::ControlDatagram(uint8_t(command)), &to);
}

// ---- requests

void GameServer::HandleRequest(Session& session, const std::string& bytes) {
    OpInfo request;
    try {
        Common::Decode(bytes, request);
    } catch (const std::exception&) { request = {}; }
    if (request.SerialNumber == 0) return log_.Complain(session.peer, "a request that cannot be read");

    const std::string key = session.player ? session.player->key : world.KeyOf(session.token);
    // A deleted member's next player has the same key, but another number.
    const bool isGone = session.player && world.Find(session.player->state.User->Id) != session.player.get();
    if (key.empty() || (isGone && world.KeyOf(session.token).empty())) return End(session, Commands::CmdTokenMiss);
    auto answer = [&](std::string record) {
        letters_.push_back({session.kcp.Conv, std::move(record), request.SerialNumber, request.OpCode});
    };
    if (!world.Players().contains(key) && !LetIn(key, session.greeted.Host())) {
        OpInfo refusal;
        return answer(Encoded(refusal, request.SerialNumber, request.OpCode, ErrorCode::WaitAMoment));
    }
    const Ptr<Player> player = world.Players().at(key);
    const bool comes = session.player != player;
    if (comes) {
        if (!world.TakesOver(*player, request.Time)) return End(session, Commands::CmdDupLogin);
        LogIn(session, player);
    }

    const std::string* remembered = player->Remembered(request);
    answer(remembered ? *remembered : AnswerTo(*player, request));
    if (comes) TellUntold(session); // after the records that the news is about
    if (!own_ && !player->passingBy) log_.Came(player->state.User->Id, now_);
}

// Anybody can make up tokens and members, and each makes a player. So there is a limit for each address.
Player* GameServer::LetIn(const std::string& key, const std::string& address) {
    const bool isNew = !world.Players().contains(key);
    if (isNew) {
        if (!TakesNewcomers(address)) return nullptr;
        for (Gate* gate : {&newcomers_, &settlers_}) gate->Pass(HouseholdOf(address), now_);
    }
    const bool passesBy = isNew || world.Players().at(key)->passingBy;
    if (passesBy) expected_[key] = now_;
    Player& player = world.PlayerAt(key);
    player.passingBy = passesBy;
    return &player;
}

bool GameServer::TakesNewcomers(const std::string& address) {
    const std::string household = HouseholdOf(address);
    return newcomers_.IsOpen(household, limits.newcomers, now_) && settlers_.IsOpen(household, limits.settlers, now_);
}

bool GameServer::TakesGuesses(const std::string& address) const {
    return guesses_.IsOpen(HouseholdOf(address), limits.guesses, now_);
}

std::string GameServer::Encoded(OpInfo& answer, uint32_t serial, Common::OperationCode code, int returnCode) const {
    answer.SerialNumber = serial;
    answer.OpCode = code;
    answer.ReturnCode = returnCode;
    answer.Time = world.clock.Now();
    return Common::Encode(answer);
}

void GameServer::Do(const std::function<void()>& work) {
    world.Accept();
    lettersDone_ = letters_.size();
    try {
        work();
    } catch (...) {
        world.Reject();
        letters_.resize(lettersDone_);
        throw;
    }
    world.Accept();
}

std::string GameServer::AnswerTo(Player& player, const OpInfo& request) {
    const int64_t id = player.state.User->Id;
    OpInfo answer;
    std::string bytes;
    try {
        Do([&] {
            const bool onlyLooks = player.passingBy && (request.OpCode == Common::OperationCode::Login ||
                                                        request.OpCode == Common::OperationCode::Ping);
            world.Change(player);
            Operation operation = FindOperation(request.OpCode);
            Doings doings(*this, player, request);
            const int returnCode = operation ? operation(*this, player, request, answer) : ErrorCode::UnSupported;
            if (returnCode == ErrorCode::OK) doings.Count(answer);
            bytes = Encoded(answer, request.SerialNumber, request.OpCode, returnCode);
            if (!Session::Fits(bytes)) throw std::length_error("The answer is too long to send.");
            player.Remember(request, bytes);
            player.passingBy = onlyLooks;
        });
    } catch (...) {
        if (log_.IsNews(request.OpCode, now_))
            engine::LogException(engine::Format("{0} of player {1}", engine::NameOfValue(request.OpCode), id));
        answer = {};
        bytes = Encoded(answer, request.SerialNumber, request.OpCode, ErrorCode::ServerError);
    }
    return bytes;
}

bool GameServer::Commit() {
    const bool saved = world.Commit();
    lettersDone_ = 0;
    for (Letter& letter : std::exchange(letters_, {})) {
        auto found = sessions_.find(letter.conversation);
        if (found == sessions_.end()) continue;
        Session& session = *found->second;
        if (letter.ends != Commands::CmdNOP) {
            if (saved) End(session, letter.ends);
            continue;
        }
        if (!saved && letter.serial == 0) {
            session.lacksPush = true;
            continue;
        }
        // A repeated request still gets its answer if an earlier commit has saved that.
        auto same = [&](const Answer& kept) { return std::string_view(kept.record) == letter.record; };
        if (!saved && session.player &&
            !(world.Players().contains(session.player->key) && std::ranges::any_of(session.player->answers, same))) {
            OpInfo refusal;
            letter.record = Encoded(refusal, letter.serial, letter.code, WhyNotSaved());
        }
        if (!session.Send(letter.record, now_) && log_.IsNews(letter.code, now_))
            engine::LogError("A push is too long to send.");
        Mind(session);
    }
    MakeRoom();
    return saved;
}

int GameServer::WhyNotSaved() const { return own_ && world.store.LacksRoom() ? DiskIsFull : ErrorCode::ServerError; }

// The first request makes this the player's only conversation. Those that were over before are forgotten, so that
// endless logins take no more room.
void GameServer::LogIn(Session& session, const Ptr<Player>& player) {
    session.player = player;
    session.loggedIn = now_;
    silent_.erase(session.place);
    expected_.erase(player->key);
    auto& theirs = playing_[player->key];
    std::erase(theirs, &session); // it is listed already if its player could not be saved and was made again
    const std::vector<Session*> others = theirs;
    theirs.push_back(&session);
    for (Session* other : others) {
        if (other->over)
            Forget(*other);
        else
            End(*other, other->peer == session.peer ? Commands::CmdNOP : Commands::CmdDupLogin);
    }
}

// An ended session stays for a while, since datagrams get lost: a client that missed the reason is told when it next
// sends something. The reason isn't sent now if another session has been heard from that address since: a gateway may
// have given the port to another client, which would take the reason for its own.
void GameServer::End(Session& session, Commands reason) {
    if (session.over) return;
    const auto speaksThere = [&](auto& entry) {
        const Session& other = *entry.second;
        return other.peer == session.peer && other.heard > session.heard && !other.over;
    };
    if (reason != Commands::CmdNOP && std::ranges::none_of(sessions_, speaksThere)) Control(session.peer, reason);
    session.over = true;
    session.reason = reason;
    session.heard = now_;
}

// The next login sends all records again, but not what else a push says, such as that a purchase is complete. So that
// is kept until it is acknowledged.
void GameServer::Push(const Player& player, OpInfo record) {
    bool hasMore = false;
    for (auto& [key, value] : record.DictI32) {
        if (player.state.DictI32.contains(key)) continue;
        world.store.Change<Untold>(player.key).values[key] = value;
        hasMore = true;
    }
    if (hasMore) {
        constexpr size_t most = 100; // each new one writes all of them again
        auto& items = world.store.Change<Untold>(player.key).items;
        if (items.size() < most) items.insert(items.end(), record.ViewItems.begin(), record.ViewItems.end());
    }
    if (const Session* session = Playing(player))
        letters_.push_back({session->kcp.Conv, Encoded(record, 0, Common::OperationCode::NOP, record.ReturnCode)});
}

Session* GameServer::Playing(const Player& player) const {
    const auto found = playing_.find(player.key);
    if (found == playing_.end()) return nullptr;
    Session* latest = found->second.back(); // perhaps of a deleted member, whose next player has the same key
    return latest->over || latest->player.get() != &player ? nullptr : latest;
}

void GameServer::LooksDifferent(const Player& player) {
    for (auto& [id, card] : player.state.Friends)
        if (const Player* other = world.Find(id))
            if (Session* session = Playing(*other)) session->changed.insert(player.state.User->Id);
}

// Sends each value separately: a client shows the goods of a message for every purchase that it names.
void GameServer::TellUntold(const Session& session) {
    auto* untold = world.store.Look<Untold>(session.player->key);
    if (!untold) return;
    auto items = untold->items;
    for (auto& [key, value] : untold->values) {
        OpInfo news{.DictI32 = {{key, value}}};
        if (world.tables.TryGet<RechargeData>(key)) news.ViewItems = std::exchange(items, {});
        letters_.push_back({session.kcp.Conv, Encoded(news, 0, Common::OperationCode::NOP, ErrorCode::OK)});
    }
}

void GameServer::NoteWhatIsTold(const Session& session) {
    if (!session.player || !world.store.Look<Untold>(session.player->key)) return;
    if (session.lacksPush || session.kcp.WaitSnd() > 0) return;
    const bool waits = std::ranges::count(letters_, session.kcp.Conv, &Letter::conversation) > 0;
    if (!waits) world.store.Remove<Untold>(session.player->key);
}

void GameServer::Dismiss(const Player& player, Commands reason) {
    if (const Session* session = Playing(player))
        letters_.push_back({.conversation = session->kcp.Conv, .ends = reason});
}

size_t GameServer::Sessions() const {
    return size_t(std::ranges::count_if(sessions_, [](auto& entry) { return !entry.second->over; }));
}

void GameServer::Flush() {
    flushed_ = now_;
    std::erase_if(busy_, [this](Session* session) {
        if (!session->over) session->kcp.Update(uint32_t(now_));
        return session->over || session->kcp.IsIdle();
    });
}

void GameServer::Tend() {
    tended_ = now_;
    std::vector<Session*> gone;
    for (auto& [conversation, session] : sessions_) {
        if (now_ - session->heard >= (session->player && !session->over ? Timeout : ShortTimeout))
            gone.push_back(session.get());
        if (!session->player || session->over) continue;
        if (session->loggedIn && now_ - *session->loggedIn >= GreetAfter) {
            session->loggedIn.reset();
            if (OpInfo notice = Greeting(world, *session->player); !notice.Msgs.empty())
                Push(*session->player, std::move(notice));
        }
        if (!session->changed.empty())
            Push(*session->player, CardsOf(world, *session->player, std::exchange(session->changed, {})));
    }
    for (Session* session : gone) Forget(*session);
    for (auto next = expected_.begin(); next != expected_.end();) {
        const auto one = next++;
        if (now_ - one->second >= ComesWithin) SeeOff(expected_.extract(one).key());
    }
}

} // namespace server
