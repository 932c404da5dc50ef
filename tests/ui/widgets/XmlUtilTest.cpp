/*
 * Feeds attribute texts to the XML readers and checks the values, fallbacks and errors that come
 * out. With wraps a text in an element, so a test line reads as text in, value out. Much of it is
 * about telling a missing attribute, an empty one and one that can't be read from each other,
 * which the readers don't treat alike. The last test applies codes to real components instead of
 * reading values.
 */
#include "ui/widgets/XmlUtil.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/values/Format.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"
#include "ui/widgets/pointer/MVUIButtonScale.h"
#include "ui/widgets/text/MVUIImgText.h"

namespace {

using Engine::Vector2;
using Xml2UPrefab::XmlUtil;

class XmlAttributes : public testing::Test {
 protected:
  // An element "img" whose attribute "a" has this value.
  pugi::xml_node With(const char* value) {
    // Calls only add elements, and older ones stay valid because the document owns them. The
    // returned node is a mere handle and must not outlive the document.
    pugi::xml_node element = document.append_child("img");
    element.append_attribute("a") = value;
    return element;
  }

  pugi::xml_document document;
};

TEST_F(XmlAttributes, SizeHasATypeForEachAxis) {
  // An expected value is written as number and type for x, then for y, the type being the number
  // of the enumeration. Blanks are dropped, so " ,5 0" is an empty x and a y of 50. A negative
  // number passes only with an f, and error texts quote the value without its blanks.
  const std::pair<const char*, const char*> cases[] = {
      {"", "-0.0001 1, -0.0001 1"},
      {" ,5 0", "-0.0001 1, 50 0"},
      {"p100,40", "100 2, 40 0"},
      {"f,-30f", "0 3, -30 3"},
      {"-5, 3", "img: sz不能为负：-5,3"},
      {"-5p,3", "img: sz不能为负：-5p,3"},
      {"p,3", "img: sz的大小不能直接填p, 需要写上大小"},
      {"3,4p", "img: a=\"3,4p\" holds something that is not a finite number"},
      {"NaN,4", "img: a=\"NaN,4\" holds something that is not a finite number"},
      {"3", "img: a=\"3\" needs 2 parts"},
  };
  for (const auto& [value, expected] : cases) {
    std::string read;
    try {
      const auto [size, width, height] = XmlUtil::ReadTransSize(With(value), "a");
      read = Engine::Format("{0:0.####} {1}, {2:0.####} {3}", size.x, static_cast<int>(width), size.y,
                            static_cast<int>(height));
    } catch (const Engine::FormatError& error) {
      read = error.Message();
    }
    EXPECT_EQ(read, expected) << value;
  }
}

TEST_F(XmlAttributes, PlainValuesFallBack) {
  // A number that isn't whole is not cut to 1; the fallback is used.
  EXPECT_EQ(XmlUtil::ReadInt(With("1.5"), "a", 7), 7);
  EXPECT_EQ(XmlUtil::ReadFloat(With("x"), "a", 7), 7);
  EXPECT_EQ(XmlUtil::ReadFloat(With(" 1.5"), "a", 7), 1.5f);
  EXPECT_EQ(XmlUtil::ReadFloat({}, "a", 7), 7);
  EXPECT_TRUE(XmlUtil::ReadBool(With("True"), "a"));
  // A value that is there but isn't "true" reads as false, even with a fallback of true.
  EXPECT_FALSE(XmlUtil::ReadBool(With("1"), "a", true));
  EXPECT_EQ(XmlUtil::ReadString(With(""), "a"), "");
  // A missing attribute gives nothing, whereas an empty one gives an empty text.
  EXPECT_EQ(XmlUtil::ReadString(With(""), "b"), std::nullopt);
}

TEST_F(XmlAttributes, ListsOfNumbers) {
  // The axes are read separately: 10 is a percentage, and the empty second part keeps the 2 of the
  // fallback as a plain number.
  const XmlUtil::Margin margin = XmlUtil::ReadMargin(With("10%,"), "a", {1, 2});
  EXPECT_EQ(margin.margin, (Vector2{10, 2}));
  EXPECT_EQ(margin.byPercent, (Xml2UPrefab::Vector2Bool{true, false}));
  EXPECT_EQ(XmlUtil::ReadVector2Int(With(",4"), "a", {1, 2}), (Engine::IntVector2{1, 4}));
  // The order is top, left, bottom, right. An empty part counts as 0, but leaving parts out
  // altogether throws.
  const RectOffset border = XmlUtil::ReadRectOffset(With("1,2,,4"), "a");
  EXPECT_THAT((std::vector{border.top, border.left, border.bottom, border.right}), testing::ElementsAre(1, 2, 0, 4));
  EXPECT_THROW(XmlUtil::ReadRectOffset(With("1,2"), "a"), Engine::FormatError);
  // Comma and colon both separate. An empty part becomes 0, but an empty attribute is no list at
  // all.
  EXPECT_EQ(XmlUtil::ReadIntList(With("10,,20"), "a"), (std::vector{10, 0, 20}));
  EXPECT_EQ(XmlUtil::ReadIntList(With("4:8"), "a"), (std::vector{4, 8}));
  EXPECT_EQ(XmlUtil::ReadIntList(With(""), "a"), std::nullopt);
}

TEST_F(XmlAttributes, Codes) {
  EXPECT_EQ(XmlUtil::ReadAlign(With(" l t "), "a"), MVUILayout::Align::TopLeft);
  EXPECT_EQ(XmlUtil::ReadAlign(With("TL"), "a"), MVUILayout::Align::Auto);
  // An axis that no letter names is centred, and so is the whole pivot for an unknown letter. The
  // fallback is used only for an empty value.
  EXPECT_EQ(XmlUtil::ReadPivot(With("b"), "a", {1, 1}), (Vector2{0.5f, 0}));
  EXPECT_EQ(XmlUtil::ReadPivot(With("x"), "a", {1, 1}), (Vector2{0.5f, 0.5f}));
  EXPECT_EQ(XmlUtil::ReadPivot(With(""), "a", {1, 1}), (Vector2{1, 1}));
  using Anchor = Engine::TextAnchor;
  // Here the axis that isn't named comes from the given pivot: its y of 0 makes "r" the lower
  // right. A missing attribute gives the upper left, while an empty one gives the last argument.
  EXPECT_EQ(XmlUtil::ReadTextAnchor(With(" r"), "a", {0, 0}, Anchor::MiddleCentre), Anchor::LowerRight);
  EXPECT_EQ(XmlUtil::ReadTextAnchor(With("r"), "b", {1, 1}, Anchor::MiddleCentre), Anchor::UpperLeft);
  EXPECT_EQ(XmlUtil::ReadTextAnchor(With(""), "a", {1, 1}, Anchor::MiddleCentre), Anchor::MiddleCentre);
}

TEST_F(XmlAttributes, SetUpComponents) {
  GameWorld world;
  auto* text = world.Make("text")->Add<MVUIImgText>();
  XmlUtil::SetOverFlow(*text, "ce");
  EXPECT_TRUE(text->Ellipsis && !text->HasBestFit());
  // A new code also has to undo the one before: the ellipsis of "ce" is gone after "rh". An
  // unknown code selects best fit and cuts off what is too tall.
  XmlUtil::SetOverFlow(*text, "rh");
  EXPECT_TRUE(!text->Ellipsis && text->Vertical() == Engine::VerticalOverflow::Overflow);
  XmlUtil::SetOverFlow(*text, "?");
  EXPECT_TRUE(text->HasBestFit() && text->Vertical() == Engine::VerticalOverflow::Truncate);

  // The colour must be set before the effect is added, as the effect takes its raw colour from
  // this text.
  text->SetColour(Engine::Colour::Blue);
  MVUIButtonScale* effect = XmlUtil::SetClickEffect(text->GetNode(), "sc", 0.5f, Engine::Colour::Red, text);
  EXPECT_TRUE(effect->enableScale && effect->enableGrey);
  EXPECT_EQ(effect->rawColor, Engine::Colour::Blue);
  // The existing component is changed, not joined by a second one. "c" turns scaling off, so the
  // 0.9 is ignored and the rate stays at 0.5.
  EXPECT_EQ(XmlUtil::SetClickEffect(text->GetNode(), "c", 0.9f, Engine::Colour::Green), effect);
  EXPECT_FALSE(effect->enableScale);
  EXPECT_EQ(effect->tweenScaleRate.x, 0.5f);
  EXPECT_EQ(effect->pressedColor, Engine::Colour::Green);
}

}  // namespace
