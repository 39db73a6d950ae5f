// What the screens of the ranked exam share: how a belt is shown, and the last record from the server.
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

// Shows a belt's name and small badge. A number that isn't a belt gets no badge.
inline void Show(int belt, const UINode& name, const UINode& badge) {
    name.text(words::FirstBelt + (Exists(belt) ? belt : 0));
    badge.show(Exists(belt));
    if (Exists(belt)) badge.freshSprite(Format("ranking{0}", belt));
}

// Keeps an answer to GetExam as the latest one. The server reports a change of belt only once, and the screen that has
// asked may not show it. So the change is copied from answer to answer until it has been shown.
inline void Keep(const Ptr<Tolvan::W5::Net::Request>& request) {
    auto& cache = *Tol::inst().dataCache;
    auto& answer = *request->Res;
    const auto last = cache.m_myExamReq ? cache.m_myExamReq->Res : nullptr;
    if (answer.Int32_0 == 0 && answer.Exam && last && last->Exam && last->Exam->PlayerId == answer.Exam->PlayerId)
        answer.Int32_0 = last->Int32_0;
    cache.m_examReq = cache.m_myExamReq = request;
}

// The last answer to GetExam; empty before the first.
inline Ptr<Tolvan::W5::Common::OpInfo> Told() {
    const auto& request = Tol::inst().dataCache->m_examReq;
    return request && request->Res ? request->Res : engine::New<Tolvan::W5::Common::OpInfo>();
}

inline Tolvan::W5::Common::ProtoRank Record() {
    const auto told = Told();
    return told->Exam ? *told->Exam : Tolvan::W5::Common::ProtoRank();
}
} // namespace belts
