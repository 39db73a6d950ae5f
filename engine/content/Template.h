// A tree of objects kept outside every scene, from which copies are made. It is written by hand as XML; see
// docs/content.md for the format.
//
//   SceneObject& panel = Assets::Load<Template>("ShopPanel")->Copy(&root);
#pragma once
#include "engine/content/Assets.h"

namespace engine {

class SceneObject;
struct Quaternion;
struct Vector3;

class Template : public Asset {
public:
    explicit Template(SceneObject& detachedRoot); // takes ownership
    ~Template() override;

    SceneObject& Root() const { return *root_; }
    bool IsSkeleton() const { return ofSkeleton_; } // it has no layer of its own; a copy takes its parent's
    // The whole copy exists before its first callback runs. Without a parent it goes to the root of the active scene.
    SceneObject& Copy(SceneObject* parent = nullptr) const;
    SceneObject& CopyAt(Vector3 position, Quaternion rotation, SceneObject* parent = nullptr) const; // in the world

    // A loaded asset as a template: itself, or for a skeleton an object that shows it. Null for anything else.
    static Held<Template> Of(Asset* asset);

    // Null if the text isn't XML. Classes and settings that don't exist are logged with their line and skipped.
    static Held<Template> Read(const AssetFile& file);

    // Writes a tree, live or not, in the format of template files. Settings with their default values are left out.
    static std::string Write(const SceneObject& root);

private:
    SceneObject* root_;
    bool ofSkeleton_ = false;
};

} // namespace engine
