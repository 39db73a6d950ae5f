// A reliable, ordered channel of whole messages over datagrams that may be lost, duplicated or reordered. It has no
// socket and no clock: the caller passes it every datagram that arrives (`Input`), advances its clock (`Update`), takes
// complete messages (`Recv`) and sends what it outputs. Both ends of a session use it, the server on a thread of its
// own; so scripts can't replace its methods.
//
// A message travels in segments of up to 1372 bytes. Each is acknowledged by its number and also by `una`, below which
// everything has arrived. A segment that isn't acknowledged in time, or is overtaken by later ones, is sent again.
#pragma once
#include <algorithm>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Tolvan::W5::Core {

struct Segment {
    // Its header, with the protocol's short names.
    uint64_t conv = 0; // the conversation, one for each session
    uint32_t cmd = 0;  // the command: one of IKCP_CMD_...
    uint32_t frg = 0;  // the fragment: how many segments of its message follow
    uint32_t wnd = 0;  // the window: how many segments its sender has room for
    uint32_t ts = 0;   // the time stamp: when it was sent; its acknowledgement returns that
    uint32_t sn = 0;   // the serial number
    uint32_t una = 0;  // unacknowledged: its sender has received everything below this number

    // Known only to its sender.
    uint32_t resendts = 0, rto = 0; // when it is sent again, and how long after the last time
    uint32_t fastack = 0, xmit = 0; // acknowledgements of later ones; how often it was sent
    std::string data;
};

class KCP {
public:
    static constexpr uint32_t IKCP_RTO_NDL = 30, IKCP_RTO_MIN = 100, IKCP_RTO_DEF = 200, IKCP_RTO_MAX = 60000;
    // Data, an acknowledgement, "how large is your window?" and "mine is this large".
    static constexpr uint32_t IKCP_CMD_PUSH = 81, IKCP_CMD_ACK = 82, IKCP_CMD_WASK = 83, IKCP_CMD_WINS = 84;
    static constexpr uint32_t IKCP_ASK_SEND = 1, IKCP_ASK_TELL = 2; // in Probe: which of the last two to send
    static constexpr uint32_t IKCP_WND_SND = 32, IKCP_WND_RCV = 32;
    static constexpr uint32_t IKCP_MTU_DEF = 1400, IKCP_OVERHEAD = 28, IKCP_MSS_DEF = IKCP_MTU_DEF - IKCP_OVERHEAD;
    static constexpr uint32_t IKCP_INTERVAL = 100, IKCP_THRESH_INIT = 2, IKCP_THRESH_MIN = 2;
    static constexpr uint32_t IKCP_PROBE_INIT = 7000, IKCP_PROBE_LIMIT = 120000;
    static constexpr uint32_t IKCP_ACK_FAST = 3, IKCP_DEADLINK = 10; // part of the protocol; neither end uses them

    using OutputCallback = std::function<void(std::string_view datagram)>;

    KCP(uint64_t conversation, OutputCallback output) : Conv(conversation), Output(std::move(output)) {}

    // Settings; a negative interval, resend or nc leaves its value unchanged. The windows count segments, at least 32.
    int NoDelay(int nodelay, int interval, int resend, int nc);
    int WndSize(int send, int receive);
    void LimitDatagrams(uint32_t bytes); // the largest that it outputs; call it before the first message

    // Queues one message. Returns 0, -1 for an empty one, or -2 for one of more than 255 segments.
    int Send(std::string_view message);
    // Takes a datagram. Returns 0, -1 for another conversation, -2 for a wrong length, or -3 for an unknown command.
    int Input(std::string_view datagram);
    // Milliseconds from any starting point; they may wrap. Sends what is due when a flush interval is over.
    void Update(uint32_t current);
    void Flush();

    int PeekSize() const;           // of the next complete message; -1 if there is none
    int Recv(std::string& message); // appends it and returns its size; -1 or -2 if there is none

    int WaitSnd() const { return int(SendBuff.size() + SendQueue.size()); }
    // True if there is nothing to flush until something new is sent or arrives. A closed window matters only then.
    bool IsIdle() const { return WaitSnd() == 0 && AckList.empty() && Probe == 0; }
    size_t BytesToRead() const; // memory used by what has arrived and isn't read yet
    size_t BytesToSend() const; // memory used by what the peer hasn't acknowledged yet
    uint32_t WndUnused() const { return RecvQueue.size() < RecvWnd ? RecvWnd - uint32_t(RecvQueue.size()) : 0; }

    static int32_t TimeDiff(uint32_t later, uint32_t earlier) { return int32_t(later - earlier); }
    static uint64_t Bound(uint64_t lo, uint64_t x, uint64_t hi) { return std::min(std::max(lo, x), hi); }

    // Numbers of a segment's header, lowest byte first. Each function returns how many bytes it appended or read.
    static size_t Encode8u(std::string& bytes, uint8_t value);
    static size_t Encode16u(std::string& bytes, uint16_t value);
    static size_t Encode32u(std::string& bytes, uint32_t value);
    static size_t Encode64u(std::string& bytes, uint64_t value);
    static size_t EncodeSegment(std::string& bytes, const Segment& segment); // the segment's header, without its data
    static size_t Decode8u(std::string_view bytes, size_t offset, uint32_t& value);
    static size_t Decode16u(std::string_view bytes, size_t offset, uint32_t& value);
    static size_t Decode32u(std::string_view bytes, size_t offset, uint32_t& value);
    static size_t Decode64u(std::string_view bytes, size_t offset, uint64_t& value);

    uint64_t Conv;
    uint32_t Mtu = IKCP_MTU_DEF, Mss = IKCP_MSS_DEF; // the maximum size of a datagram, and of a segment's data
    // Serial numbers: the first unacknowledged one, the next to send, the next to receive.
    uint32_t SendUna = 0, SendNext = 0, RecvNext = 0;
    uint32_t Ssthresh = IKCP_THRESH_INIT; // the "slow start" threshold: from there on `Cwnd` grows slowly

    // The round trip in milliseconds: how much it varies, its smoothed length, and what follows from both: the time
    // after which a segment counts as lost (`rto`) and its minimum.
    uint32_t Rx_rttval = 0, Rx_srtt = 0, Rx_rto = IKCP_RTO_DEF, Rx_minrto = IKCP_RTO_MIN;

    // Windows, in segments: what we send at once and have room for, what the peer has room for, and what the network
    // seems to bear (`Cwnd`); `Incr` is the same in bytes.
    uint32_t SendWnd = IKCP_WND_SND, RecvWnd = IKCP_WND_RCV, Rwnd = IKCP_WND_RCV;
    uint32_t Cwnd = 0, Incr = 0;
    uint32_t Probe = 0;                  // what to ask or tell about windows, IKCP_ASK_...
    uint32_t TsProbe = 0, ProbeWait = 0; // while the peer has no room: when to ask next, and after how long

    uint32_t Current = 0, Interval = IKCP_INTERVAL, TsFlush = IKCP_INTERVAL; // now, and when the next flush is due
    uint32_t Xmit = 0; // segments sent again because they weren't acknowledged in time
    uint32_t NoDelay_ = 0, Updated = 0;
    int FastResend = 0; // a segment counts as lost after so many acknowledgements of later ones; 0 for never
    int NoCongestionControl = 0;
    // The most data segments that one flush may send. A server sets it for a peer that reads one datagram per frame.
    uint32_t Burst = UINT32_MAX;
    // How often a segment is sent to a silent peer. After that it waits until the peer sends something, which allows
    // one more try; once a second, a datagram without data asks for that. Servers set it: otherwise datagrams with a
    // forged address could flood somebody else with answers.
    uint32_t MostSends = UINT32_MAX;
    // Acknowledgements of segments sent longer ago aren't measured as round trips. Servers set it: otherwise a forged
    // one, or one from a client that has slept, would make them wait a minute before sending anything again.
    int32_t LongestTrip = INT32_MAX;

private:
    void Acknowledge(uint32_t sn);
    void RemoveBelow(uint32_t una);
    void FindSendUna() { SendUna = SendBuff.empty() ? SendNext : SendBuff.front().sn; }
    void MeasureRoundTrip(uint32_t rtt);
    void Insert(Segment segment);
    void Deliver();
    void WakeResting();
    void AskAfter(Segment& resting);
    void GrowWindow();
    void ProbeWindow();
    void Append(const Segment& segment, bool full);
    void SendBatch();

    // The steps of a flush.
    struct Losses {
        bool timedOut = false, overtaken = false;
    };
    void SendAnswers();
    void FillWindow();
    Losses SendData();
    void ShrinkWindow(Losses losses);
    uint32_t FastResendLimit() const { return FastResend > 0 ? uint32_t(FastResend) : UINT32_MAX; }

    std::vector<Segment> SendQueue, SendBuff;           // not yet sent; sent and unacknowledged
    std::vector<Segment> RecvQueue, RecvBuff;           // ready for the reader; out of order
    std::vector<std::pair<uint32_t, uint32_t>> AckList; // number and time stamp of what to acknowledge
    std::string Buffer;                                 // the datagram being built
    OutputCallback Output;
};

} // namespace Tolvan::W5::Core
