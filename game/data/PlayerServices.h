// What the facade and the settings ask about the player. Whoever holds the player's data enters itself; as long as
// nobody does, there is no player.
#pragma once
#include "game/Common.h"

class HeroInfo;

class PlayerServices {
public:
    virtual ~PlayerServices() = default;
    virtual int64_t UserId() const = 0; // 0 before the login, as the next
    virtual int UserLevel() const = 0;
    virtual bool KnowsMission(int mission) const = 0; // open or cleared
    virtual bool HasEquipRoom() const = 0;

    struct Hero {
        Ptr<HeroInfo> info;
        int id, level;
        bool opened;
    };
    virtual std::vector<Hero> AllHeroes() const = 0;

    virtual void InitDataCenter() = 0; // what everybody has before the first login
    virtual void ClearAll() = 0;       // also ends the connection to the game server
    virtual void ForgetGuides() = 0;   // which steps of the guide are done

    static PlayerServices*& Inst(); // or none
    static int64_t Id() { return Inst() ? Inst()->UserId() : 0; }
};
