// What the battle's menu and its list of challenges share: their buttons to give up and to go on. `Self` is the panel's
// class, under whose name scripts replace these methods.
#pragma once
#include "game/battle/hud/BattleWords.h"
#include "game/ui/kit/Screen.h"
#include "game/ui/kit/UIEventListener.h"

template <class Self, class Node> class GiveUpPanel : public Screen<Self, Node> {
public:
    void OnClickGiveUp() {
        HOOK(this, UIEventListener::Clicked());
        BattleWords::AskToGiveUp();
        this->CloseThis();
    }

    void OnClickClose() override {
        HOOK(this, UIEventListener::Clicked());
        this->CloseThis();
    }
};
