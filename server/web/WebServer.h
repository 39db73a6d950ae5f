// The stand-in web API and content server: the bootstrap call, the calls and pages that have registered themselves
// (WebCall.h), the ping, the bundles and the statistics log. It answers on threads of its own, and holds the game
// server's lock while it makes an answer; files, the ping, checking signatures and stretching passwords don't need it.
// Its public members are read and changed under that lock (`Server::WithWeb`).
#pragma once
#include "game/net/web/Response_Allin1.h"
#include "server/FairLock.h"
#include "server/ServerOptions.h"
#include "server/web/WebCall.h"

#include <deque>
#include <functional>
#include <memory>
#include <optional>

namespace server {

struct WebReply {
    int status = 200;
    std::string body, type = "application/json";
    std::string file;    // sent instead of the body, piece by piece
    float late = 0;      // seconds before it is sent
    bool silent = false; // it is never sent
    bool cut = false;    // the connection ends half-way through the body

    static WebReply NotFound() { return {404, "There is nothing here.", "text/plain"}; }
    void Load(); // makes the file the body
};

struct WebSecrets { // of the content's ClientSettings
    std::string signKey, statisticsSalt, GuestPWD;
    struct Wire;
};

class WebServer {
public:
    WebServer(GameServer& game, FairLock& lock);
    ~WebServer();

    std::string Open(const ServerOptions& options); // returns an empty text, or why it cannot
    void Close();
    const std::string& Address() const { return address_; }

    // Takes the lock. A call that throws has changed nothing.
    WebReply Answer(WebCall call);

    // Guards `secrets`, `bundles` and whether there is `mischief`: calls read these under this lock alone, before they
    // wait for the game. To change them, hold the game server's lock as well.
    std::mutex settings;
    WebSecrets secrets;
    std::string bundles; // the folder that is offered; "" offers an empty set
    // What the bootstrap reply starts with: its status, the notice, whether the client is too old.
    Response_Allin1 told;
    // Sees every reply before it is sent. Tests watch the requests with it, or make the server late, wrong or silent.
    std::function<void(const WebCall&, WebReply&)> mischief;
    std::deque<WebCall> statistics; // the newest records of the log: their signed fields, cut short

private:
    struct Listener;
    struct Asked {
        WebCall call;
        std::optional<WebReply> reply; // none until the call is made
        void Fail();                   // logs the error that is being handled, and replies that there was one
    };

    // The reply for a file or the ping, which needn't wait for anything. For any other call, checks the signature.
    std::optional<WebReply> AtOnce(WebCall& call);
    // Takes the lock and makes the calls that `next` returns, until it has none or the game has waited long enough.
    // They share one commit. A call that lacks a password gets no reply yet: it is stretched, and the call made again.
    void Make(const std::function<Asked*()>& next);
    void Try(Asked& one);
    static void Stretch(Asked& one);
    // Empty for a call that needs the game.
    std::optional<WebReply> WithoutGame(const std::string& path) const;
    WebReply ReplyTo(const WebCall& call);
    std::string Bootstrap(const WebCall& call);
    WebReply Call(const std::string& name, const WebCall& call);
    WebReply Statistics(const WebCall& call);
    void OfferPictures(); // those in the content's folder "served"; tells the game server their addresses
    std::string ContentVersion() const;

    GameServer& game_;
    FairLock& lock_;
    ServerOptions options_;
    std::string address_;
    std::string version_; // the last one that was offered
    std::unique_ptr<Listener> listener_;
};

} // namespace server
