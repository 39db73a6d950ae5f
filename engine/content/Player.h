// Plays by the names of widgets, like a person who can read the code: for tests and tools. It needs no picture, and a
// tap goes straight to its widget.
//
//   Player player;
//   player.Tap("btn_buy");
//   game.Run(0.5f);
//   EXPECT_EQ(player.Text("lbl_gold"), "90");
//
// A name may occur in several screens. A path then says which: "ShopPanel/btn_buy" is the btn_buy anywhere below
// ShopPanel. Of several that fit, the one drawn last is meant. The "(Clone)" of a copy's name can be left out.
#pragma once
#include "engine/base/Value.h"
#include "engine/object/Object.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class SceneObject;

class Player {
public:
    SceneObject* Find(std::string_view path, bool hiddenToo = false) const; // none if there is none
    bool Visible(std::string_view path) const { return Find(path); }

    // Presses and releases it. False if it isn't to be seen, or nothing there listens.
    bool Tap(std::string_view path) const;

    // What a widget shows, from itself or else from what lies below it.
    std::string Text(std::string_view path) const;
    std::string Sprite(std::string_view path) const; // the name; "" for none
    float Fill(std::string_view path) const;
    bool On(std::string_view path) const; // of a toggle
    // Any setting of one of its components, by name; none if there is no such thing.
    Value Get(std::string_view path, std::string_view setting) const;
    bool Set(std::string_view path, std::string_view setting, const Value& value) const;

    // The names of all visible objects with a component of this class, or of one derived from it: the open screens.
    std::vector<std::string> All(std::string_view className) const;
};

} // namespace engine
