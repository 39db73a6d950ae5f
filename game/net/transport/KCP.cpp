#include "game/net/transport/KCP.h"

#include "game/net/transport/Bytes.h"

#include <algorithm>
#include <iterator>

namespace Tolvan::W5::Core {

static bool Before(uint32_t a, uint32_t b) { return KCP::TimeDiff(a, b) < 0; }

template <class T> static size_t Encode(std::string& bytes, T value) {
    Net::Put(bytes, value);
    return sizeof value;
}
size_t KCP::Encode8u(std::string& bytes, uint8_t value) { return Encode(bytes, value); }
size_t KCP::Encode16u(std::string& bytes, uint16_t value) { return Encode(bytes, value); }
size_t KCP::Encode32u(std::string& bytes, uint32_t value) { return Encode(bytes, value); }
size_t KCP::Encode64u(std::string& bytes, uint64_t value) { return Encode(bytes, value); }

size_t KCP::EncodeSegment(std::string& bytes, const Segment& segment) {
    Encode64u(bytes, segment.conv);
    Encode8u(bytes, uint8_t(segment.cmd));
    Encode8u(bytes, uint8_t(segment.frg));
    Encode16u(bytes, uint16_t(std::min(segment.wnd, 0xffffu)));
    for (uint32_t number : {segment.ts, segment.sn, segment.una, uint32_t(segment.data.size())})
        Encode32u(bytes, number);
    return IKCP_OVERHEAD;
}

template <class T> static size_t Decode(std::string_view bytes, size_t offset, auto& value) {
    value = Net::Get<T>(bytes, offset);
    return sizeof(T);
}
size_t KCP::Decode8u(std::string_view bytes, size_t offset, uint32_t& value) {
    return Decode<uint8_t>(bytes, offset, value);
}
size_t KCP::Decode16u(std::string_view bytes, size_t offset, uint32_t& value) {
    return Decode<uint16_t>(bytes, offset, value);
}
size_t KCP::Decode32u(std::string_view bytes, size_t offset, uint32_t& value) {
    return Decode<uint32_t>(bytes, offset, value);
}
size_t KCP::Decode64u(std::string_view bytes, size_t offset, uint64_t& value) {
    return Decode<uint64_t>(bytes, offset, value);
}

int KCP::NoDelay(int nodelay, int interval, int resend, int nc) {
    if (nodelay >= 1) {
        NoDelay_ = uint32_t(nodelay);
        Rx_minrto = IKCP_RTO_NDL;
    }
    if (interval >= 0) Interval = uint32_t(std::clamp(interval, 10, 5000));
    if (resend >= 0) FastResend = resend;
    if (nc >= 0) NoCongestionControl = nc;
    return 0;
}

int KCP::WndSize(int send, int receive) {
    SendWnd = std::max(uint32_t(std::max(send, 0)), IKCP_WND_SND);
    RecvWnd = std::max(uint32_t(std::max(receive, 0)), IKCP_WND_RCV);
    return 0;
}

void KCP::LimitDatagrams(uint32_t bytes) {
    Mtu = bytes;
    Mss = bytes - IKCP_OVERHEAD;
}

int KCP::Send(std::string_view message) {
    if (message.empty()) return -1;
    size_t count = (message.size() + Mss - 1) / Mss;
    if (count > 255) return -2;
    for (size_t i = 0; i < count; ++i) {
        Segment& segment = SendQueue.emplace_back();
        segment.data = message.substr(i * Mss, Mss);
        segment.frg = uint32_t(count - 1 - i);
    }
    return 0;
}

static size_t BytesOf(const std::vector<Segment>& segments) {
    size_t bytes = segments.capacity() * sizeof(Segment);
    for (const Segment& segment : segments) bytes += segment.data.size();
    return bytes;
}

size_t KCP::BytesToRead() const { return BytesOf(RecvQueue) + BytesOf(RecvBuff); }
size_t KCP::BytesToSend() const { return BytesOf(SendQueue) + BytesOf(SendBuff); }

int KCP::PeekSize() const {
    if (RecvQueue.empty() || RecvQueue.size() <= RecvQueue.front().frg) return -1;
    size_t size = 0;
    for (const Segment& segment : RecvQueue) {
        size += segment.data.size();
        if (segment.frg == 0) return int(size);
    }
    return -1;
}

int KCP::Recv(std::string& message) {
    if (RecvQueue.empty()) return -1;
    int size = PeekSize();
    if (size < 0) return -2;
    bool full = RecvQueue.size() >= RecvWnd;
    auto end = RecvQueue.begin();
    for (bool last = false; !last; ++end) {
        message += end->data;
        last = end->frg == 0;
    }
    RecvQueue.erase(RecvQueue.begin(), end);
    Deliver();
    if (full && RecvQueue.size() < RecvWnd) Probe |= IKCP_ASK_TELL;
    return size;
}

// Passes the segments that are next in order on to the reader.
void KCP::Deliver() {
    auto end = RecvBuff.begin();
    while (end != RecvBuff.end() && end->sn == RecvNext && RecvQueue.size() < RecvWnd) {
        RecvQueue.push_back(std::move(*end++));
        ++RecvNext;
    }
    RecvBuff.erase(RecvBuff.begin(), end);
}

void KCP::Insert(Segment segment) {
    if (!Before(segment.sn, RecvNext + RecvWnd) || Before(segment.sn, RecvNext)) return;
    auto at = RecvBuff.end();
    while (at != RecvBuff.begin() && Before(segment.sn, std::prev(at)->sn)) --at;
    if (at != RecvBuff.begin() && std::prev(at)->sn == segment.sn) return;
    RecvBuff.insert(at, std::move(segment));
    Deliver();
}

void KCP::RemoveBelow(uint32_t una) {
    auto end = SendBuff.begin();
    while (end != SendBuff.end() && Before(end->sn, una)) ++end;
    SendBuff.erase(SendBuff.begin(), end);
}

// Every acknowledgement counts once against each earlier segment that is still waiting for its own.
void KCP::Acknowledge(uint32_t sn) {
    if (Before(sn, SendUna) || !Before(sn, SendNext)) return;
    for (auto at = SendBuff.begin(); at != SendBuff.end() && !Before(sn, at->sn); ++at) {
        if (at->sn == sn) {
            SendBuff.erase(at);
            return;
        }
        ++at->fastack;
    }
}

void KCP::MeasureRoundTrip(uint32_t rtt) {
    if (Rx_srtt == 0) {
        Rx_srtt = rtt;
        Rx_rttval = rtt / 2;
    } else {
        uint32_t delta = rtt > Rx_srtt ? rtt - Rx_srtt : Rx_srtt - rtt;
        Rx_rttval = uint32_t((3ull * Rx_rttval + delta) / 4);
        Rx_srtt = std::max(1u, uint32_t((7ull * Rx_srtt + rtt) / 8));
    }
    uint64_t rto = uint64_t(Rx_srtt) + std::max<uint64_t>(1, 4ull * Rx_rttval);
    Rx_rto = uint32_t(Bound(Rx_minrto, rto, IKCP_RTO_MAX));
}

int KCP::Input(std::string_view datagram) {
    if (datagram.size() < IKCP_OVERHEAD) return 0;
    const uint32_t unaBefore = SendUna;
    while (datagram.size() >= IKCP_OVERHEAD) {
        Segment segment;
        uint32_t length = 0;
        size_t at = Decode64u(datagram, 0, segment.conv);
        at += Decode8u(datagram, at, segment.cmd);
        at += Decode8u(datagram, at, segment.frg);
        at += Decode16u(datagram, at, segment.wnd);
        for (uint32_t* number : {&segment.ts, &segment.sn, &segment.una, &length})
            at += Decode32u(datagram, at, *number);
        datagram.remove_prefix(IKCP_OVERHEAD);
        if (segment.conv != Conv) return -1;
        if (length > datagram.size()) return -2;
        if (segment.cmd < IKCP_CMD_PUSH || segment.cmd > IKCP_CMD_WINS) return -3;

        Rwnd = segment.wnd;
        RemoveBelow(segment.una);
        FindSendUna();
        if (segment.cmd == IKCP_CMD_ACK) {
            const int32_t trip = TimeDiff(Current, segment.ts);
            if (trip >= 0 && trip <= LongestTrip) MeasureRoundTrip(uint32_t(trip));
            Acknowledge(segment.sn);
            FindSendUna();
        } else if (segment.cmd == IKCP_CMD_PUSH && Before(segment.sn, RecvNext + RecvWnd)) {
            AckList.emplace_back(segment.sn, segment.ts);
            if (!Before(segment.sn, RecvNext)) {
                segment.data = datagram.substr(0, length);
                Insert(std::move(segment));
            }
        } else if (segment.cmd == IKCP_CMD_WASK) {
            Probe |= IKCP_ASK_TELL;
        }
        datagram.remove_prefix(length);
    }
    WakeResting();
    if (Before(unaBefore, SendUna) && Cwnd < Rwnd) GrowWindow();
    return 0;
}

void KCP::WakeResting() {
    for (Segment& segment : SendBuff)
        if (segment.xmit >= MostSends) {
            segment.xmit = MostSends - 1;
            segment.resendts = segment.ts + Rx_rto; // its acknowledgement may be on its way
        }
}

void KCP::GrowWindow() {
    if (Cwnd < Ssthresh) {
        ++Cwnd;
        Incr += Mss;
    } else {
        Incr = std::max(Incr, Mss);
        Incr += Mss * Mss / Incr + Mss / 16;
        if ((Cwnd + 1) * Mss <= Incr) ++Cwnd;
    }
    if (Cwnd > Rwnd) {
        Cwnd = Rwnd;
        Incr = Rwnd * Mss;
    }
}

void KCP::Update(uint32_t current) {
    Current = current;
    if (!Updated) {
        Updated = 1;
        TsFlush = current;
    }
    int32_t late = TimeDiff(current, TsFlush);
    if (late >= 10000 || late < -10000) {
        TsFlush = current;
        late = 0;
    }
    if (late < 0) return;
    TsFlush += Interval;
    if (TimeDiff(current, TsFlush) >= 0) TsFlush = current + Interval;
    Flush();
}

void KCP::SendBatch() {
    if (Buffer.empty()) return;
    Output(Buffer);
    Buffer.clear();
}

void KCP::Append(const Segment& segment, bool full) {
    if (full) SendBatch();
    EncodeSegment(Buffer, segment);
    Buffer += segment.data;
}

// While the peer's window is closed, asks for it after 7 s and then less and less often.
void KCP::ProbeWindow() {
    if (Rwnd != 0) {
        TsProbe = ProbeWait = 0;
    } else if (ProbeWait == 0) {
        ProbeWait = IKCP_PROBE_INIT;
        TsProbe = Current + ProbeWait;
    } else if (TimeDiff(Current, TsProbe) >= 0) {
        ProbeWait = std::max(ProbeWait, IKCP_PROBE_INIT);
        ProbeWait = std::min(ProbeWait + ProbeWait / 2, IKCP_PROBE_LIMIT);
        TsProbe = Current + ProbeWait;
        Probe |= IKCP_ASK_SEND;
    }
}

void KCP::Flush() {
    if (!Updated) return;
    Buffer.reserve((IKCP_MTU_DEF + IKCP_OVERHEAD) * 3);
    SendAnswers();
    FillWindow();
    const Losses losses = SendData();
    SendBatch();
    ShrinkWindow(losses);
}

// Acknowledges what has arrived, and asks for the peer's window or reports ours if that is due.
void KCP::SendAnswers() {
    Segment answer; // without data
    answer.conv = Conv;
    answer.wnd = WndUnused();
    answer.una = RecvNext;
    auto put = [&](uint32_t cmd) {
        answer.cmd = cmd;
        Append(answer, Buffer.size() + IKCP_OVERHEAD > Mtu);
    };
    for (auto [sn, ts] : AckList) {
        answer.sn = sn;
        answer.ts = ts;
        put(IKCP_CMD_ACK);
    }
    AckList.clear();
    answer.sn = answer.ts = 0;

    ProbeWindow();
    if (Probe & IKCP_ASK_SEND) put(IKCP_CMD_WASK);
    if (Probe & IKCP_ASK_TELL) put(IKCP_CMD_WINS);
    Probe = 0;
}

// Numbers the next segments in the queue, as many as may be in flight.
void KCP::FillWindow() {
    uint32_t window = std::min(SendWnd, Rwnd);
    if (!NoCongestionControl) window = std::min(window, Cwnd);
    auto next = SendQueue.begin();
    for (; next != SendQueue.end() && Before(SendNext, SendUna + window); ++next) {
        next->conv = Conv;
        next->cmd = IKCP_CMD_PUSH;
        next->sn = SendNext++;
        SendBuff.push_back(std::move(*next));
    }
    SendQueue.erase(SendQueue.begin(), next);
}

// Asks a silent peer for its window, once a second: segments that were sent too often wait until the peer sends
// something, which a peer that only listens wouldn't do by itself.
void KCP::AskAfter(Segment& resting) {
    constexpr uint32_t every = 1000;
    if (&resting != &SendBuff.front() || TimeDiff(Current, resting.resendts) < 0) return;
    resting.resendts = Current + every;
    Probe |= IKCP_ASK_SEND;
}

// Sends new segments, and resends those that seem lost: timed out, or overtaken by later ones.
KCP::Losses KCP::SendData() {
    const uint32_t patience = NoDelay_ ? 0 : Rx_rto / 8, window = WndUnused();
    Losses losses;
    uint32_t sent = 0;
    for (Segment& segment : SendBuff) {
        if (sent == Burst) break;
        if (segment.xmit >= MostSends) {
            AskAfter(segment);
            continue;
        }
        if (segment.xmit == 0) {
            segment.rto = Rx_rto;
            segment.resendts = Current + segment.rto + patience;
        } else if (TimeDiff(Current, segment.resendts) >= 0) {
            ++Xmit;
            segment.rto = std::min(segment.rto + (NoDelay_ ? Rx_rto / 2 : Rx_rto), uint32_t(INT32_MAX));
            segment.resendts = Current + segment.rto;
            losses.timedOut = true;
        } else if (segment.fastack >= FastResendLimit()) {
            segment.fastack = 0;
            segment.resendts = Current + segment.rto;
            losses.overtaken = true;
        } else {
            continue;
        }
        ++segment.xmit;
        ++sent;
        // The last attempts are for a line that is down for some seconds.
        if (segment.xmit + 2 == MostSends) segment.resendts = Current + std::max(segment.rto, 1000u);
        if (segment.xmit + 1 == MostSends) segment.resendts = Current + std::max(segment.rto, 4000u);
        segment.ts = Current;
        segment.wnd = window;
        segment.una = RecvNext;
        Append(segment, Buffer.size() + IKCP_OVERHEAD + segment.data.size() >= Mtu);
    }
    return losses;
}

// A loss means that the network can take less. The window shrinks to about half if later segments have overtaken one,
// and to a single segment after a time-out.
void KCP::ShrinkWindow(Losses losses) {
    if (losses.overtaken) {
        Ssthresh = std::max((SendNext - SendUna) / 2, IKCP_THRESH_MIN);
        Cwnd = Ssthresh + FastResendLimit();
        Incr = Cwnd * Mss;
    }
    if (losses.timedOut) {
        Ssthresh = std::max(Cwnd / 2, IKCP_THRESH_MIN);
        Cwnd = 1;
        Incr = Mss;
    }
    if (Cwnd == 0) {
        Cwnd = 1;
        Incr = Mss;
    }
}

} // namespace Tolvan::W5::Core
