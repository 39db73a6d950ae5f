// What the screens of the ranked exam share: how a belt is shown, and the record that the server told last.
#pragma once
#include "game/data/DataCache.h"
#include "game/facade/CommonWords.h"
#include "game/facade/Tol.h"
#include "game/net/Request.h"
#include "game/net/wire/OpInfo.h"
#include "game/net/wire/SocialRecords.h"
#include "game/ui/kit/UINode.h"

namespace belts {
constexpr int Lowest = 1, Highest = 7;

inline bool Exists(int belt) { return belt >= Lowest && belt <= Highest; }

// Its name and its small badge. A number that is no belt has no badge.
inline void Show(int belt, const UINode& name, const UINode& badge) {
    name.text(words::FirstBelt + (Exists(belt) ? belt : 0));
    badge.show(Exists(belt));
    if (Exists(belt)) badge.sprite(Format("ranking{0}", belt));
}

// Takes an answer to GetExam as the last one. The server tells a change of belt once, and may tell it to a battle's
// result, which presents none. So the change passes from answer to answer until it has been presented.
inline void Keep(const Ptr<Tolvan::W5::Net::Request>& request) {
    auto& cache = *Tol::inst().dataCache;
    auto& answer = *request->Res;
    const auto last = cache.m_myExamReq ? cache.m_myExamReq->Res : nullptr;
    if (answer.Int32_0 == 0 && answer.Exam && last && last->Exam && last->Exam->PlayerId == answer.Exam->PlayerId)
        answer.Int32_0 = last->Int32_0;
    cache.m_examReq = cache.m_myExamReq = request;
}

// The last answer to GetExam; an empty one before the first.
inline Ptr<Tolvan::W5::Common::OpInfo> Told() {
    const auto& request = Tol::inst().dataCache->m_examReq;
    return request && request->Res ? request->Res : engine::New<Tolvan::W5::Common::OpInfo>();
}

inline Tolvan::W5::Common::ProtoRank Record() {
    const auto told = Told();
    return told->Exam ? *told->Exam : Tolvan::W5::Common::ProtoRank();
}
} // namespace belts
