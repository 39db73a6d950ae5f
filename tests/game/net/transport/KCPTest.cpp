#include "game/net/transport/KCP.h"

#include "game/net/transport/Bytes.h"

#include <gtest/gtest.h>
#include <map>
#include <random>

using Tolvan::W5::Core::KCP;
using Tolvan::W5::Net::Get;
using Tolvan::W5::Net::Put;

namespace {

// Two ends and the datagrams between them, on a clock that the test steps.
struct Link {
    std::vector<std::string> fromA, fromB;
    KCP a{7, [this](std::string_view d) { fromA.emplace_back(d); }};
    KCP b{7, [this](std::string_view d) { fromB.emplace_back(d); }};

    Link() {
        for (KCP* end : {&a, &b}) {
            end->NoDelay(1, 200, 2, 1);
            end->WndSize(32, 256);
        }
    }
};

std::string Header(uint64_t conv, uint8_t cmd, uint32_t sn, uint32_t una, uint16_t wnd, uint32_t len, uint8_t frg = 0) {
    std::string s;
    Put(s, conv), Put(s, cmd), Put(s, frg), Put(s, wnd), Put(s, uint32_t(0)), Put(s, sn), Put(s, una), Put(s, len);
    return s;
}

std::string Received(KCP& kcp) {
    std::string message;
    return kcp.Recv(message) < 0 ? "none" : message;
}

} // namespace

TEST(KCP, CutsMessagesIntoSegmentsThatFillTheirDatagrams) {
    struct {
        size_t size;
        std::vector<size_t> datagrams;
    } cases[] = {{1, {29}}, {1372, {1400}}, {1373, {1400, 29}}, {2744, {1400, 1400}}};
    for (auto& [size, datagrams] : cases) {
        Link link;
        std::string message(size, 'x');
        message.back() = 'y';
        ASSERT_EQ(link.a.Send(message), 0);
        link.a.Update(0);
        std::vector<size_t> sizes;
        for (auto& d : link.fromA) {
            sizes.push_back(d.size());
            EXPECT_EQ(link.b.Input(d), 0);
        }
        EXPECT_EQ(sizes, datagrams);
        EXPECT_EQ(link.b.PeekSize(), int(size));
        EXPECT_EQ(Received(link.b), message);
        EXPECT_EQ(link.b.PeekSize(), -1);
    }
    Link link;
    EXPECT_EQ(link.a.Send(""), -1);
    EXPECT_EQ(link.a.Send(std::string(255 * 1372, 'x')), 0);
    EXPECT_EQ(link.a.Send(std::string(255 * 1372 + 1, 'x')), -2);
    EXPECT_EQ(link.a.WaitSnd(), 255);

    Link halves; // two that would fill a datagram exactly travel separately
    halves.a.Send(std::string(686, 'x')), halves.a.Send(std::string(686, 'x'));
    halves.a.Update(0);
    EXPECT_EQ(halves.fromA.size(), 2u);
}

TEST(KCP, AcknowledgementsShareADatagram) {
    Link link;
    link.b.Update(0);
    for (uint32_t sn = 0; sn < 51; ++sn) link.b.Input(Header(7, 81, sn, 0, 32, 1) + "x");
    link.b.Update(199);
    EXPECT_TRUE(link.fromB.empty()); // they wait for the next flush
    link.b.Update(200);
    ASSERT_EQ(link.fromB.size(), 2u);
    EXPECT_EQ(link.fromB[0].size(), 1400u);
    EXPECT_EQ(link.fromB[1].size(), 28u);
}

TEST(KCP, RefusesWhatIsNotItsOwn) {
    Link link;
    EXPECT_EQ(link.a.Input("short"), 0);
    EXPECT_EQ(link.a.Input(Header(8, 81, 0, 0, 32, 0)), -1);
    EXPECT_EQ(link.a.Input(Header(7, 81, 0, 0, 32, 5) + "four"), -2);
    EXPECT_EQ(link.a.Input(Header(7, 81, 0, 0, 32, 0xffffffff)), -2);
    EXPECT_EQ(link.a.Input(Header(7, 85, 0, 0, 32, 0)), -3);
    EXPECT_EQ(link.a.Input(Header(7, 81, 0, 0, 32, 2) + "ok" + Header(9, 81, 1, 0, 32, 0)), -1);
    EXPECT_EQ(Received(link.a), "ok"); // what came before the bad segment counts
}

TEST(KCP, SendsAgainWhatLaterSegmentsOvertook) {
    Link link;
    for (char c : {'0', '1', '2'}) link.a.Send(std::string(1000, c));
    link.a.Update(0);
    ASSERT_EQ(link.fromA.size(), 3u);
    link.a.Rx_rto = 5000; // the timer is not what sends it
    link.fromA.clear();
    link.a.Input(Header(7, 82, 1, 0, 256, 0));
    link.a.Flush();
    EXPECT_TRUE(link.fromA.empty());
    link.a.Input(Header(7, 82, 2, 0, 256, 0));
    link.a.Flush();
    ASSERT_EQ(link.fromA.size(), 1u);
    EXPECT_EQ(Get<uint32_t>(link.fromA[0], 16), 0u);
}

TEST(KCP, AsksForAClosedWindowEverMoreRarely) {
    Link link;
    std::vector<double> asked;
    uint32_t start = 0u - 20000; // the clock wraps on the way
    link.a.Update(start);
    link.a.Input(Header(7, 84, 0, 0, 0, 0));
    EXPECT_TRUE(link.a.IsIdle()); // or thousands of closed windows would keep a server busy
    link.a.Send("x");
    EXPECT_FALSE(link.a.IsIdle());
    for (uint32_t t = 0; t < 600000; t += 50) {
        link.a.Update(start + t);
        for (auto& d : link.fromA)
            if (d[8] == 83) asked.push_back(t / 1000.0);
        link.fromA.clear();
    }
    ASSERT_GE(asked.size(), 8u);
    EXPECT_NEAR(asked[0], 7.2, 0.21); // after the flush that first saw it closed
    EXPECT_NEAR(asked[1] - asked[0], 10.5, 0.2);
    EXPECT_NEAR(asked[2] - asked[1], 15.75, 0.2);
    EXPECT_NEAR(asked.back() - asked[asked.size() - 2], 120, 0.2);

    link.b.Update(0);
    link.b.Input(Header(7, 83, 0, 0, 32, 0));
    link.b.Update(200);
    ASSERT_EQ(link.fromB.size(), 1u);
    EXPECT_EQ(link.fromB[0][8], 84);
    EXPECT_EQ(Get<uint16_t>(link.fromB[0], 10), 256);
}

TEST(KCP, GoesOnAfterTheClockJumped) {
    Link link;
    link.a.Update(1000);
    link.a.Send("x");
    link.a.Update(21100);
    EXPECT_EQ(link.fromA.size(), 1u);
    link.a.Send("y");
    link.a.Update(21299);
    EXPECT_EQ(link.fromA.size(), 1u);
    link.a.Update(21300);
    EXPECT_EQ(link.fromA.size(), 2u);
}

TEST(KCP, WhoeverOnlyListensHearsWhatTheyHaveMissedOnceTheLineIsBack) {
    Link link;
    link.a.MostSends = 5;
    link.a.Send(std::string(1000, 'x'));
    size_t lost = 0;
    for (uint32_t now = 0; now < 62'000; now += 20) {
        link.a.Update(now), link.b.Update(now);
        for (auto& datagram : std::exchange(link.fromA, {}))
            now < 60'000 ? void(lost += datagram.size()) : void(link.b.Input(datagram));
        for (auto& datagram : std::exchange(link.fromB, {})) link.a.Input(datagram);
    }
    EXPECT_EQ(Received(link.b).size(), 1000u);
    EXPECT_LT(lost, 7000u); // hardly more than five times the message, as its address may be forged
}

// ---- a bad line: 100 ms there and back, a tenth of the datagrams lost, some doubled, some late

namespace {

class BadLine {
public:
    BadLine() {
        client.NoDelay(1, 200, 2, 1), client.WndSize(32, 256);
        server.NoDelay(1, 17, 2, 1), server.WndSize(32, 256);
    }
    // One frame of the client, which takes one datagram and gets one message at most; the server never sleeps.
    bool Frame(std::string& message) {
        if (auto at = toClient_.begin(); at != toClient_.end() && at->first <= now) {
            client.Input(at->second);
            toClient_.erase(at);
        }
        client.Update(now);
        message.clear();
        bool any = client.Recv(message) >= 0;
        for (int ms = 0; ms < 16; ++ms, ++now) {
            for (; !toServer_.empty() && toServer_.begin()->first <= now; toServer_.erase(toServer_.begin()))
                server.Input(toServer_.begin()->second);
            server.Update(now);
            std::string heard;
            if (server.WaitSnd() >= 64 || server.Recv(heard) < 0) continue;
            onServer(heard);
            server.Flush();
        }
        return any;
    }

    std::function<void(const std::string&)> onServer;
    uint32_t now = 0;
    double shuffled = 0;
    KCP client{7, [this](std::string_view d) { Carry(toServer_, d); }};
    KCP server{7, [this](std::string_view d) { Carry(toClient_, d); }};
    std::mt19937 random{1};

private:
    double Chance() { return double(random()) / double(UINT32_MAX); }
    void Carry(std::multimap<uint32_t, std::string>& to, std::string_view datagram) {
        if (Chance() < 0.1) return;
        uint32_t late = Chance() < shuffled ? random() % 300 : 0;
        to.emplace(now + 50 + late, datagram);
        if (Chance() < shuffled) to.emplace(now + 50 + random() % 300, datagram);
    }
    std::multimap<uint32_t, std::string> toServer_, toClient_;
};

} // namespace

TEST(KCP, AnswersStayQuickOnABadLine) {
    BadLine line;
    line.onServer = [&](const std::string& question) { line.server.Send("answer " + question); };
    std::vector<uint32_t> waits;
    std::string answer;
    for (int i = 0; i < 20000; ++i) {
        for (uint32_t idle = line.random() % 30; idle > 0; --idle) ASSERT_FALSE(line.Frame(answer));
        uint32_t sent = line.now;
        line.client.Send(std::to_string(i));
        uint32_t heard = sent;
        while (!line.Frame(answer)) heard = line.now;
        ASSERT_EQ(answer, "answer " + std::to_string(i));
        waits.push_back(heard - sent);
    }
    std::ranges::nth_element(waits, waits.begin() + 10000);
    EXPECT_LE(waits[10000], 250u); // two and a half round trips
    RecordProperty("median_ms", int(waits[10000]));
}

TEST(KCP, NothingIsLostDoubledOrReordered) {
    BadLine line;
    line.shuffled = 0.1;
    constexpr int count = 100000;
    int asked = 0, heard = 0, answered = 0;
    auto text = [](int i) { return std::to_string(i) + std::string(size_t(i % 50 ? i % 50 : 3000), '.'); };
    line.onServer = [&](const std::string& question) {
        EXPECT_EQ(question, text(heard++));
        line.server.Send(question);
    };
    std::string answer;
    while (answered < count) {
        ASSERT_LT(line.now, 100'000'000u);
        while (asked < count && line.client.WaitSnd() < 64) ASSERT_EQ(line.client.Send(text(asked++)), 0);
        if (line.Frame(answer)) ASSERT_EQ(answer, text(answered++));
    }
    for (int i = 0; i < 1000; ++i) ASSERT_FALSE(line.Frame(answer));
    EXPECT_EQ(heard, count);
    EXPECT_EQ(line.client.WaitSnd() + line.server.WaitSnd(), 0);
}
