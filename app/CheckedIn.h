// For pictures and journeys that are about something else: the device claims that its player has already checked in
// today, whatever day the server has, so the check-in doesn't open over the lobby by itself.
#pragma once

void CountAsCheckedIn(bool on); // for all clients of this process
void WatchTheLobby();           // once for each game
