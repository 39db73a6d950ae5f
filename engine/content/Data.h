// Hand-written content as a plain tree. XML and JSON both become one, so that one reader handles all settings.
#pragma once
#include "engine/content/AssetSource.h"
#include "engine/io/Json.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Component;
class SceneObject;
struct ClassInfo;
struct Type;

struct Data {
    std::string name, text;
    int line = 0;
    bool attribute = false;
    std::vector<Data> parts; // attributes first, then elements

    const Data* Find(std::string_view part) const;
    std::string_view Text(std::string_view part, std::string_view otherwise = "") const;
};

bool ReadXml(std::string_view xml, Data& root, std::string& error);
Data TreeOf(const JsonValue& json); // the items of a list are parts without a name

// Fills settings from content. A value that doesn't fit is logged with its place, and the setting keeps its old one.
class SettingReader {
public:
    explicit SettingReader(const AssetFile& file) : file_(file) {}

    void Read(const ClassInfo& info, Object& object, const Data& settings); // all parts of `settings`
    void Read(const Type& type, void* to, const Data& from);
    void Complain(const Data& at, std::string_view what) const;

    // Returns the object that a text names, as seen from the component being read. If not set, objects can't be named
    // here.
    std::function<SceneObject*(std::string_view path)> findObject;

private:
    void ReadNumbers(const Type& type, void* to, const Data& from);
    void ReadCurve(void* to, const Data& from);
    void ReadReference(const Type& type, void* to, const Data& from);
    void ReadList(const Type& type, void* to, const Data& from);
    const AssetFile& file_;
};

} // namespace engine
