// For pictures and journeys that are about something else: whenever the lobby opens, the device says that its player
// has checked in today, whatever day the server has, so the check-in doesn't open over it by itself.
#pragma once

void CountAsCheckedIn(bool on); // for all clients of this process
void WatchTheLobby();           // once for each game
