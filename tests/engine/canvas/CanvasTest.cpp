/*
 * Checks the canvas itself: its size for different screens, its place before a camera, the order
 * of the graphics it draws, canvases within canvases, and groups that fade or block what is below
 * them. The fixture supplies a root canvas with its own camera. Changes to the tree and to sorting
 * show at once, while a new screen size or a moved camera is checked after a world step.
 */
#include "engine/canvas/Canvas.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/CanvasWorld.h"
#include "engine/canvas/ScreenPoints.h"

namespace Engine {
namespace {

class CanvasTest : public CanvasWorld {
 protected:
  // Without an argument it lists the root canvas, in the order of drawing.
  std::vector<std::string> Names(Canvas* canvas = nullptr) {
    std::vector<std::string> names;
    for (const Graphic* graphic : (canvas ? canvas : m_canvas)->Graphics()) names.push_back(graphic->GetNode().Name());
    return names;
  }
  using NameList = std::vector<std::string>;
};

TEST_F(CanvasTest, IsAsLargeAsItsWindowsNeed) {
  const struct {
    int32_t width, height;
    float match, narrowAspect;
    Vector2 size;
  } cases[] = {{1280, 720, 1, 0, {1333.3333f, 750}},    {1024, 768, 0, 0, {1334, 1000.5f}},
               {2436, 1125, 1, 0, {1624, 750}},         {1334, 3000, 0.5f, 0, {667, 1500}},
               {1280, 720, 1, 1.7f, {1333.3333f, 750}}, {1024, 768, 1, 1.7f, {1334, 1000.5f}}};
  for (const auto& [width, height, match, narrowAspect, size] : cases) {
    SetScreen(width, height);
    m_scaler->SetMatch(match);
    m_scaler->SetNarrowAspect(narrowAspect);
    world.Step();
    EXPECT_FLOAT_EQ(m_root->Rect()->Size().x, size.x);
    EXPECT_FLOAT_EQ(m_root->Rect()->Size().y, size.y);
    // The camera's picture is two units high, wherever the canvas is.
    const auto corners = m_root->Rect()->WorldCorners();
    // Corners run from the lower left by way of the upper left to the upper right.
    EXPECT_NEAR(corners[1].y, 1, 1e-5f);
    EXPECT_NEAR(corners[0].y, -1, 1e-5f);
    EXPECT_NEAR(corners[2].x, static_cast<float>(width) / static_cast<float>(height), 1e-5f);
  }
  // The camera hangs below the canvas, so moving the canvas before it would move the camera too;
  // the canvas stays where it is.
  EXPECT_EQ(m_root->Position(), Vector3());
}

TEST_F(CanvasTest, AButtonInTheCornerLiesWhereItIsSeen) {
  Node* button = Make("button", {100, 50});
  NodeRectangle& rectangle = *button->Rect();
  rectangle.SetPivot({1, 1});
  rectangle.SetAnchorMin({1, 1});
  rectangle.SetAnchorMax({1, 1});
  rectangle.SetAnchoredPosition({-10, -10});
  // A unit is 720 / 750 = 0.96 pixels. The button's upper right corner is at 1280 - 9.6 = 1270.4
  // and 720 - 9.6 = 710.4, its left edge at 1270.4 - 96 = 1174.4, and its lower edge at 710.4 - 48
  // = 662.4. The points lie just inside and outside these edges.
  EXPECT_TRUE(IsOnRectangle(*button, {1222, 686}, m_camera));
  EXPECT_TRUE(IsOnRectangle(*button, {1175, 663}, m_camera));
  EXPECT_FALSE(IsOnRectangle(*button, {1173, 663}, m_camera));
  EXPECT_FALSE(IsOnRectangle(*button, {1222, 711}, m_camera));
  // The pivot is in that corner, so the corner is the local origin.
  const auto corner = ScreenToLocal(*button, {1270.4f, 710.4f}, m_camera);
  ASSERT_TRUE(corner);
  EXPECT_NEAR(corner->x, 0, 1e-3f);
  EXPECT_NEAR(corner->y, 0, 1e-3f);
}

TEST_F(CanvasTest, FollowsACameraThatIsNotItsOwn) {
  Camera* other = World::Make("other")->Add<Camera>();
  other->fieldOfView = 90;
  other->GetNode().SetPosition({5, 0, 0});
  other->GetNode().SetEuler({0, 90, 0});
  m_canvas->SetPlaneDistance(10);
  m_canvas->SetCamera(other);
  // Turned by 90 degrees the camera looks along x, so the plane lies at 5 + 10. With a field of
  // view of 90 degrees half the height there is 10 * tan(45°) = 10.
  EXPECT_EQ(m_root->Position(), Vector3(15, 0, 0));
  EXPECT_NEAR(m_root->Rect()->WorldCorners()[1].y, 10, 1e-4f);
  other->GetNode().SetPosition({0, 0, 3});
  world.Step();
  EXPECT_EQ(m_root->Position(), Vector3(10, 0, 3));
  // Without a camera it lies on the screen's pixels.
  DestroyNow(&other->GetNode());
  world.Step();
  const auto corners = m_root->Rect()->WorldCorners();
  EXPECT_EQ(corners[0], Vector3());
  EXPECT_NEAR(corners[2].x, 1280, 1e-3f);
}

TEST_F(CanvasTest, KeepsTheOrderOfTheTree) {
  Graphic* first = Show("first", {10, 10});
  Graphic* second = Show("second", {10, 10});
  Show("inner", {10, 10}, {}, &first->GetNode());
  EXPECT_EQ(Names(), NameList({"first", "inner", "second"}));
  second->GetNode().SetSiblingIndex(0);
  EXPECT_EQ(Names(), NameList({"second", "first", "inner"}));
  // Disabling a graphic takes out that one alone; hiding its node takes out what is below it as
  // well.
  first->SetEnabled(false);
  EXPECT_EQ(Names(), NameList({"second", "inner"}));
  first->GetNode().SetActive(false);
  EXPECT_EQ(Names(), NameList({"second"}));
  first->GetNode().SetActive(true);
  // "first" is active again but its graphic is still disabled, so only the moved child shows up.
  first->GetNode().Child(0)->SetParent(&second->GetNode());
  EXPECT_EQ(Names(), NameList({"second", "inner"}));
  DestroyNow(&second->GetNode());
  EXPECT_EQ(Names(), NameList());
}

TEST_F(CanvasTest, PartsWithASortingOfTheirOwnAreDrawnByThemselves) {
  Show("below", {10, 10});
  Node* window = Make("window", {100, 100});
  auto* part = window->Add<Canvas>();
  Show("button", {10, 10}, {}, window);
  // Without a sorting of its own the inner canvas passes its graphics to the outer one, and takes
  // over its camera and sorting order.
  EXPECT_EQ(Names(), NameList({"below", "button"}));
  EXPECT_EQ(part->GetCamera(), m_camera);
  m_canvas->SetSortingOrder(4);
  EXPECT_EQ(part->SortingOrder(), 4);

  part->SetOwnSorting(true);
  part->SetSortingOrder(3);
  EXPECT_EQ(Names(), NameList({"below"}));
  EXPECT_EQ(Names(part), NameList({"button"}));
  EXPECT_EQ(Canvas::All(), (std::vector<Canvas*>{part, m_canvas}));
  // With equal orders the place in the tree decides, so the outer canvas comes first. A sorting
  // layer outweighs the order: below, the outer canvas moves behind the inner one by its layer
  // alone.
  part->SetSortingOrder(4);
  EXPECT_EQ(Canvas::All(), (std::vector<Canvas*>{m_canvas, part}));
  m_canvas->SetSortingLayerName("2");
  EXPECT_EQ(Canvas::All(), (std::vector<Canvas*>{part, m_canvas}));

  part->SetOwnSorting(false);
  // A disabled canvas still hides what is below it: the button doesn't go back to the outer
  // canvas, though Canvas::Of now finds that one.
  part->SetEnabled(false);
  EXPECT_EQ(Names(), NameList({"below"}));
  EXPECT_EQ(Canvas::Of(*window), m_canvas);
}

TEST_F(CanvasTest, GroupsFadeAndBlockAllBelow) {
  Node* outer = Make("outer", {10, 10});
  Node* inner = Make("inner", {10, 10}, {}, outer);
  auto* all = outer->Add<CanvasGroup>();
  auto* own = inner->Add<CanvasGroup>();
  all->SetAlpha(0.5f);
  own->SetAlpha(0.5f);
  all->takesHits = false;
  // Alphas multiply down the tree: 0.5 * 0.5.
  EXPECT_EQ(CanvasGroup::AlphaOf(*inner), 0.25f);
  EXPECT_FALSE(CanvasGroup::TakesHits(*inner));
  // Cuts off both what the parents fade and what they block.
  own->ignoresParents = true;
  EXPECT_EQ(CanvasGroup::AlphaOf(*inner), 0.5f);
  EXPECT_TRUE(CanvasGroup::TakesHits(*inner));
  all->SetEnabled(false);
  EXPECT_TRUE(CanvasGroup::TakesHits(*outer));
  // A node holds one group at most; adding another gives null.
  EXPECT_EQ(outer->Add<CanvasGroup>(), nullptr);
}

}  // namespace
}  // namespace Engine
