// The only way into a battle. A screen adds it to its own object and asks for a battle with a message. It sends the
// request, receives the server's answer, puts the mission and the teams into the DataCache, and changes the scene.
//
//   Owner().GetOrAdd<GoToBattleMono>();   when the screen opens
//   Owner().Send("SendGoFight");          or "JoinCVC", or "VSFriend" with the friend's id
//
// The exploration sends its own request; only the answer is handled here.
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

    // ---- requests. If one is refused, the player stays on the same screen, and the way back stays the same.
    void SendGoFight(); // DataCache::missionID, with DataCache::m_protoTeam
    void JoinCVC();     // the ranked exam
    void VSFriend(int64_t friendID);

    // ---- the answers
    void CreateBattleBack(Ptr<Request> request);
    void CreateBatle4ExamBack(Ptr<Request> request); // for an exam or a duel
    void CreateBattle4ExploreFloorBack(Ptr<Request> request);
    void SetEnemyHero(Ptr<Request> request);

    // ---- the session's data; any of it may be null
    Ptr<MissionData> m_mission() const;
    Ptr<ProtoTeam> prot() const;
    void Setprot(Ptr<ProtoTeam> team);
    Ptr<ProtoTeam> m_pTeam() const;
    void Setm_pTeam(Ptr<ProtoTeam> team);
    Ptr<Tolvan::W5::Common::ProtoRival> m_rival() const; // from the last answer to GetExam
    Ptr<Tolvan::W5::Common::ProtoRank> m_exam() const;   // from the last answer to GetExam

    void Start() override;

    std::array<int, 4> m_teamIds{}; // of the last exam or duel
};
