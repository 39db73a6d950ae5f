#include "engine/base/Ptr.h"

#include <gtest/gtest.h>

using engine::Ptr;

namespace sample {
struct Row {
    int id = 0;
};
} // namespace sample

TEST(Ptr, UsingNoneRaisesAnErrorThatNamesTheType) {
    Ptr<sample::Row> row = engine::New<sample::Row>({.id = 5}), same = row, none;
    same->id = 6;
    EXPECT_EQ(row->id, 6);
    try {
        none->id = 7;
        FAIL() << "nothing was raised";
    } catch (const engine::Missing& error) { EXPECT_STREQ(error.what(), "there is no sample::Row"); }
}
