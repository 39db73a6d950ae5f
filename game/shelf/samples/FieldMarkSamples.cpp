// Components that do nothing but carry marks on their fields, for anybody who writes an editor that shows them.
#include "engine/object/MemberMarks.h"
#include "game/shelf/FieldMarks.h"
#include "game/ui/stack/GUIScreen.h"

using engine::MarkedMember;

struct AngleExample : Component {
    float angle = 0, angle2 = 0;
};
CLASS(AngleExample, Base<Component>, MarkedMember<&AngleExample::angle, [] { return AngleAttribute{0, 360}; }>,
      MarkedMember<&AngleExample::angle2, [] { return AngleAttribute{.min = 0, .max = 360, .knobSize = 64}; }>);

struct TagSelectorAttributeExample : Component {
    std::string TagString;
};
CLASS(TagSelectorAttributeExample, Base<Component>,
      MarkedMember<&TagSelectorAttributeExample::TagString, [] { return TagSelectorAttribute{}; }>);

static DerivedClassAttribute AnyScreen() { return {&engine::ClassOf<GUIScreen>()}; }
struct DerivedClassSamples : Component {
    std::string ffff, iii;
    int bbb = 0;
};
CLASS(DerivedClassSamples, Base<Component>, MarkedMember<&DerivedClassSamples::ffff, AnyScreen>,
      MarkedMember<&DerivedClassSamples::iii, AnyScreen>, MarkedMember<&DerivedClassSamples::bbb, AnyScreen>);

struct FindAssetsSamples : Component {
    std::string test;
};
CLASS(FindAssetsSamples, Base<Component>,
      MarkedMember<&FindAssetsSamples::test, [] { return FindAssetsAttribute{"t:Font"}; }>);

static RegexAttribute DottedAddress() {
    return {R"(^(?:\d{1,3}\.){3}\d{1,3}$)", "That is not an address. An example: 127.0.0.1"};
}
struct AttributesSample : Component {
    std::string serverAddress = "192.168.0.1";
    Ref<Transform> parentOfNewClone;
};
CLASS(AttributesSample, Base<Component>, MarkedMember<&AttributesSample::serverAddress, DottedAddress>,
      MarkedMember<&AttributesSample::parentOfNewClone, [] { return ReadOnlyAttribute{}; }>);

struct HierarchyColors : Component { // an editor tints objects whose names start with this
    struct HierarchyPatterns {
        std::string startsWith;
        Color color = Color::White;
        float bkgOpacity = 0.05f;
        struct Members;
    };
    std::vector<HierarchyPatterns> patterns;
};
struct HierarchyColors::HierarchyPatterns::Members : MEMBERS(HierarchyPatterns, startsWith, color, bkgOpacity) {};
CLASS(HierarchyColors, Base<Component>, Member<&HierarchyColors::patterns>);
