// What the screens of a victory and of a defeat share with each other and with their buttons.
#pragma once
#include "game/config/rows/MissionRows.h"
#include "game/framework/base/BaseMono.h"

namespace battle_result {

using Settlement = MissionData::Settlement;

Ptr<MissionData> Mission(); // that was fought
Settlement Kind();
Ptr<Tolvan::W5::Common::OpInfo> Answer(); // of the server, or an empty one
int Gained(int varyType);                 // as the answer says; 0 if it doesn't
std::string Portrait(int heroId);         // a sprite
bool RanOutOfRounds();                    // before anybody had won

// The buttons that fit the battle, below the screen and hidden. `made` gets them.
void AddButtons(SceneObject& screen, Action<SceneObject&> made);
// The title that moves. `done` follows when it has played "in", and at once if there is no such title. `next` repeats
// after that.
void PlayTitle(const char* name, SceneObject* parent, int sound, const char* next, Action<SceneObject&> made,
               Action<> done);

void Leave();  // the battle's scene and all screens, behind the loading cover
void GoBack(); // to where the battle was entered from

} // namespace battle_result
