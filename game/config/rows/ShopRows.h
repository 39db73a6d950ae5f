// Shops, what they sell, and draw boxes.
#pragma once
#include "game/config/BaseData.h"

struct ShopData : Row<DataEnum::Shop> {
    enum ShowType { Goods = 0, Recharges = 1, Packs = 2, Nothing = 10 };

    int shopType = 0; // a ShopType
    int showType = 0; // a ShowType; any other value shows goods, too
    int bookmark = 0; // 1: a draw box
    int sysId = 0;
    int week = 0;         // how a closing date shows: below 1 as dates, else as a countdown
    std::string currency; // up to three items
    int seqencing = 0, suitDescription = 0;
    int group = 0; // of its recharges or articles
    int refreshCycle = 0;
    std::string drawPreviewGroup;
    std::string itemIcon;
    std::string context;    // a draw box's poster
    int backgroundName = 0; // a word
    std::string promotionalVideo, promotionalPic;
};

struct ShopcommodityData : Row<DataEnum::Shopcommodity> {
    int group = 0;                     // that of the shop that sells it, or the last two digits of the shop's id
    int seqencing = 0, seqencing1 = 0; // its number in the shop, and its place
    int weight = 0;
    int itemId = 0, itemNum = 0;
    std::string item1Id; // "item*count" in addition
    int costId = 0, costNum = 0;
    int upperLimit = 0, limitNum = 0; // how many can be bought, and owned; 0 is any number
    int productDescription = 0;
    std::string mallIcon, versionOpen;
};

// Something to buy for money.
struct RechargeData : Row<DataEnum::Recharge> {
    enum Type { Crystals = 0, Pack = 1, MonthCard = 3 };

    int describe2Id = 0;
    std::string openDay;
    int group = 0;
    int quantity = 0, firstCharge = 0, extraDiamonds = 0; // crystals, and extra ones the first time and later
    std::string item;                                     // a pack's contents
    int sort = 0;
    int frequency = 0; // how often it can be bought
    float rice = 0;    // the price
    std::string time, IosProductId;
    std::string GoogleProductId; // its id in every store; "" if it isn't sold
    std::string MailTempla;
    int sdkEventId = 0;
    std::string versionOpen;
};

// How much money players of an age group may spend.
struct RechargelimitData : Row<DataEnum::Rechargelimit> {
    int age1 = 0, age2 = 0;
    int singleRecharge = 0, word1 = 0;
    int monthlyRecharge = 0, word2 = 0;
    std::string channel; // editions
};

struct DrawData : Row<DataEnum::Draw> {
    int group = 0;
    float probability = 0;
    int limit = 0;
    std::string itemPackageId, desc;
};

struct DrawpreviewData : Row<DataEnum::Drawpreview> {
    int group = 0;
    float probability = 0; // 0.5 is every second draw
    std::string articleID;
};
