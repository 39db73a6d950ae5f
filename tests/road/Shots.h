// The pictures of a journey. It takes none unless `./test --shots` has set TOLVAN_SHOTS to a folder. TOLVAN_LANGUAGE
// and TOLVAN_SIZE say how the game looks, even without pictures.
#pragma once
#include "app/Options.h"
#include "game/ui/stack/GUIScreen.h"

class Shots {
public:
    static void Prepare(Options& options);

    void Frame();        // takes the picture of a screen that has come to rest
    void BeforeAPress(); // takes that of a screen that is left sooner, or has changed since, as a victory does
    void Take(const std::string& name);

private:
    std::vector<Ref<GUIScreen>> known_;
    Ref<GUIScreen> due_, untouched_; // the second has its picture, and nobody has pressed since
    double dueAt_ = 0;
    int count_ = 0;
};
