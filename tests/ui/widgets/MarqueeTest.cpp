/*
 * Queues items in a marquee from Lua, lets time pass in steps of a second and checks which item is
 * shown and where. The fixture builds the marquee with three prototypes under its panel, and the
 * Lua function `Fill` marks an item with its index and sets the width of its label. AddItems only
 * collects; the display starts with UpdateView, which takes the pause and the number of rounds.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/scene/NodeRectangle.h"
#include "engine/text/Text.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"
#include "ui/widgets/effects/MVUIMarquee.h"

namespace {

using Engine::Node;

// The order of the members matters: `node` is made by `world`, and `marquee` is added to `node`.
class UiMarquee : public testing::Test {
 protected:
  UiMarquee() {
    node->MakeRect().SetSize({400, 60});
    marquee->objectPanel = world.Make("panel", node);
    for (const char* name : {"notice", "banner", "third"}) {
      Node* item = world.Make(name, marquee->objectPanel);
      item->Rect()->SetSize({200, 40});
      world.Make("label", item)->Add<Engine::Text>();
    }
    world.SetGlobal("marquee", marquee);
    world.Run(R"(
      items = {}
      function Fill(item, width, index)
        items[index] = item
        item.name = "[" .. index .. "]" .. item.name
        item:Find("label").sizeDelta = Engine.Vector2(width, 40)
      end)");
  }

  // The shown items with their places: "[0]notice 450 0".
  std::string Shown() const {
    // Entries are joined without a separator, so two items shown at once would match none of the
    // expected texts.
    std::string shown;
    for (const Node* item : marquee->objectPanel->Children()) {
      const Engine::Vector2 place = item->Rect()->AnchoredPosition();
      if (!item->IsActive()) continue;
      shown += item->Name() + " " + std::to_string(std::lround(place.x)) + " " + std::to_string(std::lround(place.y));
    }
    return shown;
  }

  GameWorld world;
  Node* node = world.Make("marquee");
  MVUIMarquee* marquee = node->Add<MVUIMarquee>();
};

TEST_F(UiMarquee, ALongTextRunsLongerAfterThePause) {
  world.Run("marquee:AddItems('notice', {500}, Fill, true) marquee:UpdateView(2, 1)");
  world.Step(2, 1);
  // The item is 200 wide but its text 500, so it starts at (400 + 500) / 2 = 450. The next 24
  // seconds take it to -414, which is 864 units or 36 a second.
  EXPECT_EQ(Shown(), "[0]notice 450 0");
  world.Step(24, 1);
  EXPECT_EQ(Shown(), "[0]notice -414 0");
  world.Step(5, 1);
  EXPECT_EQ(Shown(), "[0]notice 0 0");
}

TEST_F(UiMarquee, ItemsTakeTurnsForTheirRoundsAndAreRecycled) {
  world.Run(R"(
    marquee:SetEditorItems(0, 0, "2:3,oops,9:1", "h:1,v:1")
    marquee:AddItems('notice', {10}, Fill, true)
    marquee:AddItems('unknown', {10}, Fill, false)
    marquee:AddItems('banner', {10}, Fill, false)
    marquee:UpdateView(0, 2))");
  // Three entries go in and two are kept.
  EXPECT_EQ(marquee->editorItemList.size(), 2u);
  EXPECT_EQ(marquee->editorItemList[1].name, "notice");
  EXPECT_EQ(world.log.Texts(Engine::LogType::Error).size(), 2u);
  // The first item enters from the side at (400 + 200) / 2 = 300, the second vertically at (60 +
  // 40) / 2 = 50. After two rounds of both, the last one rests at 0 0.
  for (const char* run : {"[0]notice 300 0", "[1]banner 0 50", "[0]notice 300 0", "[1]banner 0 50", "[1]banner 0 0"}) {
    EXPECT_EQ(Shown(), run);
    world.Step(1, 1);
  }

  world.Run("marquee:AddItems('banner', {10}, Fill, true) marquee:UpdateView(0, -1)");
  // Three prototypes and two copies: the new banner reuses the copy from before.
  EXPECT_EQ(marquee->objectPanel->ChildCount(), 5);
  world.Step(20, 1);
  EXPECT_EQ(Shown(), "[0]banner 0 50");
  // Nothing was added since the last UpdateView, so this one empties the display.
  world.Run("marquee:UpdateView(0, -1)");
  world.Step(2, 1);
  EXPECT_EQ(Shown(), "");
}

TEST_F(UiMarquee, AFillCallbackMayStartAnotherDisplay) {
  // The callback replaces the list while the outer calls are still busy with it. The inner display
  // has to win, although the outer list holds a second item.
  world.Run(R"(
    marquee:AddItems('notice', {1, 2}, function()
      marquee:AddItems('banner', {10}, Fill, true)
      marquee:UpdateView(0, 0)
    end, true)
    marquee:UpdateView(0, 1))");
  world.Step(1, 1);
  EXPECT_EQ(Shown(), "[0]banner 0 0");
}

}  // namespace
