// Words that more than one screen uses. A word of a single screen has its name in that screen's file, and the server's
// reasons to refuse something are in ErrorCode.
#pragma once

namespace words {

// ---- buttons, and the titles of messages
constexpr int Ok = 80110031;
constexpr int Cancel = 80170004;
constexpr int UpdateOk = 80250005; // the button of a message about an update
constexpr int UsualTitle = 80140038;
constexpr int Collect = 80110021, Collected = 80110022;
constexpr int GoThere = 80103060;
constexpr int OpenSoMany = 80260029;
constexpr int Strengthen = 80190010;

// ---- marks and counts
constexpr int UnderWay = 80007010;
constexpr int SoManyOf = 80007011; // "3/5"
constexpr int OnTo = 80420109;     // "On to 2-1"
constexpr int YouHave = 80130070;
constexpr int Received = 80003109;
constexpr int Unlocked = 80130034;
constexpr int SoldOut = 80420009;
constexpr int FromParts = 80410029;
constexpr int LevelTooLow = 80130046;
constexpr int Talking = 80000030; // the three dots of somebody who is about to speak

// ---- levels. Lists of heroes and a hero's own screen can use different wordings.
constexpr int Level = 80000002; // without the number
constexpr int LevelIs = 80006000;
constexpr int LevelInList = 80110069;
constexpr int SkillLevelIs = 80130053;

// ---- time
constexpr int FromTo = 80003030; // year, month and day, twice
constexpr int DaysLeft = 80003198, HoursLeft = 80003199, MinutesLeft = 80003200;

// ---- the first of a row of names, to which a number is added
constexpr int FirstProperty = 80100000;
constexpr int FirstBreak = 80103070;  // what a skill breaks
constexpr int FirstWay = 80103080;    // how a skill reaches its target
constexpr int FirstPeriod = 80230043; // the period that a piece of equipment dates from
constexpr int FirstBelt = 80420100;   // "No belt"
constexpr int Armour = 80230004, Emblem = 80230005, Belt = 80230006;

// ---- answers to what the player tries
constexpr int ChooseFirst = 80004189;
constexpr int AllSet = 80270000;
constexpr int Changed = 80270004;
constexpr int RequestSent = 80380043;
constexpr int PurchaseOnItsWay = 80320015;
constexpr int NoPayment = 80150077;
constexpr int NotEnoughOf = 80230030;
constexpr int GoldShort = 80230041;
constexpr int NoMoreRefreshes = 80321007;
constexpr int WriteHere = 80250007;
constexpr int NeedsNewName = 80250022;
constexpr int NotSent = 80250027;
constexpr int NothingSaved = 80150091; // on a full disk

// ---- the account, the login and the network
constexpr int Notices = 80000034;
constexpr int VersionIs = 80000028;
constexpr int NoNetwork = 80310016;
constexpr int Terms = 80310195, Privacy = 80310196;
constexpr int Facebook = 80310191, Google = 80310192, GameCenter = 80310222;
constexpr int AccountCentre = 80250046;
constexpr int KeepTheGame = 80310145; // asks a guest to bind the account
constexpr int LogInAgain = 80310500;
constexpr int UnreadableReply = 80967001;

} // namespace words
