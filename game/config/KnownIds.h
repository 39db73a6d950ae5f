// The rows that the code itself refers to, for client and server. It knows all others only through the tables.
#pragma once

namespace items {

// ---- currencies
constexpr int Gold = 43000001, Crystals = 43000002, Energy = 43000003, Honour = 43000004;
constexpr int Brass = 43000005;        // what equipment leaves when it is taken apart
constexpr int FriendsGift = 43000007;  // thanks for a friend's help
constexpr int ParcelKey = 43000009;    // pays for a draw, or for a redraw
constexpr int MarkDust = 43230000;     // what marks leave when they are taken apart
constexpr int OutfitTicket = 43600000; // pays for an outfit

// ---- things to use
constexpr int NamePlate = 43000010;                      // pays for one new name
constexpr int FirstBook = 43200000, LastBook = 43200003; // give experience to heroes, the smallest amount first
constexpr int Hourglass = 43220101;                      // takes back one level of a weapon

} // namespace items

namespace chapter_ids {

constexpr int StudyHall = 20301000, CallsForHelp = 20400000, Exam = 20600000;

} // namespace chapter_ids

namespace mission_ids {

constexpr int First = 21000010; // the opening of the game is over once it is cleared

} // namespace mission_ids
