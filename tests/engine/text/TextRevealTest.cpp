#include "engine/text/TextReveal.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

TEST(RevealTextTest, TagsStayWholeWhileCharactersAppear) {
  const std::u16string_view text = u"a<color=red>b\U0001F600</color><quad material=1 size=9><u>c</u> < d";
  const auto shown = [&](int characters) { return RevealText(text, static_cast<float>(characters) / 9); };
  EXPECT_EQ(shown(0), u"<color=red></color><u></u>");
  EXPECT_EQ(shown(2), u"a<color=red>b</color><u></u>");
  EXPECT_EQ(shown(3), u"a<color=red>b\U0001F600</color><u></u>");
  EXPECT_EQ(shown(4), u"a<color=red>b\U0001F600</color><quad material=1 size=9><u></u>");
  EXPECT_EQ(shown(7), u"a<color=red>b\U0001F600</color><quad material=1 size=9><u>c</u> <");
  EXPECT_EQ(RevealText(text, 1), text);
}

}  // namespace
}  // namespace Engine
