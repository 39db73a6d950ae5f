// Reads along with a journey and finds the texts that don't fit. It needs no picture. Passing moments, such as a label
// that slides in from the edge, don't count: a text must stand still with its fault for half a second.
#pragma once
#include "engine/base/Vector.h"

#include <map>
#include <set>
#include <string>
#include <vector>

class TextWatch {
public:
    // Called once per frame. Returns a line for each visible text that is newly found to overflow its place, to break
    // its lines as no reader of its language would, to be off the screen, to be unreadable on a greyed button, to be
    // blank or to still show "{0}".
    std::vector<std::string> Frame();

private:
    struct Suspect {
        engine::Vector2 place;
        int looks = 0;
    };
    std::map<std::string, Suspect> suspects_; // by their lines
    std::set<std::string> told_;
    int frames_ = 0;
};
