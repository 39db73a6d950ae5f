// The rows of the table Sysconf, the system settings, by name. A list in a value is joined by "|". A few more rows have
// a key of their own ("BannerCycle") and are found by it.
#pragma once

namespace settings {

// ---- the player
constexpr int UsualPortrait = 94000006; // the portrait of a new player
constexpr int RenamePrice = 94000010;   // crystals for a new name
constexpr int EnergyOffer = 94000012;   // "crystals*energy" of one purchase
constexpr int EnergyItem = 94000013;    // the item that gives energy
constexpr int Currencies = 94940500;    // the items that the profile shows, and that are reported when they are spent

// ---- the first steps
constexpr int m_testSysConfigId = 94000200; // the trial battles: "mission*setting with the team"
constexpr int LastGuideOfTrials = 94000210; // the group of the guide after which there are no more trial battles

// ---- heroes and what they wear
constexpr int HighestHeroLevel = 94100001;    // however many stars the hero has
constexpr int HighestWeaponLevel = 94100002;  // whatever the weapon
constexpr int HighestSkillLevel = 94100003;   // of any weapon's skill
constexpr int MostStars = 94101000;           // the most stars of a hero
constexpr int HeroAnimations = 94200000;      // columns of Actorshow: what a touched hero plays in turn
constexpr int WeaponAnimation = 94200001;     // what a touched weapon plays
constexpr int FilteredQualities = 94908000;   // the qualities that equipment can be filtered by
constexpr int DismantledQualities = 94909000; // the qualities that can be dismantled together

// ---- battles
constexpr int BattleSpeeds = 94001007;     // list: what the speed button goes through
constexpr int AttackFactors = 94801000;    // what a hit counts for the computer player, by plan of attack
constexpr int DefenceFactors = 94801001;   // what being in an enemy's reach counts, by plan of defence
constexpr int OutOfRangeFactor = 94801002; // what is left of that for a normal attack that needs a move first

// ---- shops and the exploration
constexpr int RenewalDays = 94902030;         // days left at which a month card can be bought again
constexpr int MostAtOnce = 94920060;          // the most that one purchase can bring
constexpr int ExploreTicket = 94940301;       // "item*count" to enter the exploration
constexpr int SecondExploreTicket = 94940302; // "item*count" to enter it without the first ticket

// ---- languages, one a row. The last id of each kind has no row yet.
constexpr int FirstLanguage = 94120000, LastLanguage = 94121000; // of texts: "en"
constexpr int FirstVoice = 94121100, LastVoice = 94122000;       // of voices: "word|en"

// ---- sounds and music
constexpr int CellHeldSound = 94930000;   // a cell of the board is held
constexpr int CellTappedSound = 94930001; // a cell of the board is let go
constexpr int LongClickSound = 94930002;  // a button is held
constexpr int ClickSound = 94930003;      // a button is clicked
constexpr int WarningSound = 94930006;    // before a boss
constexpr int IntrusionSound = 94930007;  // before an intrusion
// The music of the screens, 94930004, 94930005 and 94930009, is named in Tol, where scripts find it.

// ---- touch and waiting
constexpr int LongPress = 94907000;             // seconds
constexpr int LoadingTipCount = 94906000;       // how many words are tips, from 80400000 on
constexpr int LoadingTips = 94940000;           // list of words: what the loading screen tells everybody
constexpr int LoadingTipsOfChapter2 = 94940001; // list of words: more tips, from chapter 20002000 on
constexpr int LoadingTipsOfChapter5 = 94940002; // list of words: more tips, from chapter 20005000 on
constexpr int LoadingTipsOfChapter7 = 94940003; // list of words: more tips, from chapter 20007000 on
constexpr int LoadingPictures = 94940010;       // list of sprites
constexpr int UpdatePictures = 94940011;        // "picture*word"

// ---- switches, "condition|state|word": whether a feature is open to the player, and what to say if not. See
// FeatureLock.h. Of the home screen:
constexpr int MailSwitch = 94800005;      // letters
constexpr int FriendsSwitch = 94800007;   // friends
constexpr int WorkshopSwitch = 94800010;  // the workshop of equipment
constexpr int StoreroomSwitch = 94800011; // the storeroom
constexpr int ParcelsSwitch = 94800012;   // the shop of parcels
constexpr int ExamSwitch = 94800013;      // the exam
constexpr int CheckInSwitch = 94800014;   // the daily check-in
constexpr int StorySwitch = 94800017;     // the map of chapters
constexpr int RechargeSwitch = 94800021;  // buying crystals
constexpr int QuestsSwitch = 94800022;    // quests
constexpr int ExploreSwitch = 94800029;   // the exploration
constexpr int SupportSwitch = 94800034;   // the calls for help. The mission in its condition counts as a milestone
constexpr int MarkForgeSwitch = 94800036; // the workshop of marks
// Of the map, the heroes, the battle and the friends:
constexpr int StoryTabSwitch = 94800018;     // the map's story
constexpr int PracticeTabSwitch = 94800019;  // the map's practice
constexpr int SpecialTabSwitch = 94800020;   // the map's special missions
constexpr int MissionHintSwitch = 94800035;  // the hints before a mission
constexpr int MarksSwitch = 94800002;        // a hero's marks
constexpr int OutfitsSwitch = 94800003;      // a hero's outfits
constexpr int AutoPlaySwitch = 94800024;     // the computer plays the battle
constexpr int BattleSpeedSwitch = 94800028;  // faster battles
constexpr int PlansSwitch = 94800030;        // how the computer plays a hero
constexpr int UnionSwitch = 94800031;        // the union of friends
constexpr int DuelSwitch = 94800032;         // a battle against a friend's team
constexpr int FriendDetailSwitch = 94800033; // what a friend has
// Of the settings' own screen:
constexpr int GiftCodesSwitch = 94800016;      // gift codes
constexpr int QuestionsSwitch = 94800026;      // questions to the makers
constexpr int CommunitySwitch = 94800037;      // the page of the community
constexpr int LanguagesSwitch = 94800038;      // the choice of language
constexpr int DisplayTabSwitch = 94800039;     // window and size
constexpr int NoticesSwitch = 94800040;        // notices
constexpr int FrameRateSwitch = 94800042;      // the frame rate; goes by its editions alone
constexpr int EnergyReminderSwitch = 94800043; // tells when the energy is full; by its editions alone
constexpr int EventRemindersSwitch = 94800044; // tells when an event begins; by its editions alone
constexpr int LogOutSwitch = 94800045;         // logging out
constexpr int AccountCentreSwitch = 94800046;  // the page of the account
constexpr int AccountTabSwitch = 94800047;     // all about the account
constexpr int CouponsSwitch = 94800048;        // coupons
constexpr int FaqSwitch = 94800049;            // frequent questions
constexpr int FacebookSwitch = 94800050;       // linking a Facebook account
constexpr int GoogleSwitch = 94800051;         // linking a Google account
constexpr int ContactSwitch = 94800052;        // writing to the support
constexpr int DeletionSwitch = 94800053;       // deleting the account
constexpr int BindingSwitch = 94800054;        // binding a guest's account
constexpr int GameCenterSwitch = 94800055;     // linking a Game Center account
constexpr int PushSwitch = 94800056;           // messages to the phone
constexpr int NightPushSwitch = 94800057;      // messages to the phone at night
constexpr int VoicesSwitch = 94800058;         // the language of voices
constexpr int ReviewSwitch = 94800059;         // asking the player for a review; by its editions alone

} // namespace settings
