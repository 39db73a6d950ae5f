#include "engine/io/WebRequest.h"

#include "engine/io/Files.h"
#include "engine/io/MainQueue.h"
#include <arpa/inet.h>
#include <chrono>
#include <gtest/gtest.h>
#include <httplib.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

using namespace engine;

namespace {

struct Server {
    httplib::Server http;
    int port = 0;
    std::thread thread;

    Server() {
        http.Get("/text", [](auto&, auto& reply) {
            reply.set_header("Date", "Tue, 02 Jan 2024 03:04:05 GMT");
            reply.set_content("hello", "text/plain");
        });
        http.Get("/empty", [](auto&, auto& reply) { reply.status = 204; });
        http.Get("/slow", [](auto&, auto& reply) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1500));
            reply.set_content("late", "text/plain");
        });
        http.Get("/drips", [](auto&, auto& reply) {
            reply.set_chunked_content_provider("text/plain", [](size_t at, httplib::DataSink& sink) {
                std::this_thread::sleep_for(std::chrono::milliseconds(400));
                if (at == 4) sink.done();
                return at == 4 || sink.write("x", 1);
            });
        });
        http.Get("/loop", [](auto&, auto& reply) { reply.set_redirect("/loop"); });
        http.Get("/moved", [](auto&, auto& reply) { reply.set_redirect("/text"); });
        http.Get("/big", [](auto&, auto& reply) { reply.set_content(std::string(100'000, 'x'), "text/plain"); });
        http.Get("/query",
                 [](auto& request, auto& reply) { reply.set_content(request.get_param_value("dev"), "text/plain"); });
        http.Post("/form", [](auto&, auto& reply, const httplib::ContentReader& read) {
            std::string parts;
            read(
                [&](auto& part) {
                    return parts += part.name + "|" + part.filename + "|" + part.content_type + "|", true;
                },
                [&](const char* bytes, size_t size) { return parts.append(bytes, size), true; });
            reply.set_content(parts, "application/octet-stream");
        });
        http.Put("/text", [](auto&, auto& reply) { reply.set_content("kept", "text/plain"); });
        port = http.bind_to_any_port("127.0.0.1");
        thread = std::thread([this] { http.listen_after_bind(); });
        while (!http.is_running()) std::this_thread::yield();
    }
    ~Server() {
        EndTransfers(); // else it waits for connections that are kept open
        http.stop();
        thread.join();
    }
    std::string operator/(const char* path) const { return "http://127.0.0.1:" + std::to_string(port) + "/" + path; }
};

void Wait(WebRequest& request) {
    for (int i = 0; i < 10'000 && !request.Done(); ++i)
        RunQueued(), std::this_thread::sleep_for(std::chrono::milliseconds(1));
    ASSERT_TRUE(request.Done());
}

} // namespace

TEST(WebRequest, StatusErrorAndReply) {
    Server server;
    struct Case {
        std::string address;
        int64_t status;
        bool error, networkError;
        std::string reply;
    } cases[] = {
        {server / "text", 200, false, false, "hello"}, {server / "empty", 204, false, false, ""},
        {server / "none", 404, true, false, ""},       {server / "moved", 200, false, false, "hello"},
        {server / "loop", 302, true, true, ""},        {server / "query?dev=Model X é", 200, false, false, "Model X é"},
        {"http://127.0.0.1:1/", 0, true, true, ""},    {"http://", 0, true, true, ""},
        {"gopher://127.0.0.1/", 0, true, true, ""},
    };
    for (auto& [address, status, error, networkError, reply] : cases) {
        SCOPED_TRACE(address);
        WebRequest request(address);
        request.SetRedirectLimit(3);
        request.Send();
        EXPECT_FALSE(request.Done()); // only updated at the start of a frame
        Wait(request);
        EXPECT_EQ(request.Status(), status);
        EXPECT_EQ(!request.Error().empty(), error) << request.Error();
        EXPECT_EQ(request.NetworkError(), networkError);
        EXPECT_EQ(request.Reply(), reply);
        EXPECT_EQ(request.Progress(), 1);
    }
    WebRequest request(server / "text");
    request.Send();
    Wait(request);
    EXPECT_EQ(request.ReplyHeader("DATE"), "Tue, 02 Jan 2024 03:04:05 GMT");
    EXPECT_EQ(request.ReplyHeader("None"), "");

    WebRequest stays(server / "moved");
    stays.SetRedirectLimit(0);
    stays.Send();
    Wait(stays);
    EXPECT_EQ(stays.Status(), 302);
    EXPECT_EQ(stays.Error(), "");
}

TEST(WebRequest, LimitsOfTimeAndSize) {
    Server server;
    WebRequest slow(server / "slow"), big(server / "big"), patient(server / "slow");
    WebRequest silent(server / "slow"), drips(server / "drips");
    slow.SetTimeout(8.9f);
    EXPECT_EQ(slow.Timeout(), 8);
    slow.SetTimeout(1.9f);
    silent.SetPatience(0.5f);
    drips.SetPatience(1);
    big.SetReplyLimit(99'999);
    for (auto* request : {&slow, &big, &patient, &silent, &drips}) request->Send();
    EXPECT_EQ(RunningTransfers(), 5);
    for (auto* request : {&slow, &big, &patient, &silent, &drips}) Wait(*request);
    for (auto* request : {&slow, &silent}) {
        EXPECT_TRUE(request->TimedOut() && request->NetworkError());
        EXPECT_NE(request->Error(), "");
    }
    EXPECT_EQ(drips.Reply(), "xxxx"); // though it took longer
    EXPECT_TRUE(big.NetworkError() && !big.Error().empty());
    EXPECT_EQ(patient.Reply(), "late");
    EXPECT_EQ(RunningTransfers(), 0);
}

TEST(WebRequest, FormsWithBinaryPartsAndOtherVerbs) {
    Server server;
    std::string bytes("\0\r\n--\xff", 6);
    WebForm form;
    form.AddText("name", "Ann & Bob");
    form.AddBinary("picture", bytes, "a.png", "image/png");
    WebRequest post(server / "form"), put(server / "text");
    post.SetForm(form);
    put.SetVerb("PUT");
    post.Send();
    put.Send();
    Wait(post);
    Wait(put);
    EXPECT_EQ(post.Reply(), "name|||Ann & Bob"
                            "picture|a.png|image/png|" +
                                bytes);
    EXPECT_EQ(put.Status(), 200);
    EXPECT_TRUE(post.HasReply() && !put.HasReply());
    EXPECT_EQ(put.Reply(), "");
}

TEST(WebRequest, HeadersAndFieldsKeepTheirOrder) {
    int listener = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in own{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof own;
    ASSERT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&own), size), 0);
    listen(listener, 1);
    getsockname(listener, reinterpret_cast<sockaddr*>(&own), &size);
    std::string seen;
    std::thread server([&] {
        int peer = accept(listener, nullptr, nullptr);
        char buffer[4096];
        while (!seen.ends_with("last=")) {
            ssize_t count = read(peer, buffer, sizeof buffer);
            if (count <= 0) break;
            seen.append(buffer, size_t(count));
        }
        std::string reply = "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n";
        EXPECT_EQ(write(peer, reply.data(), reply.size()), ssize_t(reply.size()));
        close(peer);
    });
    WebRequest request("http://127.0.0.1:" + std::to_string(ntohs(own.sin_port)));
    request.SetHeader("Z-One", "1");
    request.SetHeader("A-Two", "2");
    request.SetHeader("M-Three", "");
    request.SetHeader("Bad", "x\r\nInjected: y");
    WebForm form;
    form.AddText("z", "a b&c");
    form.AddText("a", "ü");
    form.AddText("last", "");
    request.SetForm(form);
    request.SetTimeout(5);
    request.Send();
    Wait(request);
    server.join();
    close(listener);
    EXPECT_EQ(request.Status(), 200);
    EXPECT_NE(seen.find("Z-One: 1\r\nA-Two: 2\r\nM-Three:"), std::string::npos) << seen;
    EXPECT_TRUE(seen.ends_with("\r\n\r\nz=a%20b%26c&a=%C3%BC&last=")) << seen;
    EXPECT_EQ(seen.find("Injected"), std::string::npos);
}

TEST(WebRequest, MayBeDisposedAtAnyTime) {
    Server server;
    int calls = 0;
    auto own = std::make_unique<WebRequest>(server / "text");
    own->SetWhenDone([&] { // destroys itself
        EXPECT_EQ(own->Reply(), "hello");
        own.reset();
        ++calls;
    });
    own->Send();
    WebRequest early(server / "slow"), unsent(server / "text"), finished(server / "none");
    early.SetWhenDone([&] { calls += 100; });
    early.Send();
    early.Dispose();
    unsent.Dispose();
    unsent.Send();
    for (auto* request : {&early, &unsent}) {
        EXPECT_TRUE(request->Done() && request->NetworkError() && !request->Error().empty());
    }
    finished.Send();
    Wait(finished);
    finished.Dispose();
    EXPECT_EQ(finished.Status(), 404);
    EXPECT_FALSE(finished.NetworkError());
    while (RunningTransfers()) RunQueued();
    EXPECT_EQ(calls, 1);
}

static size_t Threads() {
    std::this_thread::sleep_for(std::chrono::milliseconds(20)); // the system lists a thread a moment longer
    return ListFolders("/proc/self/task").size();
}

TEST(WebRequest, EndingTheThreadBreaksOffAndTheNextRequestStartsItAgain) {
    Server server;
    WebRequest first(server / "text"), slow(server / "slow"), next(server / "text");
    first.Send();
    Wait(first);
    size_t running = Threads();
    slow.Send();
    EndTransfers();
    EXPECT_EQ(Threads(), running - 1);
    EXPECT_FALSE(slow.Done());
    RunQueued();
    EXPECT_TRUE(slow.Done() && slow.NetworkError());
    next.Send();
    Wait(next);
    EXPECT_EQ(next.Reply(), "hello");
}

TEST(WebRequest, ReadsFiles) {
    std::string folder = SCRATCH_DIR "/web", path = folder + "/a #1%?.txt";
    ASSERT_TRUE(CreateFolder(folder) && WriteFile(path, "content"));
    WebRequest there(FileAddress(path)), missing(FileAddress(folder + "/none"));
    there.Send();
    missing.Send();
    Wait(there);
    Wait(missing);
    EXPECT_EQ(there.Reply(), "content");
    EXPECT_EQ(there.Status(), 200);
    EXPECT_EQ(there.Error(), "");
    EXPECT_TRUE(missing.NetworkError() && !missing.Error().empty());
}
