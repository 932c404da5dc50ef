/*
 * Checks where widgets lie, how the root scales them, how panels clip and draw them, and which
 * bounds a branch of nodes has. Most checks set a property and read the result at once, so
 * whatever is kept between reads has to notice each change. Positions count upwards in y, and a
 * widget's rectangle lies around its node as the pivot says.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/device/Screen.h"
#include "engine/kit/KitBounds.h"
#include "engine/kit/KitNodes.h"
#include "engine/kit/KitPanel.h"
#include "engine/kit/KitPicture.h"
#include "engine/kit/KitRoot.h"
#include "engine/physics/Collider.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "support/World.h"

namespace Engine {
namespace {

// Widgets start with their pivot in the centre, which the numbers in the bounds tests rely on.
KitTexture* MakeWidget(Node* parent, int32_t width, int32_t height, Vector3 position = {}) {
  auto* widget = World::Make("widget", parent)->Add<KitTexture>();
  widget->SetSize(width, height);
  widget->GetNode().SetLocalPosition(position);
  return widget;
}

// Compares x and y and leaves out z.
void ExpectBox(const Bounds& box, Vector2 min, Vector2 max, const char* what) {
  EXPECT_EQ(static_cast<Vector2>(box.Min()), min) << what;
  EXPECT_EQ(static_cast<Vector2>(box.Max()), max) << what;
}

TEST(KitRoot, FitsItsDesignIntoEveryScreen) {
  World world;
  auto* root = world.Make("UI_root")->Add<KitRoot>();
  struct Case {
    int32_t width, height, activeHeight;
  };
  // A screen narrower than the design needs more height to keep 750 units across: 2400 * 750 /
  // 1080 is about 1667. A wider one keeps 1334. The scale makes the active height 2 units in the
  // world, whatever the screen.
  for (const Case& each : {Case{750, 1334, 1334}, {1080, 2400, 1667}, {1024, 768, 1334}, {1500, 2668, 1334}}) {
    Screen::current.width = each.width;
    Screen::current.height = each.height;
    world.Step();
    EXPECT_EQ(root->ActiveHeight(), each.activeHeight) << each.width;
    EXPECT_FLOAT_EQ(root->GetNode().LocalScale().x * static_cast<float>(each.activeHeight), 2) << each.width;
  }
  root->SetManualHeight(1000);
  root->SetManualWidth(500);
  // The screen is still 1500 by 2668. For a width of 500 a height of about 889 would do, so the
  // 1000 stands and the scale is 2 / 1000.
  root->UpdateScale();
  EXPECT_FLOAT_EQ(root->GetNode().LocalScale().x, 0.002f);
  root->ResetSize();
  EXPECT_EQ(root->ManualHeight(), 1334);
  EXPECT_EQ(KitRoot::Of(world.Make("below", &root->GetNode())), root);
}

TEST(KitWidget, LiesAroundItsPivot) {
  World world;
  KitTexture* widget = MakeWidget(nullptr, 100, 40, {10, 0});
  struct Case {
    KitPivot pivot;
    Vector2 bottomLeft;
  };
  // The node stays at (10, 0) and the rectangle moves around it: with the pivot at the bottom
  // right its left edge is at 10 - 100 = -90. Corner 0 is the bottom left and corner 2 the top
  // right.
  for (const Case& each : {Case{KitPivot::Centre, {-40, -20}},
                           {KitPivot::TopCentre, {-40, -40}},
                           {KitPivot::BottomRight, {-90, 0}},
                           {KitPivot::CentreLeft, {10, -20}}}) {
    widget->SetPivot(each.pivot);
    const auto corners = widget->WorldCorners();
    EXPECT_EQ(static_cast<Vector2>(corners[0]), each.bottomLeft);
    EXPECT_EQ(static_cast<Vector2>(corners[2]), each.bottomLeft + Vector2(100, 40));
  }
}

TEST(KitWidget, TakesARectangleOfItsParent) {
  World world;
  auto* room = world.Make("room")->Add<KitWidget>();
  room->SetPivot(KitPivot::TopCentre);
  room->SetRectangle(10, 20, 100, 40);
  // The node goes to where the pivot lies in the rectangle, the middle of its upper edge: 10 + 50
  // and 20 + 40.
  EXPECT_EQ(room->GetNode().LocalPosition(), Vector3(60, 60, 0));
  ExpectBox(KitBounds::InWorld(room->GetNode()), {10, 20}, {110, 60}, "the room that it takes");
}

TEST(KitWidget, KeepsItsColliderFitted) {
  World world;
  KitTexture* widget = MakeWidget(nullptr, 100, 40);
  auto* collider = widget->GetNode().Add<BoxCollider>();
  FitCollider(*collider);
  EXPECT_EQ(collider->Size(), Vector3(100, 40, 0));
  collider->SetCentre({0, 0, -10});
  widget->SetSize(50, 60);
  EXPECT_EQ(collider->Size(), Vector3(100, 40, 0)) << "nobody has asked for it";
  // From here on the collider follows each change of the widget by itself.
  widget->SetFitsCollider(true);
  widget->SetPivot(KitPivot::TopCentre);
  EXPECT_EQ(collider->Size(), Vector3(50, 60, 0));
  // With the pivot at the top the middle lies half the height below the node. The z set by hand is
  // kept.
  EXPECT_EQ(collider->Centre(), Vector3(0, -30, -10));
}

TEST(KitPanel, MultipliesAlphaAndMovesItsRegion) {
  World world;
  auto* outer = world.Make("outer")->Add<KitPanel>();
  auto* inner = world.Make("inner", &outer->GetNode())->Add<KitPanel>();
  KitTexture* widget = MakeWidget(&inner->GetNode(), 10, 10);
  outer->SetAlpha(0.5f);
  inner->SetAlpha(0.5f);
  widget->SetAlpha(0.8f);
  // Both panels count, so the result is 0.5 * 0.5 * 0.8; the widget's own alpha doesn't change.
  EXPECT_FLOAT_EQ(widget->FinalAlpha(), 0.2f);
  EXPECT_FLOAT_EQ(widget->Alpha(), 0.8f);

  inner->SetRectangle(-100, -50, 300, 200);
  inner->SetClipOffset({0, 30});
  // The rectangle is given by its corner but the region by its middle: -100 + 150 and -50 + 100.
  // The clip offset is added only in the final region.
  EXPECT_EQ(inner->BaseRegion(), Vector4(50, 50, 300, 200));
  EXPECT_EQ(inner->FinalRegion(), Vector4(50, 80, 300, 200));
}

TEST(KitPanel, JoinsWidgetsOfOneLookIntoDrawCalls) {
  World world;
  auto* panel = world.Make("panel")->Add<KitPanel>();
  const auto makeTexture = [](const char* name) {
    auto* texture = New<Texture2D>(1, 1);
    texture->SetName(name);
    return texture;
  };
  Texture2D *red = makeTexture("red"), *blue = makeTexture("blue");
  std::vector<KitTexture*> widgets;
  for (Texture2D* texture : {red, blue, red}) {
    widgets.push_back(MakeWidget(&panel->GetNode(), 10, 10));
    widgets.back()->SetTexture(texture);
  }
  using Names = std::vector<std::string>;
  // At equal depth they are drawn in the order they were made. The blue one lies between the red
  // ones, so those can't share a call.
  EXPECT_EQ(KitPanel::ActiveDrawCallNames(), (Names{"red", "blue", "red"}));
  // Now blue is drawn last and the red ones are neighbours, which joins them. The call left over
  // is kept as idle for later use.
  widgets[1]->SetDepth(5);
  EXPECT_EQ(KitPanel::ActiveDrawCallNames(), (Names{"red", "blue"}));
  EXPECT_EQ(KitPanel::IdleDrawCallNames().size(), 1u);
  widgets[1]->GetNode().SetActive(false);
  EXPECT_EQ(panel->DrawCalls().size(), 1u);
  EXPECT_EQ(panel->DrawCalls()[0].widgetCount, 2);
  // All three calls made so far are idle now, none of them thrown away.
  panel->GetNode().SetActive(false);
  EXPECT_EQ(KitPanel::ActiveDrawCallNames(), Names());
  EXPECT_EQ(KitPanel::IdleDrawCallNames().size(), 3u);
}

TEST(KitNodes, ShowingReachesAllBelow) {
  World world;
  Node* window = world.Make("window");
  Node* page = world.Make("page", window);
  Node* button = world.Make("button", page);
  button->SetActive(false);
  // Hiding switches off the top node alone, so the page keeps its own state. Showing switches on
  // everything below, even the button that was off before.
  SetBranchActive(*window, false);
  EXPECT_TRUE(page->IsActive());
  SetBranchActive(*window, true);
  EXPECT_TRUE(button->IsActiveInHierarchy());

  window->SetLayer(7);
  Node* copy = AddKitChild(*window, page);
  EXPECT_EQ(copy->Parent(), window);
  // The layer of the new parent goes to the copy and to what is below it.
  EXPECT_EQ(copy->Child(0)->Layer(), 7);
}

// The first widget covers x -50 to 50 and the second, below the item, 90 to 110. So the list's box
// reaches from (-50, -20) to (110, 20) at the start.
class KitBoundsTest : public testing::Test {
 protected:
  World world;
  Node* list = world.Make("list");
  Node* item = world.Make("item", list);
  KitTexture* first = MakeWidget(list, 100, 40);
  KitTexture* second = MakeWidget(item, 20, 20, {100, 0});
};

TEST_F(KitBoundsTest, FollowWhateverHappensBelow) {
  list->SetLocalPosition({1000, 0});
  // Reads the bounds after each change, so a kept box that missed it would show. The world's box
  // is the own one moved by the list's position, which holds while the list is neither turned nor
  // scaled.
  const auto expect = [&](Vector2 min, Vector2 max, const char* what) {
    ExpectBox(KitBounds::InOwnSpace(*list), min, max, what);
    ExpectBox(KitBounds::InWorld(*list), min + static_cast<Vector2>(list->Position()),
              max + static_cast<Vector2>(list->Position()), what);
  };
  expect({-50, -20}, {110, 20}, "at first");
  second->SetWidth(40);
  expect({-50, -20}, {120, 20}, "resized");
  item->SetLocalPosition({0, 100});
  expect({-50, -20}, {120, 110}, "something between them has moved");
  list->SetLocalPosition({500, 7});
  expect({-50, -20}, {120, 110}, "all has moved");
  // At 40 by 20 and turned by a right angle it is 20 wide and 40 high around (100, 100), so it
  // reaches 110 and 120.
  second->GetNode().SetLocalEuler({0, 0, 90});
  expect({-50, -20}, {110, 120}, "turned");
  // The turned item carries the widget from (100, 0) to (0, 100) in its own surroundings, 200
  // above the list. Both turns together make it lie flat again, so it ends at 210.
  item->SetLocalEuler({0, 0, 90});
  expect({-50, -20}, {50, 210}, "turned with what holds it");
  item->SetLocalEuler({});
  item->SetActive(false);
  expect({-50, -20}, {50, 20}, "hidden");
  // These changes happen while the widget is hidden and must count once it is shown: 100 + 30 is
  // 130.
  second->SetWidth(60);
  second->GetNode().SetLocalEuler({});
  item->SetActive(true);
  expect({-50, -20}, {130, 110}, "changed while it was hidden, and shown");
  second->SetEnabled(false);
  expect({-50, -20}, {50, 20}, "switched off");
  // Switched on again first, so that its absence next comes from the new parent alone.
  second->SetEnabled(true);
  item->SetParent(nullptr);
  expect({-50, -20}, {50, 20}, "taken out");
  item->SetParent(list);
  item->SetLocalPosition({});
  expect({-50, -20}, {130, 20}, "put back");
  DestroyNow(item);
  expect({-50, -20}, {50, 20}, "destroyed");
  list->SetLocalEuler({0, 0, 45});
  // Half the sides, 50 and 20, each add their share at 45 degrees.
  const float reach = 70 * std::sqrt(0.5f);
  EXPECT_NEAR(KitBounds::InWorld(*list).extents.x, reach, 0.001f) << "no larger than the turned widget";
  list->SetLocalEuler({});
  DestroyNow(first);
  EXPECT_FALSE(KitBounds::HasWidgets(*list));
  // Without widgets the box shrinks to a point at the list's position.
  ExpectBox(KitBounds::InWorld(*list), {500, 7}, {500, 7}, "empty");
}

TEST_F(KitBoundsTest, ReachHiddenWidgetsWhenAsked) {
  Node* hidden = world.Make("hidden", list);
  hidden->SetActive(false);
  const auto expect = [&](float right, const char* what) {
    // Asks both ways: the usual bounds must stay at 110 whatever happens to the hidden widget.
    EXPECT_EQ(KitBounds::InOwnSpace(*list, KitReach::WithInactive).Max().x, right) << what;
    EXPECT_EQ(KitBounds::InOwnSpace(*list).Max().x, 110) << what;
  };
  expect(110, "without one");
  // Made below an inactive node, so it has never been shown when it is first measured: 300 + 10 is
  // 310.
  KitTexture* never = MakeWidget(hidden, 20, 20, {300, 0});
  expect(310, "never shown");
  never->SetWidth(40);
  expect(320, "resized");
  hidden->SetLocalPosition({100, 0});
  expect(420, "moved");
}

TEST_F(KitBoundsTest, MeasureInTheSpaceOfOthers) {
  Node* page = world.Make("page");
  page->SetLocalScale({2, 2, 2});
  list->SetParent(page, false);
  list->SetLocalPosition({10, 0});
  // In the page's space the box is moved by the list's 10 but not doubled; the page's scale counts
  // only in the world, where -40 becomes -80 and 120 becomes 240.
  ExpectBox(KitBounds::InSpaceOf(*page, *list), {-40, -20}, {120, 20}, "of the parent");
  // The item stands at the list's origin, unturned, so the box is the list's own.
  ExpectBox(KitBounds::InSpaceOf(*item, *list), {-50, -20}, {110, 20}, "of a child");
  ExpectBox(KitBounds::InWorld(*list), {-80, -40}, {240, 40}, "of the world");
}

}  // namespace
}  // namespace Engine
