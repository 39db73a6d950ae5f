// Every new request adds its code here, so include this only where codes are named. Elsewhere declare the type.
#pragma once
#include "engine/base/Enumeration.h"

namespace Tolvan::W5::Common {

// What a message asks for. An answer has the code of its request, a message that the server sends by itself NOP.
ENUMERATION(OperationCode, int16_t, NOP = 0, Ping = 1, Login = 2, GetHeros = 3, GetWeapons = 4, GetItems = 5,
            GetActivities = 6, SetNickName = 7, SetSignature = 8, UnlockHero = 9, HeroLevelUp = 10, HeroStarUp = 11,
            GetTalents = 12, TalentLevelUp = 13, TalentReset = 15, GetSectionSnapshot = 16, Equip = 17,
            GetChapters = 18, GetSections = 19, GetChapterBoxReward = 20, SwitchWeapon = 21, CreateBattle = 22,
            CloseBattle = 23, GetTeams = 24, SaveTeam = 25, SweepBattle = 26, WeaponUpgrade = 27, EquipRefresh = 28,
            ItemUse = 30, EquipLockUnlock = 31, GetEquipments = 32, GetStigmatas = 33, StigmataLoadAndUnload = 34,
            StigmataLoadSeries = 35, UnlockFashion = 36, EquipFashion = 37, GetFashions = 38, StigmataUpgrade = 39,
            WeaponForge = 40, EquipForge = 41, StigmataSplit = 42, StigmataCompound = 43, EquipSplit = 44,
            GetMails = 45, MailGetReward = 46, GetQuests = 47, QuestGetReward = 48, SetHeadIcon = 49,
            GetGiftByCode = 50, GetShops = 51, Shopping = 52, OpenBox = 53, ChargeEnergy = 54, GetCharges = 55,
            CreateOrder = 56, SignIn = 57, GetSignInReward = 58, GetFriends = 59, FriendFind = 60, FriendRequest = 61,
            FriendReject = 62, FriendAgree = 63, FriendDelete = 64, FriendRecommend = 65, FriendChallenge = 66,
            CreateBattle4FC = 67, SaveStepId = 68, GetExam = 69, GetExamGroupRank = 70, GetExamTotalRank = 71,
            EquipBatchSplit = 72, GetExamMyGroupRank = 73, GetExamFriendRank = 74, CreateBatle4Exam = 75,
            SaveGuideNovice = 78, EquipUpgrade = 79, GetShop4Box = 80, Shopping4Box = 81, GetShop4Honor = 82,
            Shopping4Honor = 83, GetShop4GiftBag = 84, Shopping4GiftBag = 85, GetShop4Swap = 86, Shopping4Swap = 87,
            MailPoint = 88, Broadcast = 89, SendTo = 90, SignInHolidays = 91, ShopRefresh = 92,
            GetActivitySubReward = 93, ExploreFloorGet = 94, ExploreFloorEnter = 95, ExploreFloorChoose = 96,
            CreateBattle4ExploreFloor = 97, ExploreFloorReward = 98, WeaponReset = 99, ExploreFloorSwapLocation = 100,
            HeroSaveAIStrategy = 101, ExploreFloorRefresh = 102, ChapterRead = 103, GetMailOlds = 104,
            SpaceBaseGet = 105, SpaceBaseRefresh = 106, CreateBattle4SpaceBase = 107, SpaceBaseGetReward = 108,
            CreateBattle4Friend = 109, EquipExpand = 110, CostAKey = 111, DestroyKey = 112, Hitchhike = 113,
            CreateRoom = 114, SetSitePicks = 115, InviteFriends = 116, NoTimeToExplain = 117, JoinTeam = 118,
            AutoMatching = 119, AreYouReady = 120, AyeAyeCaptain = 121, SetPassengerState = 122, AbandonShip = 123,
            BattleInfo = 124, MoveOn = 125, TrafficInfo = 126, Departure = 127, ElectCaptain = 128);

} // namespace Tolvan::W5::Common
