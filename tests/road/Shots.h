// The pictures of a journey, and the texts on them that don't fit. It does nothing unless `./test --shots` has set
// TOLVAN_SHOTS to a folder; TOLVAN_LANGUAGE and TOLVAN_SIZE say how they look.
#pragma once
#include "app/Options.h"
#include "game/ui/stack/GUIScreen.h"

class Shots {
public:
    static void Prepare(Options& options);

    void Frame();        // takes the picture of a screen that has come to rest
    void BeforeAPress(); // and of one that is left sooner
    void Take(const std::string& name);

    // One line for each visible text that overflows its place, lies off the screen or still shows a "{0}".
    static std::vector<std::string> BadTexts();

private:
    std::vector<Ref<GUIScreen>> known_;
    Ref<GUIScreen> due_;
    double dueAt_ = 0;
    int count_ = 0;
};
