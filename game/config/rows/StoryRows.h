// Dialogues, guides, sounds, the login screen and what is reported.
#pragma once
#include "game/config/BaseData.h"

// One line of a conversation. Type 0 has a speaker, 1 is shown on black, 2 has another layout.
struct DialogData : Row<DataEnum::Dialog> {
    int position = 0;     // of the speaker, 1 to 4; else the player speaks
    std::string soundIDs; // one after the other
    int nextId = 0;       // below 1 it ends
    int flash = 0, shake = 0;
    int nameId1 = 0; // a word
    std::string model1, offset1, idle1, act1;
    float scale1 = 0;
    int nameId2 = 0;
    std::string model2, offset2, idle2, act2;
    float scale2 = 0;
    int nameId3 = 0;
    std::string model3, offset3, idle3, act3;
    float scale3 = 0;
    int nameId4 = 0;
    std::string model4, offset4, idle4, act4;
    float scale4 = 0;
};

// A step that leads new players.
struct GuidenoviceData : Row<DataEnum::Guidenovice> {
    int group = 0;
    int isOpen = 0;   // 0: its group can start here
    int succ = 0;     // 1: the group is done after this step
    int bootType = 0; // 0 on a screen, 1 over one, 2 on the board
    std::string uiName, clickName, turnTo;
    int priority = 0, nextId = 0;
    std::string trigger, content; // conditions, and what each compares with
    int triggerPoint = 0;         // 1 a screen opens, 2 the player's turn, 3 a boss loses a part
    std::string position, aperture;
    float scale = 0;
    std::string pictureName;
    int guideAudio = 0, waitType = 0, sdkEventId = 0;
};

// Pages of help for a screen.
struct GuideData : Row<DataEnum::Guide> {
    std::string appearInterface, picture, textID;
};

// Its type is the channel.
struct SoundData : Row<DataEnum::Sound> {
    std::string cn; // the clip, in the language that is loaded
    float volume = 0;
};

struct LoginData : Row<DataEnum::Login> {
    std::string offset1, offset2, offset3; // "x|y|z" of the account button, the movie button and the logo
    float logo = 0;                        // its scale
    std::string logoIcon, background;
    std::string exhibition; // effects
    std::string versionOpen;
};

struct SdkeventData : Row<DataEnum::Sdkevent> {
    std::string AdjustGoogleIOS, AdjustOneStore, key;
};
