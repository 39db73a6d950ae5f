#include "game/framework/utils/TemplatePools.h"

#include "engine/ui/widgets/RecyclingList.h"
#include "game/facade/NotifyConst.h"
#include "tests/game/assets/Loads.h"

using SG::PoolInflationType;
using SG::PoolTools;

namespace {

struct TemplatePools : Loads {
    TemplatePools() { Write("HitNum.xml", R"(<ui><Image/></ui>)"); }
    PoolTools& tools = PoolTools::Instance();
    size_t Free(const char* name) { return tools.poolDict.at(name)->availableObjStack.size(); }
    SceneObject& Take(const char* name) { return *tools.GetObjectFromPool(name, true, 0); }
};

TEST_F(TemplatePools, GrowWhenTheyRunLow) {
    tools.InitPool("HitNum", 5, PoolInflationType::INCREMENT);
    EXPECT_FALSE(tools.PoolIsInited("HitNum")); // not loaded
    EXPECT_FALSE(tools.GetObjectFromPool("HitNum", true, 3));
    Load("HitNum");
    tools.InitPool("HitNum", 5, PoolInflationType::INCREMENT);
    EXPECT_EQ(Free("HitNum"), 6u);
    for (int i = 0; i < 6; ++i) EXPECT_TRUE(Take("HitNum").Active());
    EXPECT_EQ(Free("HitNum"), 1u);

    SceneObject& row = SceneObject::Make("row");
    tools.InitPool("row", &row, 1, PoolInflationType::DOUBLE);
    for (int i = 0; i < 4; ++i) Take("row"); // grows by 1 free + 1 in use, and by 1 + 3
    EXPECT_EQ(Free("row"), 4u);
    EXPECT_EQ(tools.poolDict.at("row")->objectsInUse, 4);
}

TEST_F(TemplatePools, GiveBackAndRemove) {
    Load("HitNum");
    auto taken = tools.GetObjectFromPool("HitNum", true, 3);
    taken->SetName("used");
    tools.Remove("HitNum");
    EXPECT_TRUE(tools.PoolIsInited("HitNum")); // one is out
    tools.ReturnTransformToPool(&taken->GetTransform());
    tools.ReturnObjectToPool(taken.get());
    EXPECT_EQ(taken->Name(), "HitNum");
    EXPECT_FALSE(taken->Active());
    EXPECT_EQ(Free("HitNum"), 4u);
    EXPECT_EQ(tools.poolDict.at("HitNum")->objectsInUse, -1);

    taken = &Take("HitNum");
    taken->Get<SG::PoolObject>()->OnDestory();
    tools.Remove("HitNum");
    EXPECT_FALSE(tools.PoolIsInited("HitNum"));
    tools.ReturnObjectToPool(taken.get()); // its pool is gone
    game.Step(0.1f);
    EXPECT_FALSE(taken);
}

TEST_F(TemplatePools, CellsOfListsComeFromThem) {
    Load("HitNum");
    SceneObject& object = SceneObject::MakeUI("list");
    object.Rect()->SetSize({100, 250});
    UIRect& content = *SceneObject::MakeUI("content", &object).Rect();
    auto& list = object.Add<engine::RecyclingList>();
    list.content = &content;
    list.horizontal = false;
    std::string filled;
    Action<const Value::List&> note = [&](const Value::List& args) {
        filled += args[0].To<SceneObject*>()->Name() + args[1].To<std::string>() + " ";
    };
    Tol::inst().AddNotifyListener(NotifyConst::SCROLL_CELL_CONTENT, note);
    list.entries = {"a", "b"};
    list.totalCount = 2;
    list.cellName = "HitNum";
    list.RefillCells();
    EXPECT_EQ(filled, "HitNuma HitNumb ");
    EXPECT_EQ(tools.poolDict.at("HitNum")->objectsInUse, 2);
    list.ClearCells();
    EXPECT_EQ(tools.poolDict.at("HitNum")->objectsInUse, 0);
    list.RefillCells();
    engine::DestroyNow(&object); // with its cells
    EXPECT_EQ(tools.poolDict.at("HitNum")->objectsInUse, 0);
    tools.Remove("HitNum");
    game.Step(0.1f);
    EXPECT_FALSE(tools.PoolIsInited("HitNum"));
}

} // namespace
