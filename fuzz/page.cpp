// What a page in the web view can tell the game. The page is the web API's own, which may change who is logged in. The
// input is its message or, if it begins with "<", the whole page.
#include "app/Client.h"
#include "engine/object/SceneObject.h"
#include "engine/service/WebView.h"
#include "fuzz/Samples.h"
#include "fuzz/Scratch.h"
#include "game/net/web/ServerConst.h"
#include "game/platform/login/WebUIMono.h"
#include "game/ui/stack/GUIScreenManager.h"

static std::string html; // only used under the server's lock

static Client& AtTheGate() {
    static Scratch scratch;
    // Thread-local objects end before the statics, which the game needs to its last moment.
    thread_local Client client({.content = CONTENT_DIR, .data = scratch.path, .headless = true});
    static const bool there = [] {
        client.pastOpening = true;
        if (!client.Open().empty()) return false;
        client.server.WithWeb([](server::WebServer& web) {
            web.mischief = [](const server::WebCall& call, server::WebReply& reply) {
                if (call.path.starts_with("/page/")) reply.body = html;
            };
        });
        client.Boot();
        return client.StepUntil([] { return Client::IsOpen("LoginGatePanel"); }, 30);
    }();
    if (!there) std::abort();
    return client;
}

std::vector<std::string> Samples() {
    return {R"({"Type": "register", "Status": 0, "Account": "anna", "Password": "lantern", "UserId": 7})",
            R"({"Type": "binding", "Status": 0, "Account": "anna", "Password": "lantern", "OldUserId": 3})",
            R"({"Type": "auth", "Status": 80250022})", R"({"Type": "close"})",
            R"(<head><meta content="0;url=webview://{&quot;Type&quot;: &quot;close&quot;}"></head><h1>Hello</h1><br>
               <input type="password" name="a" placeholder="b"><input type="submit" value="c"><p>&lt;b&gt;</p>)"};
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    Client& client = AtTheGate();
    const std::string input(reinterpret_cast<const char*>(data), size);
    const bool isPage = input.starts_with('<');
    client.server.WithWeb([&](server::WebServer&) { html = isPage ? input : ""; });

    WebViewUIShow::ShowWebView(WebViewType::Register, ServerConst::GetURL(ServerConst::HTML_Register));
    Ref<WebUIMono> page;
    auto shown = [&] {
        page = dynamic_cast<WebUIMono*>(GUIScreenManager::GetScreenFromName(WebUIMono::Info.asset).get());
        return page && page->ShowsAccountPage();
    };
    if (!client.StepUntil(shown, 10)) std::abort();
    if (!isPage) page->WebviewMsgCallback("webview://" + input);
    client.StepUntil([&] { return !page; }, 0.1f);
    if (page) page->OnClickQuit();
    if (!client.StepUntil([&] { return !Client::IsOpen(WebUIMono::Info.asset); }, 10)) std::abort();
    return 0;
}
