// What the board of calls for help and the list of allies have in common.
#pragma once
#include "game/net/wire/SocialRecords.h"

struct MissionData;

namespace support {
using Call = Tolvan::W5::Common::ProtoCarnival;

bool IsCleared(const Call& call);
bool IsOfFriend(const Call& call);
std::string OwnerName(const Call& call);              // as plain text
engine::Ptr<MissionData> MissionOf(const Call& call); // null if our tables lack it
void Answer(const Call& call);                        // opens the ready screen, or says why not
} // namespace support
