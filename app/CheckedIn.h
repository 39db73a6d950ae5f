// For pictures and journeys that are about something else: the device then says at all times that its player has
// checked in today, whatever day the server has, so the check-in doesn't open over the lobby by itself.
#pragma once

void CountAsCheckedIn(bool on); // for all clients of this process
void KeepCheckedIn();           // before each frame
