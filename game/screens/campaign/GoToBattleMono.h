// The one way into a battle. A screen adds it to its own object and asks for a battle by a message. It sends the
// request, takes the server's answer, leaves mission and teams in the DataCache, and changes the scene.
//
//   Owner().GetOrAdd<GoToBattleMono>();   when the screen begins
//   Owner().Send("SendGoFight");          or "JoinCVC", or "VSFriend" with the friend's id
//
// The exploration sends its request itself, and only has the answer taken here.
#pragma once
#include "game/framework/base/BaseMono.h"

#include <array>

namespace Tolvan::W5::Common {
struct ProtoRank;
struct ProtoRival;
struct ProtoTeam;
} // namespace Tolvan::W5::Common

class GoToBattleMono : public BaseMono {
public:
    using Request = Tolvan::W5::Net::Request;
    using ProtoTeam = Tolvan::W5::Common::ProtoTeam;

    // ---- asking. A refusal leaves the player, and the way back, where they were.
    void SendGoFight(); // DataCache::missionID, with DataCache::m_protoTeam
    void JoinCVC();     // the ranked exam
    void VSFriend(int64_t friendID);

    // ---- the answers
    void CreateBattleBack(Ptr<Request> request);
    void CreateBatle4ExamBack(Ptr<Request> request); // the answer for an exam, and for a duel
    void CreateBattle4ExploreFloorBack(Ptr<Request> request);
    void SetEnemyHero(Ptr<Request> request);

    // ---- what the session holds; each may be none
    Ptr<MissionData> m_mission() const;
    Ptr<ProtoTeam> prot() const;
    void Setprot(Ptr<ProtoTeam> team);
    Ptr<ProtoTeam> m_pTeam() const;
    void Setm_pTeam(Ptr<ProtoTeam> team);
    // What the exam's screens have last heard from the server.
    Ptr<Tolvan::W5::Common::ProtoRival> m_rival() const;
    Ptr<Tolvan::W5::Common::ProtoRank> m_exam() const;

    void Start() override;

    std::array<int, 4> m_teamIds{}; // of the last exam or duel
};
