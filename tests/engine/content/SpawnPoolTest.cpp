#include "engine/content/SpawnPool.h"
#include "engine/base/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"
#include "tests/engine/content/Fixture.h"

using namespace engine;

namespace {

int created = 0;
struct Row : Component {
    void OnCreate() override { ++created; }
};
CLASS(Row, Base<Component>);

TEST(SpawnPool, CopiesComeBackInOrderAsTheLastChild) {
    Game game;
    created = 0;
    SceneObject& row = SceneObject::MakeDetached("row", false);
    row.Add<Row>();
    auto& list = SceneObject::Make("list");
    auto& pool = SpawnPool::Make(list, "rows");
    EXPECT_EQ(SpawnPool::Find(list, "rows"), &pool);
    EXPECT_EQ(SpawnPool::Find(list, "others"), nullptr);
    EXPECT_FALSE(pool.Has(row));
    pool.Prepare(row, 2);
    EXPECT_TRUE(pool.Has(row));
    EXPECT_EQ(list.ChildCount(), 2);
    EXPECT_EQ(created, 0);

    std::vector<SceneObject*> first, second;
    for (int i = 0; i < 3; ++i) first.push_back(&pool.Spawn(row, list));
    EXPECT_EQ(created, 3);
    for (auto* one : first) pool.Return(*one);
    EXPECT_FALSE(first[0]->Active());
    LogCapture log;
    pool.Return(*first[0]); // twice
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
    for (int i = 0; i < 3; ++i) second.push_back(&pool.Spawn(row, list));
    EXPECT_EQ(first, second);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(&list.Child(i), second[size_t(i)]); // list order is child order

    pool.Return(*second[0]);
    DestroyNow(second[0]);
    EXPECT_TRUE(pool.Spawn(row, list).Active());
    SceneObject::Discard(row);
}

} // namespace
