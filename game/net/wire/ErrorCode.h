// Every new refusal adds its word here, so include this only where codes are named.
#pragma once
#include "engine/base/Enumeration.h"

namespace Tolvan::W5::Common {

// What an answer returns. Every code but OK is also the id of the word that tells the player about it.
CONSTANTS(ErrorCode, OK = 0, StrengthenExhaustion = 80001110, LackOfEssence = 80001130, FullLevel = 80001140,
          TheEventIsOver = 80003031, HoldCap = 80003093, CurrentCap = 80130037, ToOpenUp = 80150000,
          LastChapter = 80150001, TableWorld = 80150002, OnOneLevel = 80150003, NoHero = 80150004,
          HeroCeiling = 80150005, SelectHero = 80150006, Clearance = 80150007, Dekaron = 80150008,
          NotReached = 80150009, CannotRepeat = 80150010, YetOpen = 80150011, DHMiss = 80150012, Freeze = 80150013,
          Input = 80150014, MissConfig = 80150015, OverTheLimit = 80150016, RewardIsReceived = 80150017,
          RewardNotExists = 80150018, EquipmentNotExists = 80150019, HeroNotExists = 80150020,
          EquipedByOthers = 80150021, NothingHappened = 80150022, WeaponNotExists = 80150023,
          IsThisYourGoldenAx = 80150024, ItemNotEnough = 80150025, NotTomeOfKnowledge = 80150026,
          NickNameIsInvaild = 80150027, NickNameExists = 80150028, LimitedByPlayerLevel = 80150029, UnKnown = 80150030,
          LackCoins = 80150031, LackCrystals = 80150032, LackHonor = 80150033, Lackcontribution = 80150034,
          LackEnergy = 80150035, TeamNotExists = 80150036, ChapterIsLocked = 80150037, UnSupported = 80150038,
          OpFault = 80150039, ServerError = 80150040, SameUser = 80150041, NoUser = 80150042, PasswordError = 80150043,
          SuccessfulApplication = 80150044, RepeatApplication = 80150045, FailedApplication = 80150046,
          NotExist = 80150047, AvatarIsLock = 80150048, SectionNotExists = 80150049, SweepingIsAgainst = 80150050,
          WaitAMoment = 80150051, StarNotEnough = 80150052, LimitedByHeroLevel = 80150053, HeroMustStarUp = 80150054,
          HeroLevelNotEnough = 80150055, ActivationCodeUsed = 80150056, UsedTheSameType = 80150057,
          ActivationCodeNone = 80150058, DoesNotMatch = 80150059, LowVersion = 80150060, AddEnergy = 80150061,
          Maintain = 80150062, PurchaseError = 80150063, ActivityEnds = 80150064, HasBeenCleared = 80150065,
          DoesNotExist = 80150072, ApplicationIsFull = 80150078, LevelNotUnlocked = 80150079, WeaponBoxFull = 80150080,
          AlreadyOwned = 80150082, AccountClosure = 80150083, UpdatePrompt = 80150084, TabooWeaponUnlocking = 80150086,
          WarehouseFull = 80170010, RenovationHighest = 80190016, Unmodified = 80190038, Backtracking = 80190039,
          EquipmentLock = 80230033, SubmitFull = 80250029, PurchaseTimes = 80260018, AccountRegistered = 80300001,
          AccountNotExist = 80300002, DupLogin = 80310017, NetworkTimeout = 80310020, Reconnect = 80310022,
          NicknameLength = 80310026, GoodsOvertime = 80320035, RefreshError = 80321008, SupportCeiling = 80380025,
          SupportOnce = 80380026, NoPlayer = 80380033, ApplyForMaximumCap = 80380034,
          TheFriendAppliedForALimit = 80380035, IsAlreadyAFriend = 80380036, FriendLimit = 80380037,
          TheFriendLimit = 80380038, CanNotSupport = 80380045, friendLimit = 80380049, RetailNotExists = 80380051,
          AccountExists = 80380052, AdmissionIsInsufficient = 80420026, GooglePlayNotLogin = 218000202,
          Unopened = 80103059, FunctionFreeze = 80150085, EquipExpandLimit = 80004192,
          PleaseChargeLevelGift = 80003195);

} // namespace Tolvan::W5::Common
