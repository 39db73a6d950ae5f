// Shows the frames per second, measured twice a second.
#include "engine/object/Time.h"
#include "game/devtools/GuiComponent.h"

using engine::Time;

class FPSDisplay : public GuiComponent {
public:
    static constexpr const char* display = "{0} FPS";

    void Start() override {
        HOOK(this);
        timeLeft = updateInterval;
    }

    void Update() override {
        HOOK(this);
        if (Time::Delta() <= 0) return; // it is a divisor below
        ++frameCount;
        timeLeft -= Time::Delta();
        timePassed += Time::Scale() / Time::Delta();
        if (timeLeft > 0) return;
        fps = timePassed / float(frameCount);
        timeLeft = updateInterval;
        timePassed = 0;
        frameCount = 0;
    }

    void OnGUI() override {
        HOOK(this);
        Gui::Label(Format(display, int(fps)), Rect{10, 10, 100, 25});
    }

    int frameCount = 0;
    float fps = 0, timeLeft = 0, timePassed = 0, updateInterval = 0.5f;
};
CLASS(FPSDisplay, Base<Component>, KEEPS(FPSDisplay, frameCount, timeLeft, timePassed),
      Member<&FPSDisplay::updateInterval>, Member<&FPSDisplay::fps>);
