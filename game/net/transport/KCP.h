// A reliable, ordered channel of whole messages over datagrams that may be lost, doubled or reordered. It knows no
// socket and no clock: the caller hands it every datagram that arrives (`Input`), steps its clock (`Update`), takes the
// messages that are complete (`Recv`) and sends what it puts out. Both ends of a session use it, the server's on a
// thread of its own; so scripts cannot replace its methods.
//
// A message travels in segments of up to 1372 bytes. Each is acknowledged by its number and also by `una`, below which
// everything has arrived. What is not acknowledged in time, or is overtaken by later ones, is sent again.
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
    // Its header, in the protocol's short names.
    uint64_t conv = 0; // the conversation, one for each session
    uint32_t cmd = 0;  // the command: what it is, one of IKCP_CMD_...
    uint32_t frg = 0;  // the fragment: how many segments of its message follow
    uint32_t wnd = 0;  // the window: how many segments its sender has room for
    uint32_t ts = 0;   // the time stamp: when it was sent; its acknowledgement brings that back
    uint32_t sn = 0;   // the serial number
    uint32_t una = 0;  // unacknowledged: its sender has got everything below this number

    // What only its sender knows.
    uint32_t resendts = 0, rto = 0; // when it is sent again, and how long after the last time
    uint32_t fastack = 0, xmit = 0; // acknowledgements of later ones; how often it was sent
    std::string data;
};

class KCP {
public:
    static constexpr uint32_t IKCP_RTO_NDL = 30, IKCP_RTO_MIN = 100, IKCP_RTO_DEF = 200, IKCP_RTO_MAX = 60000;
    // Data, an acknowledgement, "how large is your window?" and "so large is mine".
    static constexpr uint32_t IKCP_CMD_PUSH = 81, IKCP_CMD_ACK = 82, IKCP_CMD_WASK = 83, IKCP_CMD_WINS = 84;
    static constexpr uint32_t IKCP_ASK_SEND = 1, IKCP_ASK_TELL = 2; // in Probe: the last two are to be sent
    static constexpr uint32_t IKCP_WND_SND = 32, IKCP_WND_RCV = 32;
    static constexpr uint32_t IKCP_MTU_DEF = 1400, IKCP_OVERHEAD = 28, IKCP_MSS_DEF = IKCP_MTU_DEF - IKCP_OVERHEAD;
    static constexpr uint32_t IKCP_INTERVAL = 100, IKCP_THRESH_INIT = 2, IKCP_THRESH_MIN = 2;
    static constexpr uint32_t IKCP_PROBE_INIT = 7000, IKCP_PROBE_LIMIT = 120000;
    static constexpr uint32_t IKCP_ACK_FAST = 3, IKCP_DEADLINK = 10; // of the protocol; neither end applies them

    using OutputCallback = std::function<void(std::string_view datagram)>;

    KCP(uint64_t conversation, OutputCallback output) : Conv(conversation), Output(std::move(output)) {}

    // Settings; a negative interval, resend or nc leaves its value alone. The windows count segments, at least 32.
    int NoDelay(int nodelay, int interval, int resend, int nc);
    int WndSize(int send, int receive);
    void LimitDatagrams(uint32_t bytes); // that it puts out; before the first message

    // Queues one message: 0, -1 for an empty one, -2 for one of more than 255 segments.
    int Send(std::string_view message);
    // Takes a datagram: 0, or -1 for another conversation, -2 for a wrong length, -3 for an unknown command.
    int Input(std::string_view datagram);
    // Milliseconds of any origin; they may wrap. Sends what is due when a flush interval is over.
    void Update(uint32_t current);
    void Flush();

    int PeekSize() const;           // of the next complete message; -1 when there is none
    int Recv(std::string& message); // appends it and returns its size; -1 or -2 when there is none

    int WaitSnd() const { return int(SendBuff.size() + SendQueue.size()); }
    // Whether there is nothing to flush until something new is sent or has come. A closed window matters only then.
    bool IsIdle() const { return WaitSnd() == 0 && AckList.empty() && Probe == 0; }
    size_t BytesToRead() const; // of memory that is taken by what has arrived and is not yet read
    size_t BytesToSend() const; // of memory that is taken by what the peer has not yet acknowledged
    uint32_t WndUnused() const { return RecvQueue.size() < RecvWnd ? RecvWnd - uint32_t(RecvQueue.size()) : 0; }

    static int32_t TimeDiff(uint32_t later, uint32_t earlier) { return int32_t(later - earlier); }
    static uint64_t Bound(uint64_t lo, uint64_t x, uint64_t hi) { return std::min(std::max(lo, x), hi); }

    // The numbers of a segment's header, the lowest byte first. Each answers how many bytes it has appended or read.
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
    uint32_t Mtu = IKCP_MTU_DEF, Mss = IKCP_MSS_DEF; // the most bytes of a datagram, and of a segment's data
    // Serial numbers: the first that isn't acknowledged, the next to be sent, the next for the reader.
    uint32_t SendUna = 0, SendNext = 0, RecvNext = 0;
    uint32_t Ssthresh = IKCP_THRESH_INIT; // the "slow start" threshold: from there on `Cwnd` grows slowly

    // The round trip in milliseconds: how much it varies, its smoothed length, and what follows from both: the time
    // after which a segment counts as lost (`rto`) and the least that this can be.
    uint32_t Rx_rttval = 0, Rx_srtt = 0, Rx_rto = IKCP_RTO_DEF, Rx_minrto = IKCP_RTO_MIN;

    // Windows, in segments: what we send at once and have room for, what the peer has room for, and what the network
    // seems to bear (`Cwnd`); `Incr` is the same in bytes.
    uint32_t SendWnd = IKCP_WND_SND, RecvWnd = IKCP_WND_RCV, Rwnd = IKCP_WND_RCV;
    uint32_t Cwnd = 0, Incr = 0;
    uint32_t Probe = 0;                  // what to ask or tell about windows, IKCP_ASK_...
    uint32_t TsProbe = 0, ProbeWait = 0; // while the peer has no room: when to ask next, and after how long

    uint32_t Current = 0, Interval = IKCP_INTERVAL, TsFlush = IKCP_INTERVAL; // now, and when the next flush is due
    uint32_t Xmit = 0; // segments sent again because their time ran out
    uint32_t NoDelay_ = 0, Updated = 0;
    int FastResend = 0; // so many acknowledgements of later segments make one count as lost; 0 for never
    int NoCongestionControl = 0;
    // The most data segments that one flush may send. A server sets it for a peer that reads one datagram a frame.
    uint32_t Burst = UINT32_MAX;
    // How often a segment is sent to a peer that is silent. It then rests until the peer speaks, which gives it another
    // try; once a second, a datagram without data asks for that. A server sets it, since whoever forges an address
    // would have the answers poured over somebody else.
    uint32_t MostSends = UINT32_MAX;
    // Acknowledgements of what was sent longer ago don't count as a round trip. A server sets it, since one that is
    // forged, or comes from a client that has slept, would have it wait a minute before it sends anything again.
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
    std::string Buffer;                                 // the datagram in the making
    OutputCallback Output;
};

} // namespace Tolvan::W5::Core
