#include "game/shelf/PrefabReference.h"

#include "engine/object/Transform.h"
#include "tests/engine/content/Fixture.h"

TEST_F(ContentTest, AReferenceStandsForATemplate) {
    Write("lamp.xml", R"(<object at="1 2 3"/>)");
    Write("room.xml", R"(<object><object name="nest"><PrefabReference prefab="lamp"/></object>
        <object name="place" at="5 0 0"><PrefabReference prefab="lamp" instantiateMode="Replace"/></object></object>)");
    SceneObject& room = engine::Assets::Load<engine::Template>("room")->Copy();
    game.Step(0.01f);
    SceneObject* nested = room.Find("nest/Instance");
    ASSERT_TRUE(nested);
    EXPECT_EQ(nested->GetTransform().LocalPosition(), Vector3(1, 2, 3));
    EXPECT_EQ(room.Find("nest")->Get<PrefabReference>()->GetInstance<Transform>(), &nested->GetTransform());
    EXPECT_FALSE(room.Find("place"));
    ASSERT_TRUE(room.Find("lamp"));
    EXPECT_EQ(room.Find("lamp")->GetTransform().Position(), Vector3(6, 2, 3));
}
