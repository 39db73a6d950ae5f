// Stand-ins for a phone's services on a computer. They contact nothing but the game's own web API. A build for a phone
// links real services instead of the sources named StandIn.
#pragma once
#include "engine/content/DataAsset.h"
#include "engine/io/WebRequest.h"
#include "engine/service/Attribution.h"
#include "engine/service/Channel.h"
#include "engine/service/LocalNotifications.h"
#include "engine/service/WebView.h"

#include <map>
#include <string>
#include <vector>

namespace engine {

class ServiceTexts;

// How the stand-ins reply. ServiceScript.data in the content sets the defaults; tests change them as needed.
struct ServiceScript : DataAsset {
    Outcome login = Outcome::Success, logout = Outcome::Success, deletion = Outcome::Success;
    Outcome link = Outcome::Success, purchase = Outcome::Success, coupon = Outcome::Success;
    Outcome terms = Outcome::Success, push = Outcome::Success, tracking = Outcome::Success, webPage = Outcome::Success;
    bool sheets = true; // where the outcome here is Success, the player decides on a sheet; false shows none
    int errorCode = 1;
    std::string errorMessage = "The service is not available.";
    std::string price, currency; // replace those of every product
    // The message that the page sends when it is pressed.
    std::string webMessage = R"(webview://{"Type": "close", "Status": 0})";

    static ServiceScript& Inst();
};

class StandInChannel : public Channel {
public:
    static StandInChannel& Inst();
    ServiceTexts Texts() const; // in the game's language
    std::vector<ChannelPage> shownPages;
    std::vector<ChannelPurchase> purchases;
    std::vector<ChannelCharacter> reports;

    void Begin(ChannelSettings settings) override { settings_ = std::move(settings); }
    int LastLogin() const override;
    const ChannelMember& Member() const override { return member_; }
    void Login(int provider, Action<Answer<ChannelMember>> done) override;
    void Logout(Action<Answer<>> done) override;
    void DeleteMember(Action<Answer<>> done) override;
    std::vector<int> Links() const override;
    void Link(int provider, Action<Answer<ChannelMember>> done) override;
    void Unlink(int provider, Action<Answer<>> done) override;
    void Buy(std::string productId, std::string uniqueId, Action<Answer<ChannelPurchase>> done) override;
    void UseCoupon(std::string code, Action<Answer<>> done) override;
    void AskTerms(TermsDialog dialog, Action<Answer<TermsAnswer>> done) override;
    void Show(ChannelPage page) override;
    void ShowStatus(std::string status) override;
    bool Push() const override;
    bool NightPush() const override;
    bool AdPush() const override;
    void SetPush(bool on, Action<Answer<>> done) override;
    void SetNightPush(bool on, Action<Answer<>> done) override;
    void SetAdPush(bool on, Action<Answer<>> done) override;
    void SetAllPush(bool on, bool atNight, bool ads, Action<Answer<>> done) override;
    void LoadAchievements(Action<Answer<std::vector<std::string>>> done) override;
    void Report(ChannelCharacter character) override { reports.push_back(std::move(character)); }

private:
    void Remember(int provider, ChannelMember member);
    // Reports something about the member to the game's server. `heard` gets the status, or -1 if there is no reply.
    void Tell(const char* call, std::map<std::string, std::string> fields, std::function<void(int)> heard);
    template <class T> void Refuse(const char* what, int code, const char* why, Action<Answer<T>> done) const;

    ChannelSettings settings_;
    ChannelMember member_;
};

class StandInNotifications : public LocalNotifications {
public:
    static StandInNotifications& Inst();
    std::map<int, LocalNotification> pending;

    void Schedule(LocalNotification notification) override;
    void Cancel(int id) override { pending.erase(id); }
    void ClearShown() override {}
};

class StandInAttribution : public Attribution {
public:
    static StandInAttribution& Inst();
    bool begun = false;
    std::vector<AttributionEvent> events;

    void Begin(AttributionSettings settings) override;
    void Track(AttributionEvent event, Action<Answer<>> done) override;
};

// The page's text on a plain sheet; pressing it sends the script's message. For a page with a form it shows the form:
// its fields as "inp_NAME", "btn_send" and "btn_leave". A page that redirects to "webview://..." sends that message.
class StandInWebView : public WebView {
public:
    std::map<std::string, std::string> headers;
    std::string address, text;
    void Send(std::string message); // as if the page had sent it

    void Init(Events events) override { events_ = std::move(events); }
    void AddHeader(std::string name, std::string value) override { headers[name] = std::move(value); }
    void SetMargins(int left, int top, int right, int bottom) override;
    void Load(std::string address) override;
    void SetVisible(bool visible) override;
    void OnDestroy() override;

private:
    void Fetch(std::string to, int redirections, const WebForm* form = nullptr);
    void ShowForm();
    void Submit();
    void Fail(const std::string& why);
    void Show(std::string content);
    void Place();

    std::shared_ptr<WebRequest> request_;
    Events events_;
    int left_ = 0, top_ = 0, right_ = 0, bottom_ = 0;
    Ref<SceneObject> page_, form_;
    std::vector<std::string> inputs_; // the tags of the page's form
};

} // namespace engine
