// Counts the frames of game logic that runs in step on several machines. Alone it runs one logic frame per frame of the
// game. In step with a server it runs up to the last key frame that the server has granted, several at once to catch
// up, and commands run when their frame is reached.
#pragma once
#include "game/framework/core/Singleton.h"

#include <deque>

namespace engine {
class Ping;
}

class IFrameCommand {
public:
    virtual ~IFrameCommand() = default;
    virtual void OnReceive() {}
    virtual void Preprocess() {}
    virtual void ExecCommand() = 0;
    virtual void AwakeCommand() {}
    virtual void Send() {}

    uint8_t cmdType = 0, sendCnt = 0;
    uint32_t cmdId = 0, frameNum = 0, playerID = 0;
    bool isCSSync = false;
};

class FrameSynchr : public Singleton<FrameSynchr> {
public:
    static constexpr uint8_t MIN_FRAME_SPEED = 1, MAX_FRAME_SPEED = 8;

    void Init() override;
    void ResetSynchr();

    // ---- in step with a server
    void StartSynchr();
    void SetSynchrConfig(uint32_t svrDelta, uint32_t frameLater, uint32_t preActNum, uint32_t randSeed);
    bool SetKeyFrameIndex(uint32_t svrNum); // grants the frames up to that key frame
    void CalcBackstepTimeSinceStart(uint32_t inSvrNum);
    void SwitchSynchrLocal(); // runs alone from now on
    void ResetSynchrSeed();
    void CacheFrameLater(uint32_t frameLater);

    void SetSynchrRunning(bool bRun);
    void UpdateFrame(); // called once per frame of the game

    void PushFrameCommand(Ptr<IFrameCommand> command);
    uint32_t NewCommandId();
    void SetNewCommandId(uint32_t value);

    uint8_t FrameSpeed() const { return frameSpeed; } // how many times faster than real time
    void SetFrameSpeed(uint8_t value);

    // ---- latency of the server's frames and answers, in milliseconds
    int CalculateJitterDelay(int64_t nDelayMs);
    void onRelaySvrPingMsg(uint32_t ping); // one round trip
    int RealSvrPing() const { return GameSvrPing + AvgFrameDelay; }
    void PingVariance();
    void RealPing(); // pings the relay itself, once between two resets
    void ReportPingToBeacon();
    inline static std::string ApolloConfig_loginOnlyIp; // the relay's address
    inline static int ApolloConfig_echoPort = 0;

    bool bActive() const { return _bActive; } // in step with a server
    bool isRunning() const { return bRunning; }
    uint32_t svrLogicFrameNum() const { return SvrFrameIndex; }

    bool _bActive = false, bRunning = false, isCmdExecuting = false;
    uint32_t FrameDelta = 66, SvrFrameDelta = 66; // milliseconds
    uint32_t KeyFrameRate = 1;                    // logic frames per server frame
    uint32_t SvrFrameIndex = 0, SvrFrameLater = 0, CacheSetLater = 0, PreActFrames = 5;
    int nDriftFactor = 4; // one update may catch up 1/nDriftFactor of the missing frames
    uint32_t ServerSeed = 12345;
    uint8_t frameSpeed = 1;
    uint32_t CurFrameNum = 0, EndFrameNum = 0;
    uint64_t LogicFrameTick = 0;
    double startFrameTime = 0; // seconds
    int _CurPkgDelay = 0, AvgFrameDelay = 0, nJitterDelay = 0;
    int64_t nMultiFrameDelta = 0;
    uint32_t EndBlockWaitNum = 0; // updates in a row that waited for the server
    int tryCount = 0;
    int GameSvrPing = 0, m_PingAverage = 0, m_PingVariance = 0;
    std::vector<uint32_t> m_pingRecords, m_pingWobble; // the round trips, and how far each was from the mean
    uint32_t m_MaxPing = 0, m_MinPing = UINT32_MAX, m_AvePing = 0, m_PingIdx = 0, m_LastPing = 0;
    int64_t m_ping150 = 0, m_ping150to300 = 0, m_ping300Count = 0, m_pingLost = 0;
    int64_t m_SendHeartSeq = 0, m_LastReceiveHeartSeq = 0; // round trips are recorded while the first is 1
    int m_Abnormal_PingCount = 0;
    float m_PingTimeBegin = 0, m_NetAccPingTimeBegin = 0;
    uint32_t m_realpingStartTime = 0;
    std::shared_ptr<engine::Ping> m_ping;
    bool m_NetAccSetIPAndPortInvoked = false;
    uint32_t uCommandId = 0;
    std::deque<Ptr<IFrameCommand>> commandQueue;

private:
    void ResetStartTime(); // keeps the logic's time continuous
    void UpdateFrameLater();
    void RecordPing(uint32_t ping);
    void UpdateMultiFrame();
    void UpdateSingleFrame();
    void Execute(); // runs the first command
};

// Random numbers that are the same on every machine with the same seed.
class FrameRandom {
public:
    static constexpr uint32_t maxShort = 65536, multiper = 1194211693, addValue = 12345;

    static int GetSeed();
    static void ResetSeed(uint32_t seed);
    static uint16_t Random(uint32_t nMax); // less than nMax; 0 means the full range
    static float fRandom();                // from 0 to less than 1
};
