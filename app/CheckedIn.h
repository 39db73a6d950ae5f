// Keeps the check-in from opening over the lobby by itself, for pictures and journeys that are about something else.
// The device then claims that its player has already checked in on the server's current day.
#pragma once

void CountAsCheckedIn(bool on); // for all clients of this process
void WatchTheLobby();           // call it once for each game
