// The publishing platform of this edition: accounts, purchases, terms, links to other accounts, push messages. It shows
// its own dialogs. Login providers are numbers agreed between the platform and the game; 0 is none.
#pragma once
#include "engine/base/Action.h"
#include "engine/service/Answer.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {

struct ChannelMember {
    std::string id, token; // the token is a secret
    std::string name;
};

struct ChannelProduct {
    std::string name, price, currency; // the price has a decimal point
};

// What a real platform would know from its publisher's account and from the phone.
struct ChannelSettings {
    std::string key;                       // a secret: it signs what the platform tells the game's server
    std::function<std::string()> language; // the language of its dialogs: "en"
    // The game server's address for a call that reports a purchase, a coupon or a deleted member.
    std::function<std::string(const char* call)> address;
    std::function<ChannelProduct(const std::string& productId)> product;
};

struct ChannelPurchase {
    std::string productId, productName, price, currency, orderId;
    std::string uniqueId; // the one that the game passed to Buy
    std::string trackingKey;
};

struct TermsDialog {
    std::string theme, iconColor;
    bool asksNightPush = true;
};
struct TermsAnswer {
    bool agreed = false, nightPush = false;
};

struct ChannelCharacter { // reported when a player enters the game
    std::string name, id, level, server, data;
};

ENUMERATION(ChannelPage, int, Notice, Questions, Terms, Privacy);
ENUMERATION(ChannelNews, int, CloseGame, UpdateNeeded, Maintenance, Link);

class Channel {
public:
    static Channel& Inst();
    virtual ~Channel() = default;
    virtual void Begin(ChannelSettings settings) = 0;

    // ---- account
    virtual int LastLogin() const = 0;               // the provider remembered on this device; 0 after a logout
    virtual const ChannelMember& Member() const = 0; // of this run's last login; empty before
    virtual void Login(int provider, Action<Answer<ChannelMember>> done) = 0;
    virtual void Logout(Action<Answer<>> done) = 0;
    virtual void DeleteMember(Action<Answer<>> done) = 0;
    virtual std::vector<int> Links() const = 0; // the providers that log in this member
    virtual void Link(int provider, Action<Answer<ChannelMember>> done) = 0;
    virtual void Unlink(int provider, Action<Answer<>> done) = 0;

    // ---- shop
    virtual void Buy(std::string productId, std::string uniqueId, Action<Answer<ChannelPurchase>> done) = 0;
    virtual void UseCoupon(std::string code, Action<Answer<>> done) = 0;

    // ---- pages and messages
    virtual void AskTerms(TermsDialog dialog, Action<Answer<TermsAnswer>> done) = 0; // declining counts as Cancel
    virtual void Show(ChannelPage page) = 0;
    virtual void ShowStatus(std::string status) = 0; // the one that came with the news of an update or maintenance
    virtual bool Push() const = 0;
    virtual bool NightPush() const = 0;
    virtual bool AdPush() const = 0;
    virtual void SetPush(bool on, Action<Answer<>> done) = 0;
    virtual void SetNightPush(bool on, Action<Answer<>> done) = 0;
    virtual void SetAdPush(bool on, Action<Answer<>> done) = 0;
    virtual void SetAllPush(bool on, bool atNight, bool ads, Action<Answer<>> done) = 0;
    virtual void LoadAchievements(Action<Answer<std::vector<std::string>>> done) = 0;
    virtual void Report(ChannelCharacter character) = 0;

    Signal<ChannelNews, std::string> news; // with the status or the link
};

} // namespace engine
