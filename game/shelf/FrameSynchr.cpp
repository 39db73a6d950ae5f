#include "game/shelf/FrameSynchr.h"

#include "engine/base/Random.h"
#include "engine/io/Ping.h"
#include "engine/object/Time.h"

#include <algorithm>

using engine::Time;

void FrameSynchr::Init() {
    HOOK(this);
    ResetSynchr();
}

void FrameSynchr::ResetSynchr() {
    HOOK(this);
    _bActive = false;
    bRunning = true;
    FrameDelta = SvrFrameDelta = 33;
    KeyFrameRate = 1;
    SvrFrameIndex = SvrFrameLater = CacheSetLater = 0;
    PreActFrames = 5;
    nDriftFactor = 4;
    frameSpeed = 1;
    CurFrameNum = EndFrameNum = 0;
    LogicFrameTick = 0;
    startFrameTime = Time::Now();
    _CurPkgDelay = AvgFrameDelay = 0;
    EndBlockWaitNum = uCommandId = 0;
    GameSvrPing = m_PingAverage = m_PingVariance = 0;
    m_pingRecords.clear();
    m_pingWobble.clear();
    m_MaxPing = m_AvePing = m_PingIdx = m_LastPing = m_realpingStartTime = 0;
    m_MinPing = UINT32_MAX;
    m_ping150 = m_ping150to300 = m_ping300Count = m_pingLost = m_SendHeartSeq = m_LastReceiveHeartSeq = 0;
    m_Abnormal_PingCount = 0;
    m_PingTimeBegin = m_NetAccPingTimeBegin = 0;
    m_NetAccSetIPAndPortInvoked = false;
    m_ping = nullptr;
    commandQueue.clear();
}

// ---- in step with a server

void FrameSynchr::StartSynchr() {
    HOOK(this);
    _bActive = true;
    bRunning = false;
    frameSpeed = 1;
    SvrFrameIndex = CurFrameNum = EndFrameNum = 0;
    LogicFrameTick = 0;
    _CurPkgDelay = AvgFrameDelay = GameSvrPing = 0;
    EndBlockWaitNum = uCommandId = 0;
    FrameDelta = KeyFrameRate ? SvrFrameDelta / KeyFrameRate : 0;
    commandQueue.clear();
    startFrameTime = Time::RealNow();
}

void FrameSynchr::SetSynchrConfig(uint32_t svrDelta, uint32_t frameLater, uint32_t preActNum, uint32_t randSeed) {
    HOOK(this, svrDelta, frameLater, preActNum, randSeed);
    SvrFrameDelta = svrDelta;
    SvrFrameLater = CacheSetLater = 0; // whatever the server asks for
    PreActFrames = preActNum;
    KeyFrameRate = 1;
    ServerSeed = randSeed;
}

bool FrameSynchr::SetKeyFrameIndex(uint32_t svrNum) {
    HOOK_RETURN(this, svrNum);
    SvrFrameIndex = svrNum;
    EndFrameNum = KeyFrameRate * (svrNum + SvrFrameLater);
    CalcBackstepTimeSinceStart(svrNum);
    return true;
}

void FrameSynchr::CalcBackstepTimeSinceStart(uint32_t inSvrNum) {
    HOOK(this, inSvrNum);
    startFrameTime = std::min(startFrameTime, Time::RealNow() - double(inSvrNum) * SvrFrameDelta / 1000);
}

void FrameSynchr::SwitchSynchrLocal() {
    HOOK(this);
    if (!_bActive) return;
    _bActive = false;
    ResetStartTime();
}

void FrameSynchr::ResetSynchrSeed() {
    HOOK(this);
    FrameRandom::ResetSeed(ServerSeed);
}

void FrameSynchr::CacheFrameLater(uint32_t frameLater) {
    HOOK(this, frameLater);
    CacheSetLater = frameLater;
}

void FrameSynchr::SetSynchrRunning(bool bRun) {
    HOOK(this, bRun);
    bRunning = bRun;
}

void FrameSynchr::SetFrameSpeed(uint8_t value) {
    HOOK(this, value);
    frameSpeed = std::clamp(value, MIN_FRAME_SPEED, MAX_FRAME_SPEED);
    if (_bActive) ResetStartTime();
}

void FrameSynchr::ResetStartTime() {
    HOOK(this);
    const double run = double(LogicFrameTick) / 1000;
    startFrameTime = _bActive ? Time::RealNow() - run / frameSpeed : Time::Now() - run + double(Time::Delta());
}

// ---- frames

void FrameSynchr::UpdateFrame() {
    HOOK(this);
    if (!bRunning) return;
    if (!_bActive) return UpdateSingleFrame();
    UpdateMultiFrame();
    if (m_ping && m_ping->Done()) m_ping = nullptr;
}

void FrameSynchr::UpdateFrameLater() {
    HOOK(this);
    if (SvrFrameLater == CacheSetLater) return;
    SvrFrameLater = 0;
    EndFrameNum = SvrFrameIndex * KeyFrameRate;
}

void FrameSynchr::UpdateMultiFrame() {
    HOOK(this);
    const uint32_t missing = nDriftFactor ? (EndFrameNum - CurFrameNum) / uint32_t(nDriftFactor) : 0;
    tryCount = int(std::clamp(missing, 1u, 100u));
    const auto elapsed = int64_t((Time::RealNow() - startFrameTime) * 1000);
    nJitterDelay = CalculateJitterDelay(elapsed - int64_t(SvrFrameDelta) * (int64_t(SvrFrameIndex) + 1));

    for (int left = tryCount; left > 0; --left) {
        nMultiFrameDelta = frameSpeed * elapsed - int64_t(FrameDelta) * CurFrameNum - nJitterDelay;
        if (nMultiFrameDelta < FrameDelta) return;
        if (CurFrameNum >= EndFrameNum) {
            ++EndBlockWaitNum;
            return;
        }
        ++CurFrameNum;
        EndBlockWaitNum = 0;
        LogicFrameTick += FrameDelta;
        while (!commandQueue.empty()) {
            const uint32_t due = KeyFrameRate * (commandQueue.front()->frameNum + SvrFrameLater);
            if (due > CurFrameNum) break;
            commandQueue.front()->frameNum = due;
            Execute();
        }
    }
}

void FrameSynchr::UpdateSingleFrame() {
    HOOK(this);
    ++CurFrameNum;
    LogicFrameTick += uint64_t(std::clamp(Time::Delta() * 1000, 0.0f, 100.0f));
    for (size_t waiting = commandQueue.size(); waiting > 0 && !commandQueue.empty(); --waiting) Execute();
}

void FrameSynchr::Execute() {
    HOOK(this);
    const Ptr<IFrameCommand> command = commandQueue.front();
    commandQueue.pop_front();
    isCmdExecuting = true;
    struct Ends { // even after an exception
        bool& executing;
        ~Ends() { executing = false; }
    } ends{isCmdExecuting};
    command->ExecCommand();
}

uint32_t FrameSynchr::NewCommandId() {
    HOOK_RETURN(this);
    return ++uCommandId;
}

void FrameSynchr::SetNewCommandId(uint32_t value) {
    HOOK(this, value);
    uCommandId = value;
}

void FrameSynchr::PushFrameCommand(Ptr<IFrameCommand> command) {
    HOOK(this, command);
    command->cmdId = NewCommandId();
    if (_bActive)
        command->OnReceive();
    else
        command->frameNum = CurFrameNum;
    commandQueue.push_back(std::move(command));
}

// ---- delays

int FrameSynchr::CalculateJitterDelay(int64_t nDelayMs) {
    HOOK_RETURN(this, nDelayMs);
    _CurPkgDelay = int(std::clamp<int64_t>(nDelayMs, 0, INT_MAX));
    AvgFrameDelay = int((int64_t(AvgFrameDelay) * 29 + _CurPkgDelay) / 30);
    return AvgFrameDelay;
}

void FrameSynchr::onRelaySvrPingMsg(uint32_t ping) {
    HOOK(this, ping);
    m_LastReceiveHeartSeq = 0;
    if (!_bActive || !bRunning) return;
    if (m_SendHeartSeq == 1) RecordPing(ping);
    GameSvrPing = int((int64_t(ping) + GameSvrPing) / 2);
    if (!ApolloConfig_loginOnlyIp.empty() && ApolloConfig_echoPort != 0) m_NetAccSetIPAndPortInvoked = true;

    const auto now = float(Time::RealNow());
    if (now - m_NetAccPingTimeBegin > 1) m_NetAccPingTimeBegin = now;
    if (now - m_PingTimeBegin > 5) {
        m_PingTimeBegin = now;
        if (m_LastPing == 0) m_LastPing = ping;
        if (m_LastPing - ping > 100) { // unsigned: any rise counts too
            ++m_Abnormal_PingCount;
            m_LastPing = ping;
        }
    }
    if (m_pingRecords.size() > 100 && GameSvrPing > 300) RealPing();
}

void FrameSynchr::RecordPing(uint32_t ping) {
    m_pingRecords.push_back(ping);
    ++m_PingIdx;
    m_AvePing = (ping + m_AvePing * (m_PingIdx - 1)) / m_PingIdx;
    m_pingWobble.push_back(ping - m_AvePing);
    m_MaxPing = std::max(m_MaxPing, ping);
    m_MinPing = std::min(m_MinPing, ping);
    ++(ping < 150 ? m_ping150 : ping <= 300 ? m_ping150to300 : m_ping300Count);
}

void FrameSynchr::RealPing() {
    HOOK(this);
    if (m_realpingStartTime != 0 || m_ping || ApolloConfig_loginOnlyIp.empty()) return;
    m_realpingStartTime = std::max(1u, uint32_t(Time::RealNow() * 1000));
    m_ping = std::make_shared<engine::Ping>(ApolloConfig_loginOnlyIp);
}

void FrameSynchr::ReportPingToBeacon() { HOOK(this); }

void FrameSynchr::PingVariance() {
    HOOK(this);
    double sum = 0, squares = 0;
    for (double ping : m_pingRecords) {
        sum += ping;
        squares += ping * ping;
    }
    const double count = std::max(1.0, double(m_pingRecords.size()));
    m_PingAverage = int(sum / count);
    m_PingVariance = int(squares / count);
}

// ---- random numbers

namespace {
struct Seed {
    uint32_t nSeed = uint32_t(engine::effectRandom.Int(32767, INT_MAX));
};
PerGame<Seed> seed;
} // namespace

int FrameRandom::GetSeed() {
    HOOK_RETURN();
    return int(seed->nSeed);
}
void FrameRandom::ResetSeed(uint32_t value) {
    HOOK(value);
    seed->nSeed = value;
}
uint16_t FrameRandom::Random(uint32_t nMax) {
    HOOK_RETURN(nMax);
    seed->nSeed = seed->nSeed * multiper + addValue;
    const uint32_t drawn = seed->nSeed >> 16;
    return uint16_t(nMax ? drawn % nMax : drawn);
}
float FrameRandom::fRandom() {
    HOOK_RETURN();
    return float(Random(maxShort)) / maxShort;
}
