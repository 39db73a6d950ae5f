// What the popups for a hero's and for a weapon's new level have in common, so that a victory can show either in turn.
#pragma once
#include "game/Common.h"

class BaseMono;
class UINode;

class LevelUpPopup {
public:
    virtual ~LevelUpPopup() = default;
    virtual void Init(int heroId, Action<> closeBack) = 0; // `closeBack` runs once, when the player closes it

protected:
    static constexpr float SlideWay = 1000, SlideSeconds = 0.4f;

    // Each `effect` is a member of the popup. It stays hidden until its moment, and is left out if it comes too late.
    static void LoadEffect(BaseMono& popup, const std::string& name, const UINode& parent, Ref<SceneObject>& effect);
    static void SlideValuesIn(BaseMono& popup, const UINode& values, const Ref<SceneObject>& effect);
    static void StampTip(BaseMono& popup, const UINode& line, const Ref<SceneObject>& effect);
};
