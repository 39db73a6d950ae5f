// What the screens of a victory and of a defeat share with each other and with their buttons.
#pragma once
#include "game/config/rows/MissionRows.h"
#include "game/framework/base/BaseMono.h"

namespace battle_result {

using Settlement = MissionData::Settlement;

Ptr<MissionData> Mission(); // the one just fought
Settlement Kind();
Ptr<Tolvan::W5::Common::OpInfo> Answer(); // the server's answer to the result; an empty record if there was none
int Gained(int varyType);                 // how much of this kind the answer grants
std::string Portrait(int heroId);         // the sprite's name
bool RanOutOfRounds();                    // the last round ended before anybody had won

// Adds the buttons that fit the battle as a hidden child of the screen, and passes them to `made`.
void AddButtons(SceneObject& screen, Action<SceneObject&> made);
// Plays the animated title: "in" once, then `next` in a loop. Calls `done` after "in", or at once without such a title.
void PlayTitle(const char* name, SceneObject* parent, int sound, const char* next, Action<SceneObject&> made,
               Action<> done);

void Leave();  // closes the battle's scene and all screens, behind the loading cover
void GoBack(); // opens the screen from which the battle was entered

} // namespace battle_result
