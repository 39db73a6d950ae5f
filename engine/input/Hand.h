// Lets tests and tools play the game by the names of its widgets. It needs no graphics. Everything it does goes through
// `Input` at the widget's place on the screen, and takes as many frames as a hand would.
//
//   Hand hand;
//   if (!hand.Tap("btn_buy")) std::puts(hand.Why().c_str());
//   game.Run(0.5f);
//   EXPECT_EQ(hand.Text("lbl_gold"), "90");
//
// If a name occurs in several screens, use a path: "ShopPanel/btn_buy" is the btn_buy anywhere below ShopPanel. If
// several widgets match, it is the one drawn last. The "(Clone)" of a copy's name can be left out.
#pragma once
#include "engine/base/Value.h"
#include "engine/base/Vector.h"
#include "engine/object/SceneObject.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A path, an object, or a path below an object.
struct Widget {
    Widget(const char* path) : path(path) {}
    Widget(std::string path) : path(std::move(path)) {}
    Widget(std::string_view path) : path(path) {}
    Widget(SceneObject* object, std::string below = "") : object(object), path(std::move(below)), byObject(true) {}
    Widget(SceneObject& object, std::string below = "") : Widget(&object, std::move(below)) {}
    Widget(const Ref<SceneObject>& object, std::string below = "") : Widget(object.get(), std::move(below)) {}
    std::string Describe() const;

    Ref<SceneObject> object;
    std::string path;
    bool byObject = false;
};

class Hand {
public:
    std::function<void()> frame; // runs one frame; by default it steps the game by 1/60 second

    // ---- looking
    SceneObject* Find(const Widget& widget, bool hiddenToo = false) const; // null if there is none
    std::vector<SceneObject*> FindAll(const Widget& widget) const;         // the visible ones, in the order of drawing
    // The last of the matching widgets that shows this text, or this sprite, somewhere on it.
    SceneObject* WithText(const Widget& widget, std::string_view text) const;
    SceneObject* WithSprite(const Widget& widget, std::string_view sprite) const;
    bool Visible(const Widget& widget) const { return Find(widget); }
    Vector2 Place(const Widget& widget) const; // its centre, on the screen

    // What a widget shows, itself or else through the objects below it.
    std::string Text(const Widget& widget) const;
    std::string Sprite(const Widget& widget) const; // the name; "" for none
    float Fill(const Widget& widget) const;
    bool On(const Widget& widget) const; // whether a toggle is on
    // Any setting of one of its components, by name; an empty Value if there is none.
    Value Get(const Widget& widget, std::string_view setting) const;
    bool Set(const Widget& widget, std::string_view setting, const Value& value) const;

    // The names of all visible objects with a component of this class, or of one derived from it: the open screens.
    std::vector<std::string> All(std::string_view className) const;

    // ---- doing. False if the widget isn't visible, nothing there listens, or something else would get the press.
    bool Reachable(const Widget& widget) const;
    bool Tap(const Widget& widget) const { return Hold(widget, 0); }
    bool Hold(const Widget& widget, float seconds) const;
    bool Drag(const Widget& from, const Widget& to) const;
    bool DragBy(const Widget& widget, Vector2 pixels) const;
    bool Type(const Widget& field, const std::string& text) const; // replaces the field's text
    void Back() const;
    // Drags the list to its end and back, until the widget can be pressed. `find` returns null while a list that
    // recycles its cells hasn't created it.
    bool ScrollTo(const Widget& list, const Widget& widget) const;
    bool ScrollTo(const Widget& list, const std::function<SceneObject*()>& find) const;
    const std::string& Why() const { return why_; } // why the last of these returned false

    // These act on points of the screen, whatever is there. A drag pauses before it lets go, so that nothing keeps
    // gliding.
    void TapAt(Vector2 point, float seconds = 0) const;
    void DragAlong(const std::vector<Vector2>& points) const;

    // ---- waiting. WaitUntil and WaitFor return false after `seconds`.
    void Wait(float seconds) const;
    bool WaitUntil(const std::function<bool()>& test, float seconds = 10) const;
    bool WaitFor(const Widget& widget, float seconds = 10) const;

private:
    void Frame() const;
    std::optional<Vector2> Aim(const Widget& widget, bool toDrag) const;
    mutable std::string why_;
};

} // namespace engine
