// What players who are logged in ask of the server: a row of requests from two of them. Most have arguments with which
// they may well succeed, the others have random ones. It also checks that what this leaves behind can be loaded again.
#include "fuzz/Scratch.h"
#include "game/config/TextList.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/ShopRows.h"
#include "game/config/rows/TextRows.h"
#include "game/net/wire/BattleRecords.h"
#include "game/net/wire/CampaignRecords.h"
#include "game/net/wire/OperationCode.h"
#include "game/net/wire/PlayerRecords.h"
#include "game/net/wire/SocialRecords.h"
#include "game/net/wire/WireCodec.h"
#include "server/Doings.h"
#include "server/GameServer.h"
#include "server/Goods.h"
#include "server/SeasonedPlayer.h"

using namespace Tolvan::W5::Common;
using enum OperationCode;

namespace {

const std::string keys[] = {"anna", "bert"};

// Requests that only make sense one after the other.
const std::vector<OperationCode> ways[] = {
    {ExploreFloorGet, ExploreFloorEnter, ExploreFloorRefresh, ExploreFloorChoose, ExploreFloorChoose,
     ExploreFloorChoose, ExploreFloorChoose, ExploreFloorSwapLocation, CreateBattle4ExploreFloor, CloseBattle,
     ExploreFloorReward},
    {SpaceBaseGet, CreateBattle4SpaceBase, CloseBattle, CreateBattle4SpaceBase, CloseBattle, CreateBattle4SpaceBase,
     CloseBattle, CreateBattle4SpaceBase, CloseBattle, CreateBattle4SpaceBase, CloseBattle, SpaceBaseGetReward},
    {CostAKey, CostAKey, DestroyKey},
    {CreateBattle, CloseBattle},
    {CreateBatle4Exam, CloseBattle, GetExam},
    {WeaponUpgrade, WeaponReset},
    {FriendRequest, FriendAgree, CreateBattle4Friend, CloseBattle}};

struct Input {
    const uint8_t *at, *end;

    bool More() const { return at < end; }
    int Byte() { return More() ? *at++ : 0; }
    int Below(int limit) {
        const int low = Byte();
        return (low | (limit > 256 ? Byte() << 8 : 0)) % limit;
    }
    template <class M> typename M::key_type KeyOf(const M& map) {
        return map.size() ? std::next(map.begin(), Below(int(map.size())))->first : typename M::key_type();
    }
    template <class Row> int IdOf(const DataManager& tables) {
        const auto rows = tables.TryGetAll<Row>();
        return std::next(rows->begin(), Below(int(rows->size())))->first;
    }
    int Any() {
        constexpr int some[] = {0, -1, 1, 2, 7, 1000, INT32_MAX, INT32_MIN};
        const int kind = Byte();
        if (kind < 128) return some[kind % 8];
        const int upper = Byte() << 24 | Byte() << 16;
        return upper | Byte() << 8 | Byte();
    }
};

void Suit(OpInfo& request, Input& in, const server::Player& player, const DataManager& tables) {
    auto& state = player.state;
    switch (request.OpCode) {
    case GetSections:
    case ChapterRead:
    case GetChapterBoxReward: request.Int32_0 = in.KeyOf(state.Chapters), request.Int32_1 = in.Below(7); break;
    case CreateBattle:
        if (auto& mission = tables.TryGet<MissionData>(in.KeyOf(state.DictI32)))
            request.Int32_0 = mission->chapter, request.Int32_1 = mission->id;
        break;
    case CloseBattle:
        request.BattleReslut = engine::New<ProtoBattleResult>({.State = in.Below(4) != 0});
        if (auto& mission = tables.TryGet<MissionData>(player.fighting))
            request.BattleReslut->ChallengeIdList = Lenient::Numbers(mission->challengeIds);
        request.BattleReslut->DestoryInfo[in.Byte()] = in.Below(3);
        break;
    case CreateBattle4SpaceBase:
        if (state.FC && !state.FC->Carnivals.empty()) {
            auto& call = state.FC->Carnivals.at(in.KeyOf(state.FC->Carnivals));
            request.Int32_0 = call->SectionId, request.Int64_0 = call->FriendId;
        }
        break;
    case CostAKey: request.Int32_0 = items::ParcelKey; break;
    case OpenBox: {
        std::vector<int> boxes;
        for (auto& [id, item] : *tables.TryGetAll<ItemData>())
            if (!item->itemPackageId.empty()) boxes.push_back(id);
        request.Int32_0 = boxes[size_t(in.Below(int(boxes.size())))], request.Int32_1 = in.Below(2) ? 1 : 5;
        break;
    }
    case Equip: request.Int32_0 = in.KeyOf(state.Heros), request.S_1 = in.KeyOf(state.Equiments); [[fallthrough]];
    case EquipUpgrade:
    case EquipLockUnlock:
    case EquipSplit: request.S_0 = in.KeyOf(state.Equiments); break;
    case EquipForge: request.Int32_0 = in.IdOf<ForginglistData>(tables); break;
    case StigmataLoadAndUnload:
        request.Int32_0 = in.KeyOf(state.Heros);
        for (int i = in.Below(4); i >= 0; --i)
            request.DictI32[1 << in.Below(7)] = in.Below(4) ? in.IdOf<StigmataData>(tables) : 0;
        break;
    case StigmataCompound:
    case StigmataSplit: request.Int32_0 = in.IdOf<StigmataData>(tables), request.Int32_1 = 1 + in.Below(9); break;
    case HeroLevelUp: request.DictI32[items::FirstBook + in.Below(4)] = in.Below(60); [[fallthrough]];
    case HeroStarUp: request.Int32_0 = in.KeyOf(state.Heros); break;
    case HeroSaveAIStrategy:
        request.Int32_0 = in.KeyOf(state.Heros), request.Int32_1 = in.KeyOf(state.Teams);
        request.Int32_2 = request.Int32_3 = request.Int32_4 = 1 + in.Below(3);
        break;
    case SaveTeam:
        request.Int32_0 = in.KeyOf(state.Teams);
        request.Int32_1 = in.KeyOf(state.Heros), request.Int32_2 = in.KeyOf(state.Heros);
        break;
    case UnlockFashion:
    case EquipFashion: request.Int32_0 = in.IdOf<FashionData>(tables); break;
    case SetHeadIcon: request.Int32_0 = in.IdOf<HeadiconData>(tables); break;
    case WeaponForge: request.Int32_0 = in.IdOf<WeaponData>(tables); break;
    case WeaponUpgrade:
    case WeaponReset:
    case SwitchWeapon: request.Int32_0 = in.KeyOf(state.Weapons); break;
    case QuestGetReward: request.Int32_0 = in.KeyOf(state.Quests); break;
    case GetSignInReward: request.Int32_0 = in.IdOf<CheckinData>(tables); break;
    case SignInHolidays:
    case GetActivitySubReward: request.Int32_0 = in.IdOf<ActivitydetailsData>(tables); break;
    case Shopping:
    case ShopRefresh:
        request.Int32_0 = in.IdOf<ShopData>(tables);
        request.Int32_1 = 1 + in.Below(24), request.Int32_2 = 1 + in.Below(9);
        break;
    case ExploreFloorChoose: request.Int32_0 = 1 + in.Below(3); break;
    case ExploreFloorSwapLocation: request.Int32_0 = in.Below(5), request.Int32_1 = in.Below(5); break;
    case GetGiftByCode: request.S_0 = tables.TryGet<GiftcodeData>(in.IdOf<GiftcodeData>(tables))->distinguish; break;
    case SaveStepId: request.Int32_0 = AgeStep; break;
    case SetNickName: request.S_0 = "Ann" + std::string(size_t(in.Below(9)), 'e'); break;
    case FriendFind: request.S_0 = std::to_string(state.User->Id + 1 - in.Below(3)); break;
    case FriendRequest:
    case FriendAgree:
    case FriendReject:
    case FriendDelete:
    case GetExam:
    case CreateBattle4Friend:
        request.Int64_0 =
            in.Below(4) && !state.Friends.empty() ? in.KeyOf(state.Friends) : state.User->Id + 1 - in.Below(3);
        break;
    default: break;
    }
}

void Spoil(OpInfo& request, Input& in, const server::Player& player) {
    const int which = in.Byte();
    int i = 0;
    for (int* number : {&request.Int32_0, &request.Int32_1, &request.Int32_2, &request.Int32_3, &request.Int32_4})
        if (which >> i++ & 1) *number = in.Any();
    if (which & 32) request.Int64_0 = in.Any();
    if (which & 64) request.DictI32[in.Below(2) ? in.KeyOf(player.state.Items) : in.Any()] = in.Any();
    if (which & 128) {
        std::string& text = request.S_0.emplace();
        for (int left = in.Below(32); left > 0; --left) text += char(in.Byte());
    }
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static Scratch scratch;
    static server::GameServer& server = *new server::GameServer;
    static const bool hasTables = server.world.LoadTables(CONTENT_DIR);
    if (!hasTables) std::abort();
    static const std::vector<OperationCode> codes = [] {
        std::vector<OperationCode> known;
        for (auto& code : engine::MembersOf<OperationCode>)
            if (server::FindOperation(OperationCode(code.value))) known.push_back(OperationCode(code.value));
        return known;
    }();

    Input in{data, data + size};
    const int way = in.Byte();
    const std::string file = way % 8 == 0 ? scratch.path + "/players" : "";
    for (const char* end : {"", "-wal", "-shm"}) engine::DeleteFile(scratch.path + "/players" + end);
    server::World& world = server.world;
    world.random = engine::Random(uint64_t(way));
    world.clock.Set(engine::DateTime::Of(2026, 3, 1 + way % 28));
    if (!world.Load(file).empty()) std::abort();
    server.Do([&] { // in a single piece of work, because each one saves all that it may have changed
        for (auto& key : keys) {
            server::Player& player = world.PlayerAt(key);
            if (way & 32) server::Season(server, player);
            if (!(way & 64)) continue;
            for (auto& [id, item] : *world.tables.TryGetAll<ItemData>())
                server::Change(player, id, way & 128 ? INT32_MAX : 100'000);
            for (auto& [id, chapter] : player.state.Chapters) chapter->Progress = 100; // stars
            player.state.User->SignInDays = 30;
        }
        std::vector<OperationCode> due;
        for (uint32_t serial = 1; serial <= 40 && (in.More() || !due.empty()); ++serial) {
            const int which = in.Byte();
            if (which >= 250) {
                world.clock.Advance((in.Byte() - 32) * 7200.0);
                continue;
            }
            if (due.empty() && which >= 200) {
                auto& next = ways[size_t(which) % std::size(ways)];
                due.assign(next.rbegin(), next.rend());
            }
            OpInfo request{.SerialNumber = serial, .OpCode = codes[size_t(which) % codes.size()]}, answer;
            if (!due.empty()) request.OpCode = due.back(), due.pop_back();
            request.Time = world.clock.Now();
            server::Player& player = world.PlayerAt(keys[which % 16 == 15]);
            const int manner = in.Below(8);
            if (manner != 0) Suit(request, in, player, world.tables);
            if (manner < 2) Spoil(request, in, player);
            Decode(Encode(request), request);

            server::Doings doings(server, player, request);
            const int code = server::FindOperation(request.OpCode)(server, player, request, answer);
            if (code == server::ErrorCode::OK) doings.Count(answer);
            if (!server::Session::Fits(Encode(answer))) std::abort();
        }
    });
    if (!server.Commit()) std::abort();
    world.store.Close();
    if (!file.empty() && (!world.Load(file).empty() || world.Count() != std::size(keys))) std::abort();
    world.store.Close();
    return 0;
}
