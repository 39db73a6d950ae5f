// The answer to the client's first web call: where the content, the pages and the game servers are.
#pragma once
#include "engine/base/Enumeration.h"
#include "engine/base/OrderedMap.h"
#include "engine/io/Json.h"

ENUMERATION(NoticeState, int, None, Normal, Block); // Normal is shown once, Block keeps the player from logging in

struct Response_Allin1 {
    struct AssetCDN { // a content server
        std::string CDN, Version, Ping;
        std::string ToString() const;
        struct Wire;
    };
    struct KeyUrl {
        std::string Key, URL;
        struct Wire;
    };
    struct Server { // a game server
        std::string Host;
        int Port = 0;
        struct Wire;
    };
    int Status = 0; // 0, or the id of the word that says what is wrong
    ::NoticeState NoticeStatus{};
    std::string NoticeTime; // changes with every notice
    bool IsUpgrade = false; // the client itself is too old
    std::vector<AssetCDN> Assets;
    std::vector<KeyUrl> Keys;
    std::vector<Server> Servers;                               // only the first one is used
    engine::OrderedMap<std::string, std::string> Http_API_URL; // `Keys` by name
    AssetCDN BestCDN;                                          // chosen by the update; its `CDN` is empty until then
    struct Wire;

    static engine::Ptr<Response_Allin1> GetByJson(const std::string& text); // null if it can't be read
    bool OnAfterDeserialize(); // fills `Http_API_URL`; false if a name occurs twice
    void OnBeforeSerialize() {}
};
struct Response_Allin1::AssetCDN::Wire : MEMBERS(AssetCDN, CDN, Version, Ping) {};
struct Response_Allin1::KeyUrl::Wire : MEMBERS(KeyUrl, Key, URL) {};
struct Response_Allin1::Server::Wire : MEMBERS(Server, Host, Port) {};
struct Response_Allin1::Wire
    : MEMBERS(Response_Allin1, Status, NoticeStatus, NoticeTime, IsUpgrade, Assets, Keys, Servers) {};
