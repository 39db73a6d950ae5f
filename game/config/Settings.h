// The rows of the table Sysconf, the system settings, by name. A list in a value is joined by "|". A few more rows have
// a key of their own ("BannerCycle") and are found by it.
#pragma once
#include "engine/base/Enumeration.h"

namespace settings {

// The game reads each of them, so the content check reports one that has no row.
CONSTANTS(Id,
          // ---- the player
          UsualPortrait = 94000006, // the portrait of a new player
          RenamePrice = 94000010,   // crystals for a new name
          EnergyOffer = 94000012,   // "crystals*energy" of one purchase
          EnergyItem = 94000013,    // the item that gives energy
          Currencies = 94940500,    // the items that the profile shows, and that are reported when they are spent

          // ---- the first steps
          m_testSysConfigId = 94000200, // the trial battles: "mission*setting with the team"
          LastGuideOfTrials = 94000210, // the group of the guide after which there are no more trial battles

          // ---- heroes and what they wear
          HighestHeroLevel = 94100001,    // however many stars the hero has
          HighestWeaponLevel = 94100002,  // of any weapon
          HighestSkillLevel = 94100003,   // of any weapon's skill
          MostStars = 94101000,           // the most stars of a hero
          HeroAnimations = 94200000,      // columns of Actorshow: what a touched hero plays in turn
          WeaponAnimation = 94200001,     // what a touched weapon plays
          FilteredQualities = 94908000,   // the qualities that equipment can be filtered by
          DismantledQualities = 94909000, // the qualities that can be dismantled together

          // ---- battles
          BattleSpeeds = 94001007,     // list: what the speed button goes through
          AttackFactors = 94801000,    // how much a hit counts for the computer player, by plan of attack
          DefenceFactors = 94801001,   // how much being in an enemy's reach counts, by plan of defence
          OutOfRangeFactor = 94801002, // the factor for enemies who must move before a normal attack

          // ---- shops and the exploration
          RenewalDays = 94902030,         // days left at which a month card can be bought again
          MostAtOnce = 94920060,          // the most that one purchase can bring
          ExploreTicket = 94940301,       // "item*count" to enter the exploration
          SecondExploreTicket = 94940302, // "item*count" to enter it without the first ticket

          // ---- sounds and music
          CellHeldSound = 94930000,   // a cell of the board is held
          CellTappedSound = 94930001, // a cell of the board is released
          LongClickSound = 94930002,  // a button is held
          ClickSound = 94930003,      // a button is clicked
          WarningSound = 94930006,    // before a boss
          IntrusionSound = 94930007,  // before an intrusion
          // The music of the screens, 94930004, 94930005 and 94930009, is named in Tol, where scripts find it.

          // ---- touch and waiting
          LongPress = 94907000,             // seconds
          LoadingTipCount = 94906000,       // how many words are tips, from 80400000 on
          LoadingTips = 94940000,           // list of words: what the loading screen tells everybody
          LoadingTipsOfChapter2 = 94940001, // list of words: more tips, from chapter 20002000 on
          LoadingTipsOfChapter5 = 94940002, // list of words: more tips, from chapter 20005000 on
          LoadingTipsOfChapter7 = 94940003, // list of words: more tips, from chapter 20007000 on
          LoadingPictures = 94940010,       // list of sprites
          UpdatePictures = 94940011,        // "picture*word"

          // ---- switches, "condition|state|word": whether a feature is open to the player, and what to say if not. See
          // FeatureLock.h. Of the home screen:
          MailSwitch = 94800005,      // letters
          FriendsSwitch = 94800007,   // friends
          WorkshopSwitch = 94800010,  // the workshop of equipment
          StoreroomSwitch = 94800011, // the storeroom
          ParcelsSwitch = 94800012,   // the shop of parcels
          ExamSwitch = 94800013,      // the exam
          CheckInSwitch = 94800014,   // the daily check-in
          StorySwitch = 94800017,     // the map of chapters
          RechargeSwitch = 94800021,  // buying crystals
          QuestsSwitch = 94800022,    // quests
          ExploreSwitch = 94800029,   // the exploration
          SupportSwitch = 94800034,   // the calls for help. The mission in its condition counts as a milestone
          MarkForgeSwitch = 94800036, // the workshop of marks
          // Of the map, the heroes, the battle and the friends:
          StoryTabSwitch = 94800018,     // the map's story
          PracticeTabSwitch = 94800019,  // the map's practice
          SpecialTabSwitch = 94800020,   // the map's special missions
          MissionHintSwitch = 94800035,  // the hints before a mission
          MarksSwitch = 94800002,        // a hero's marks
          OutfitsSwitch = 94800003,      // a hero's outfits
          AutoPlaySwitch = 94800024,     // the computer plays the battle
          BattleSpeedSwitch = 94800028,  // faster battles
          PlansSwitch = 94800030,        // how the computer plays a hero
          UnionSwitch = 94800031,        // the union of friends
          DuelSwitch = 94800032,         // a battle against a friend's team
          FriendDetailSwitch = 94800033, // what a friend has
          // Of the settings' own screen:
          GiftCodesSwitch = 94800016,      // gift codes
          QuestionsSwitch = 94800026,      // questions to the makers
          CommunitySwitch = 94800037,      // the page of the community
          LanguagesSwitch = 94800038,      // the choice of language
          DisplayTabSwitch = 94800039,     // window and size
          NoticesSwitch = 94800040,        // notices
          FrameRateSwitch = 94800042,      // the frame rate; depends only on its editions
          EnergyReminderSwitch = 94800043, // tells when the energy is full; depends only on its editions
          EventRemindersSwitch = 94800044, // tells when an event begins; depends only on its editions
          LogOutSwitch = 94800045,         // logging out
          AccountCentreSwitch = 94800046,  // the page of the account
          AccountTabSwitch = 94800047,     // all about the account
          CouponsSwitch = 94800048,        // coupons
          FaqSwitch = 94800049,            // frequently asked questions
          FacebookSwitch = 94800050,       // linking a Facebook account
          GoogleSwitch = 94800051,         // linking a Google account
          ContactSwitch = 94800052,        // writing to the support
          DeletionSwitch = 94800053,       // deleting the account
          BindingSwitch = 94800054,        // binding a guest's account
          GameCenterSwitch = 94800055,     // linking a Game Center account
          PushSwitch = 94800056,           // messages to the phone
          NightPushSwitch = 94800057,      // messages to the phone at night
          VoicesSwitch = 94800058,         // the language of voices
          ReviewSwitch = 94800059          // asking the player for a review; depends only on its editions
);
using enum Id::Value;

// ---- languages, one per row. The last id of each kind has no row yet.
constexpr int FirstLanguage = 94120000, LastLanguage = 94121000; // of texts: "en"
constexpr int FirstVoice = 94121100, LastVoice = 94122000;       // of voices: "word|en"

} // namespace settings
