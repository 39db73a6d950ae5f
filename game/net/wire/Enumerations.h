// Numbers shared by the game server and the client. They are sent over the network, so they never change.
#pragma once
#include "engine/base/Enumeration.h"

enum class LanguageType : int; // defined in LanguageType.h
enum class NoticeState : int;  // defined in Response_Allin1.h

namespace Tolvan::W5::Common {
using ::LanguageType, ::NoticeState;

// The low six bits of a message's first byte, the reasons why the server closes a session, and two bits that tell how
// a message is packed.
ENUMERATION(Commands, uint8_t, CmdNOP = 0, CmdHandshake1 = 1, CmdHandshake2 = 2, CmdRequest = 3, CmdPush = 4,
            CmdError = 5, CmdServerError = 6, CmdDupLogin = 7, CmdRe0 = 8, CmdFreeze = 9, CmdAccountNotExists = 10,
            CmdPasswordNotCorrect = 11, CmdRetailNotExists = 12, CmdAccountExists = 13, CmdUnSupportedOP = 14,
            CmdReLogin = 15, CmdMaintain = 16, CmdBroadcast = 17, CmdTokenMiss = 18, CmdCompress = 64,
            CmdEncrypt = 128);

// Keys of OpInfo::DictI32 in answers: values of the account that changed. Positive keys are ids of table rows.
CONSTANTS(VaryType, Crystals = -1, Energy = -2, Coins = -3, Honours = -4, Contributions = -5, Friendship = -6,
          StigmataPoints = -7, ExpAdded = -8, StigmataTimes = -9, MetaphysicsTimes = -10, Exp = -11, Level = -12,
          SignInDays = -13, SignInRewardDay = -14, FCTimes = -15, StepId = -16, PvCScore = -17, ExamTimes = -18,
          WinningStreak = -19, CleanCache = -20, WantedQuest = -21, SyncChapter = -22, SyncActivity = -23, SignIn = -24,
          ChartRoom = -25, PlayerLevelChange = -26, Mails = -27, ReconverEnergy = -28, CheckAssets = -29,
          EquipMax = -30, ChargeTotalPerMonth = -31, ChargeTips = -32);

constexpr int AgeStep = -37; // SaveStepId sends it with the age that the player has told the shop

ENUMERATION(ObjectStatus, int, Default = 0, Deleted = 1);
ENUMERATION(HeroState, int, Locked = 0, Opened = 1, Unlock = 2);
ENUMERATION(TalentState, int, Locked = 0, Unlocked = 1, Opened = 2);
ENUMERATION(EquipmentType, int, Belt = 0, Armor = 1, Emblem = 2, Weapon = 3);
ENUMERATION(RewardState, int, NotReady = 0, Ready = 1, Received = 2);
ENUMERATION(ViewItemType, int, Item = 0, Weapon = 1, Equip = 2);
FLAGS(BoxState, int, None = 0, Box1 = 1, Box2 = 2, Box3 = 4, Box4 = 8, Box5 = 16, Box6 = 32);
FLAGS(StarState, int, None = 0, Start1 = 1, Start2 = 2, Start3 = 4, Start4 = 8, Start5 = 16, Start6 = 32);
ENUMERATION(ItemType, int, Resource = 0, Usable = 1, Material = 2, Likability = 3, HeroExp = 4, Stigmata = 5,
            Invisible = 6, Energy = 7, Box = 8, ClownBox = 9, Debris = 10, KeyBox = 11);
ENUMERATION(ItemLocation, int, None = 0, Coin = 1, Crystal = 2, Energy = 3, Honor = 4, Contribution = 5, Talent = 6,
            StigmaPoint = 7, Friendship = 8, TomeOfUserKnowledge = 100, TomeOfHeroKnowledge = 101,
            TomeOfWeaponKnowledge = 102);
ENUMERATION(ItemGroup, int, Item = 0, Stigmata = 1, HeadIcon = 2);
FLAGS(StigmataLocation, int, None = 0, Hole1 = 1, Hole2 = 2, Hole3 = 4, Hole4 = 8, Hole5 = 16, Hole6 = 32,
      HoleAll = 63);
ENUMERATION(ChapterType, int, Normal = 0, Elite = 1, Loop = 2, Activity = 3, Others = 4, FriendChallenge2 = 98,
            FriendChallenge = 99, Exam = 100, TempleOfOrder = 200, NormalAndElite = 201, ActivityAndToO = 202);
ENUMERATION(QualityType, int, White = 0, Blue = 1, Purple = 2, Orange = 3, Red = 4, Green = 5);
ENUMERATION(OriginType, int, None = 0, ChapterBoxReward = 1, LuckyDraw = 2, StigmataSplit = 3, Battle = 4, Sweep = 5,
            EquipForge = 6, Destory = 7, EquipSplit = 8, Mail = 9, Quest = 10, Box = 11, GiftCode = 12, Shop = 13,
            StigmataCompound = 14, Charge = 15, Captain = 16, SignIn = 17, ClownBox = 18, HeroStarUp = 19,
            StigmataUnload = 20, MonthlyCard = 21, Newbie = 22, SignInHolidays = 23, ExploreFloor = 24, SpaceBase = 25);
ENUMERATION(QuestState, int, Received = -1, InProcess = 0, Finished = 1);
ENUMERATION(PlatformType, int, Android = 0, IOS = 1);
ENUMERATION(CarGearState, int, Default = 0, Matching = 1, Confirming = 2, Running = 3, Disband = 4, Electing = 5);
ENUMERATION(CarOp, int, Enter = 0, AutoMatch = 1, Check = 2, AbandonShip = 3);
ENUMERATION(FriendState, int, Temp = 0, Request = 1, Confirm = 2, Friend = 3);
ENUMERATION(CarnivalState, int, Emergency = 0, Clear = 1, Parades = 2);
ENUMERATION(PassengerState, int, Default = 0, Confirm = 1, Reject = 2, Leave = 3, NoLongerWaiting = 4,
            LeaveNextStation = 5);
ENUMERATION(ShopType, int, Box = 1, Honor = 2, Gift = 3, EquipExchange = 4, Recharge = 10, RechargeSpeical = 11,
            Temple = 200);
ENUMERATION(LoginType, int, Login = 0, Register = 1);
ENUMERATION(VersionFunction, int, None = 0, China = 1, Japan = 2);

CONSTANTS(BeltRank, NoneBelt = 0, WhiteBelt = 1, OrangeBelt = 2, YellowBelt = 3, GreenBelt = 4, BlueBelt = 5,
          BrownBelt = 6, BlackBelt = 7);
CONSTANTS(BeltChangeType, None = 0, Unchanged = 1, Upgrade = 2, Downgrade = 3);
CONSTANTS(EquipState, None = 0, Locked = 1);
CONSTANTS(SignInHolidayType, NotYet = 0, Expired = 1, Ready = 2, Received = 4);
CONSTANTS(ExploreFloorState, Init = 0, Selection = 1, PreFight = 2, Fighting = 3, Reward = 9);

// Properties of heroes and units. 3 to 6 are the rows of a hero's property panel.
ENUMERATION(PROPERTY, int, NONE = 0, HPSHOW = 3, ATKSHOW = 4, DEFSHOW = 5, MAGICDEFSHOW = 6, HP = 3000, HPPCT = 3002,
            ATK = 3003, ATKPCT = 3005, DEF = 3006, DEFPCT = 3008, MAGICDEF = 3009, MAGICDEFPCT = 3011,
            CRITCHANCE = 3012, CRITCOEFFICIENT = 3013, CRITDEF = 3014, CD = 3015, HURTMIN = 3017, HURTPLUS = 3018,
            HURTDEF = 3019, PHURTPLUS = 3020, PHURTDEF = 3021, MHURTPLUS = 3022, MHURTDEF = 3023, HUMANPLUS = 3027,
            BIOCHEMISTRYPLUS = 3028, MACHINEPLUS = 3029, HUMANDEF = 3033, BIOCHEMISTRYDEF = 3034, MACHINEDEF = 3035,
            HELPPLUS = 3036, BEARHELPPLUS = 3037, SKILLPLUS = 3038, NORMALSKILLPLUS = 3039, ZXCPLUS1 = 3040,
            NORMALSKILLDEF = 3042, ZXCDEF1 = 3043, SHIELD = 3045);

} // namespace Tolvan::W5::Common
