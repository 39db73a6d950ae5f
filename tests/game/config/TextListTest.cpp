#include "game/config/TextList.h"
#include "game/battle/director/BattleValueTools.h"
#include "game/battle/effects/SkillTexts.h"
#include "game/battle/effects/SkillTools.h"
#include "game/battle/units/RoleProperty.h"
#include "game/config/BaseData.h"
#include "game/data/DataTool.h"
#include "game/framework/base/BaseMono.h"
#include "server/Goods.h"

#include <gtest/gtest.h>

namespace {
template <class A, class B> std::string Shown(const std::pair<A, B>& pair);

template <class T> std::string Shown(const T& value) {
    if constexpr (std::is_convertible_v<T, std::string_view>)
        return std::string(value);
    else if constexpr (std::ranges::range<T>) {
        std::string text;
        for (auto& one : value) text += (text.empty() ? "" : ", ") + Shown(one);
        return "[" + text + "]";
    } else
        return Format("{0}", value);
}
std::string Shown(const Vector3& at) { return Format("{0} {1} {2}", at.x, at.y, at.z); }
template <class A, class B> std::string Shown(const std::pair<A, B>& pair) {
    return Shown(pair.first) + ":" + Shown(pair.second);
}
} // namespace

// What each reader of the tables' texts returns for texts that it doesn't expect.
TEST(TextList, BadTextsHaveOneAnswer) {
    struct Reader {
        std::string name;
        std::string (*read)(const std::string& text);
        std::vector<std::string> answers; // to each of the texts
    };
    const std::string texts[] = {"", "|", "a", "1*"};
#define READS(call) #call, [](const std::string& text) { return Shown(call); }
    const Reader readers[] = {
        {READS(Lenient::Numbers(text)), {"[]", "[0, 0]", "[0]", "[0]"}},
        {READS(Lenient::ByPlace(text, '*')), {"[]", "[]", "[]", "[0:1]"}},
        {READS(Lenient::Set(text, '*')), {"[]", "[]", "[]", "[1]"}},
        {READS(Lenient::Pairs(text)), {"[]", "[]", "[]", "[]"}},
        {READS(Lenient::Part(text, 0, '*')), {"", "|", "a", "1"}},
        {READS(Lenient::Part(text, 1, '*')), {"", "", "", ""}},
        {READS(Lenient::Part(text, -1, '*')), {"", "", "", ""}},
        {READS(Lenient::Part<int>(text, 0, '*', 7)), {"7", "7", "7", "1"}},
        {READS(Lenient::Point(text)), {"0 0 0", "0 0 0", "0 0 0", "1 0 0"}},
        {READS(Strict::Numbers(text, '*')), {"[]", "raises", "raises", "raises"}},
        {READS(Strict::Pairs(text)), {"[]", "raises", "raises", "raises"}},
        {READS(Strict::Part(text, 0, '*')), {"", "|", "a", "1"}},
        {READS(Strict::Part(text, 1, '*')), {"raises", "raises", "raises", ""}},
        {READS(Strict::Part<int>(text, 0, '*')), {"raises", "raises", "raises", "1"}},
        {READS(Strict::Point(text)), {"raises", "raises", "raises", "raises"}},
        {READS(BaseData::SplitToInt32HashSet(text, '|')), {"[]", "[]", "[]", "[]"}},
        {READS(BaseData::SplitToInt32List(text, '|')), {"[]", "[]", "[]", "[]"}},
        {READS(BaseData::SplitToInt32ListError(text, '|', 7)), {"[]", "[7, 7]", "[7]", "[7]"}},
        {READS(BaseData::SplitToInt32Dict(text, '|', '*')), {"[]", "[]", "[]", "[]"}},
        {READS(BaseData::SplitToSingleDict(text, '|', '*')), {"[]", "[]", "[]", "[]"}},
        {READS(BaseData::SplitToStringList(text, '|')), {"[]", "[]", "[a]", "[1*]"}},
        {READS(BaseData::SplitToStringDict(text, '|', '*')), {"[]", "[]", "[]", "[1:]"}},
        {READS((BaseData::SplitToDict<int, int>(text, '|', '*'))), {"[]", "[]", "[]", "[]"}},
        {READS(BaseData::SplitListToDict<float>(text, '|')), {"[]", "[]", "[]", "[]"}},
        {READS(DataTool::StringToSingle(text, 3)), {"0", "0", "0", "0"}},
        {READS(BattleValueTools::StrToFloatProperty(text, 3)), {"0", "0", "0", "0"}},
        {READS(RoleProperty::StrToFloatProperty(text, 3)), {"0", "raises", "raises", "raises"}},
        {READS(BaseMono::StrToV3(text)), {"0 0 0", "0 0 0", "0 0 0", "1 0 0"}},
        {READS(SkillTools::inst().SeffStrToList(text)), {"[]", "raises", "raises", "raises"}},
        {READS(Extension::IntParse(text)), {"0", "0", "0", "0"}},
        {READS(Extension::FloatParse(text)), {"0", "0", "0", "0"}},
        {READS(server::Amounts::Of(text)), {"[]", "[]", "[]", "[]"}},
    };
#undef READS
    for (auto& reader : readers) {
        std::vector<std::string> answers;
        for (auto& text : texts) try {
                answers.push_back(reader.read(text));
            } catch (const std::exception&) { answers.push_back("raises"); }
        EXPECT_EQ(answers, reader.answers) << reader.name;
    }
}

// A quest shows both rewards, so the player gets both.
TEST(TextList, GoodsThatAreNamedTwiceAddUp) {
    EXPECT_EQ(server::Amounts::Of("5*2|6*1|5*3"), (server::Amounts{{5, 5}, {6, 1}}));
}
