// What the screens of a victory and of a defeat share with each other and with their buttons.
#pragma once
#include "game/config/rows/MissionRows.h"
#include "game/framework/base/BaseMono.h"

namespace battle_result {

using Settlement = MissionData::Settlement;

Ptr<MissionData> Mission(); // the one that was fought
Settlement Kind();
Ptr<Tolvan::W5::Common::OpInfo> Answer(); // what the server said to the result; an empty record without an answer
int Gained(int varyType);                 // how much of it the answer grants
std::string Portrait(int heroId);         // the name of the sprite
bool RanOutOfRounds();                    // the rounds were over before anybody had won

// The buttons that fit the battle, below the screen and hidden. `made` gets them.
void AddButtons(SceneObject& screen, Action<SceneObject&> made);
// The title that moves. `done` follows when it has played "in", and at once if there is no such title. `next` repeats
// after that.
void PlayTitle(const char* name, SceneObject* parent, int sound, const char* next, Action<SceneObject&> made,
               Action<> done);

void Leave();  // closes the battle's scene and all screens, behind the loading cover
void GoBack(); // opens the screen from which the battle was entered

} // namespace battle_result
