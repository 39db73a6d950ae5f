// Reads whatever a hot-fix script could read, and in the same way: from every object of the scenes through its members,
// and from what events and notifications pass on.
//
//   ScriptReach scripts;
//   scripts.Look(); // and again, whenever there is something new to see
//   EXPECT_EQ(scripts.Find("seven lamps"), ""); // or "LoginManager.UserInfo.PassWord"
#pragma once
#include "engine/object/Type.h"

#include <map>
#include <set>
#include <string>

class ScriptReach {
public:
    ScriptReach(); // listens to the notifications from now on
    ~ScriptReach();
    void Look();
    std::string Find(const std::string& text) const; // the path to a value that contains it, or ""

private:
    struct Known : std::enable_shared_from_this<Known> { // the listeners share it
        std::map<std::string, std::string> found;        // texts and numbers, and the path to each
        std::set<const void*> objects, records;          // already read by this look
        std::set<std::pair<int, const void*>> heard;
        void Read(const engine::Value& value, const std::string& way);
        void Read(engine::Object& object, const std::string& way);
        void Read(const engine::Type& type, void* at, const std::string& way, int owner);
        void Tell(std::span<const engine::Value> told, const std::string& way);
        void Hear(const engine::Type& actions, void* event, const std::string& way, int owner);
    };
    std::shared_ptr<Known> known_ = std::make_shared<Known>();
};
