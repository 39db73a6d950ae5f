// One web transfer. Set it up, send it, and check Done() once a frame. The transfer itself runs on its own thread;
// everything here is for the main thread, where results appear at the start of a frame.
//
//   WebRequest request("https://...");
//   request.SetHeader("Cache-Control", "no-cache");
//   request.Send();
#pragma once
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class WebForm { // parts are sent in the order added
public:
    void AddText(std::string name, std::string value) { parts.push_back({std::move(name), std::move(value)}); }
    void AddBinary(std::string name, std::string bytes, std::string fileName = "", std::string mediaType = "") {
        parts.push_back({std::move(name), std::move(bytes), std::move(fileName), std::move(mediaType), true});
    }

    struct Part {
        std::string name, bytes, fileName, mediaType;
        bool binary = false;
    };
    std::vector<Part> parts;
};

class WebRequest {
public:
    explicit WebRequest(std::string address); // a GET; file:// works too
    ~WebRequest();
    WebRequest(const WebRequest&) = delete;
    WebRequest& operator=(const WebRequest&) = delete;

    // Call these before sending.
    void SetForm(WebForm form);     // makes it a POST
    void SetVerb(std::string verb); // any other verb, without a form; the reply's text isn't kept
    void SetHeader(std::string name, std::string value);
    void SetTimeout(float seconds);  // for the whole transfer; rounded down to whole seconds; 0 is none
    void SetPatience(float seconds); // ends it when nothing has arrived for this long; 0 waits for ever
    void SetRedirectLimit(int most); // 0 returns the redirection itself as the reply
    void SetReplyLimit(size_t bytes);
    void SetWhenDone(std::function<void()> callback); // it may dispose or destroy the request

    void Send(); // call it only once

    // A request disposed before its end counts as done and failed, and its callback isn't called. Afterwards status and
    // error can still be read; the reply is gone.
    void Dispose();

    const std::string& Address() const;
    int Timeout() const;
    bool Done() const;
    float Progress() const;           // of the reply, from 0 to 1; 0 while its length is unknown
    int64_t Status() const;           // 0 until there is one
    const std::string& Error() const; // "" for a status below 400
    bool NetworkError() const;        // there was no complete reply: no connection, timed out, aborted
    bool TimedOut() const;
    bool HasReply() const; // whether this kind of request keeps its reply
    const std::string& Reply() const;
    std::string ReplyHeader(std::string_view name) const; // the name in any letter case; "" when there is none

private:
    struct Transfer;
    friend struct WebClient;
    friend void EndTransfers();
    std::shared_ptr<Transfer> transfer_;
};

int RunningTransfers(); // sent, and not yet seen to end

// Aborts all transfers, and ends their thread and its connections. The thread also ends by itself when idle.
void EndTransfers();

} // namespace engine
