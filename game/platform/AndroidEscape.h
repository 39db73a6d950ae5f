// The exit question that Android itself shows. It is only created there.
#pragma once
#include "game/framework/core/SingletonBehaviour.h"

class AndroidEscape : public SingletonBehaviour<AndroidEscape> {
public:
    void SetAlert(std::string title, std::string message, std::string yes, std::string no);
    static void ShowExitAlert(); // does nothing unless it has been created
    void ShowAlert();            // one at a time

    struct PositiveButtonListner {
        explicit PositiveButtonListner(AndroidEscape* parent);
        void onClick(int which) const; // ends the game
        Ref<AndroidEscape> parent;
    };
    struct NegativeButtonListner {
        explicit NegativeButtonListner(AndroidEscape* parent);
        void onClick(int which) const;
        Ref<AndroidEscape> parent;
    };

    std::string title = "tile", message = "message", yes = "Yes", no = "No";
    bool IsExistAlert = false; // the question is on the screen
};
