// Texts and the system's settings.
#pragma once
#include "game/config/BaseData.h"

struct WordData : Row<DataEnum::Word> {
    std::string cn; // in the language that is loaded, even if that isn't Chinese
    std::string name;
};

struct SysconfData : Row<DataEnum::Sysconf> {
    std::string key, value, desc, versionOpen;
};

struct MailtemplateData : Row<DataEnum::Mailtemplate> {
    std::string cn;
};

// Type 0 comes once, 1 daily, 2 with full energy, 3 weekly.
struct NotificationData : Row<DataEnum::Notification> {
    std::string week; // days, 0 is Sunday
    std::string time;
    int state = 0; // 0 cancels it
    std::string versionOpen;
};

struct BroadcastData : Row<DataEnum::Broadcast> {
    int articleID = 0, template_ = 0;
};

struct UsernameData : Row<DataEnum::Username> {
    std::string F, M, L;
};

struct SensitivecharData : Row<DataEnum::Sensitivechar> {
    std::string sensitiveChar;
};

struct GiftcodeData : Row<DataEnum::Giftcode> {
    std::string distinguish;
    int repeat = 0, group = 0;
    std::string channel, itemId;
};

struct ResourcesData : Row<DataEnum::Resources> {
    std::string chinese, traditionalChinese, english, spanish, german, french, arabic, italian, portuguese, russian;
    std::string japanese, korean;
};
