// Plays several motions, one at a time. It starts with the first whenever it is enabled; the next one follows by
// itself, or when its trigger is set.
//
//   <MotionStates>
//     <states>
//       <state name="wait"/>
//       <state name="travel" trigger="Move" next="wait"><lines><line kind="X" curve="0 0, 3 -20"/></lines></state>
//     </states>
//   </MotionStates>
#pragma once
#include "engine/base/Action.h"
#include "engine/cutscene/Motion.h"
#include "engine/object/Component.h"

#include <string>

namespace engine {

struct MotionState {
    std::string name;
    std::vector<MotionLine> lines;
    float length = 0; // 0: up to the last key, or one frame if there are none
    bool loop = false;
    std::string next;    // the state that follows at its end; "" stays in this one
    std::string trigger; // starts it, whatever is playing
    struct Members;
};

class MotionStates : public Component {
public:
    std::vector<MotionState> states;
    float speed = 1;

    void SetTrigger(const std::string& trigger); // takes effect in the next frame, once
    void ResetTrigger(const std::string& trigger);
    std::string Present() const;
    Signal<std::string> left; // called with the name of a state that was left

    void OnEnable() override;
    void Update() override;

private:
    void Enter(int state);
    void Change(int to);

    std::vector<std::string> triggers_;
    int present_ = -1;
    float time_ = 0;
};

} // namespace engine
