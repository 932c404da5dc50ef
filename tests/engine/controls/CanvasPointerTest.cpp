/*
 * Checks how touches find things on a canvas and what those things then hear. The fixture lays a
 * canvas over the screen at 0.96 pixels a unit, as 750 units share 720 pixels; the tests give
 * points in pixels and sizes in units. Some set a touch and step the world, so that handlers note
 * lines in its trace, others just ask Pointers for the hits at a point. Taking the trace also
 * empties it, so a later check sees only what came after.
 */
#include <gtest/gtest.h>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/CanvasScaler.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/RectangleMask.h"
#include "engine/controls/ScrollRectangle.h"
#include "engine/controls/Slider.h"
#include "engine/device/InputControl.h"
#include "engine/physics/Collider.h"
#include "engine/pointer/Pointers.h"
#include "engine/pointer/Receivers.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

using namespace Engine;

namespace {

using Lines = std::vector<std::string>;

class PressTracer : public Component, public PointerDownHandler, public PointerUpHandler, public PointerClickHandler {
 public:
  void OnPointerDown(PointerEvent&) override { World::Note("down"); }
  void OnPointerUp(PointerEvent&) override { World::Note("up"); }
  void OnPointerClick(PointerEvent&) override { World::Note("click"); }
};

// Kept apart from PressTracer, so that a node can take presses and leave drags to a node above it.
class DragTracer : public Component, public BeginDragHandler, public DragHandler, public EndDragHandler {
 public:
  void OnBeginDrag(PointerEvent&) override { World::Note("begin drag"); }
  void OnDrag(PointerEvent&) override { World::Note("drag"); }
  void OnEndDrag(PointerEvent&) override { World::Note("end drag"); }
};

// Windows of 750 units height on a screen of 1280 by 720 pixels; their camera hangs below their own canvas.
class CanvasPointerTest : public testing::Test {
 protected:
  CanvasPointerTest() {
    root = World::Make("root");
    root->MakeRect();
    camera = World::Make("eye", root)->Add<Camera>();
    camera->isOrthographic = true;
    camera->orthographicSize = 1;
    camera->nearPlane = -1.5f;
    auto* canvas = root->Add<Canvas>();
    canvas->SetCamera(camera);
    canvas->SetMode(CanvasMode::BeforeCamera);
    auto* scaler = root->Add<CanvasScaler>();
    scaler->SetReferenceSize({1334, 750});
    // A match of 1 scales by the height alone: 720 / 750 = 0.96, so the canvas is 1280 / 0.96 =
    // 1333.33 units wide and not 1334.
    scaler->SetMatch(1);
    // Without a receiver the canvas would draw its images but report no hits on them.
    root->Add<CanvasReceiver>();
  }

  static Node* MakeImage(std::string_view name, Node* parent, Vector2 size) {
    Node* node = World::Make(name, parent);
    node->Add<Image>();
    node->Rect()->SetSizeDelta(size);
    return node;
  }
  // In the top right corner of its parent.
  static Node* MakeButton(Node* parent) {
    Node* button = MakeImage("button", parent, {100, 50});
    // With anchors and pivot all at the top right, the anchored position is the distance between
    // the two corners and doesn't depend on the parent's size.
    for (const auto set : {&NodeRectangle::SetAnchorMin, &NodeRectangle::SetAnchorMax, &NodeRectangle::SetPivot}) {
      (button->Rect()->*set)({1, 1});
    }
    button->Rect()->SetAnchoredPosition({-10, -10});
    button->Add<PressTracer>();
    return button;
  }

  void Touch(TouchPhase phase, Vector2 position) {
    // The touch is only handled in the step, so each phase needs a frame of its own.
    InputControl::SetTouch(0, phase, position);
    world.Step();
  }
  static Lines HitsAt(Vector2 point) {
    Lines names;
    for (const PointerHit& hit : Pointers::HitsAt(point)) names.push_back(hit.node->Name());
    return names;
  }

  World world;
  Node* root;
  Camera* camera;
};

constexpr Vector2 kOnButton = {1222, 686};

TEST_F(CanvasPointerTest, AButtonIsPressedByPixels) {
  EXPECT_NEAR(root->Rect()->Size().x, 1333.33f, 0.01f);
  MakeButton(root);
  Touch(TouchPhase::Began, kOnButton);
  Touch(TouchPhase::Ended, kOnButton);
  EXPECT_EQ(world.TakeTrace(), Lines({"down", "up", "click"}));
  // The right edge lies 10 units from the border, at 1280 - 9.6 = 1270.4 pixels, so these two
  // points fall on either side of it.
  EXPECT_EQ(HitsAt({1269, 686}), Lines({"button"}));
  EXPECT_EQ(HitsAt({1271, 686}), Lines());
}

TEST_F(CanvasPointerTest, AListTakesTheDragFromItsButton) {
  Node* view = World::Make("view", root);
  view->Rect()->SetSizeDelta(root->Rect()->Size());
  auto* scroll = view->Add<ScrollRectangle>();
  Node* content = World::Make("content", view);
  // With its pivot on the right edge and a position of half the root's width, the content ends
  // where the view ends. That puts its button at kOnButton too, and leaves the surplus width on
  // the left, so there is room to drag to the right.
  content->Rect()->SetPivot({1, 0.5f});
  content->Rect()->SetSizeDelta({3000, 750});
  content->Rect()->SetAnchoredPosition({root->Rect()->Size().x / 2, 0});
  scroll->content = content;
  scroll->isVertical = false;
  MakeButton(content);
  const float before = content->Rect()->AnchoredPosition().x;

  Touch(TouchPhase::Began, kOnButton);
  // 12 pixels exceed the drag distance of 10. The button has no drag handler, so the list above
  // takes the drag and the button's press ends with an "up" but no click.
  Touch(TouchPhase::Moved, kOnButton + Vector2(12, 0));
  EXPECT_EQ(world.TakeTrace(), Lines({"down", "up"}));
  Touch(TouchPhase::Moved, kOnButton + Vector2(30, 0));
  // All of the movement beyond the drag distance counts: 20 pixels.
  EXPECT_NEAR(content->Rect()->AnchoredPosition().x - before, 20.8333f, 0.01f);
  // The press was given up when the drag began, so lifting the finger tells the button nothing
  // more.
  Touch(TouchPhase::Ended, kOnButton + Vector2(30, 0));
  EXPECT_EQ(world.TakeTrace(), Lines());
}

TEST_F(CanvasPointerTest, AButtonThatIsDraggedItselfIsStillClicked) {
  // Press and drag now belong to the same node, so beginning the drag doesn't end the press. The
  // click still comes, between "up" and "end drag".
  MakeButton(root)->Add<DragTracer>();
  Touch(TouchPhase::Began, kOnButton);
  Touch(TouchPhase::Moved, kOnButton + Vector2(12, 0));
  Touch(TouchPhase::Ended, kOnButton + Vector2(12, 0));
  EXPECT_EQ(world.TakeTrace(), Lines({"down", "begin drag", "drag", "up", "click", "end drag"}));
}

TEST_F(CanvasPointerTest, HitsComeFrontFirst) {
  MakeImage("back", root, {200, 200});
  Node* window = World::Make("window", root);
  auto* canvas = window->Add<Canvas>();
  // With a sorting of its own the window leaves the root's order: layer 3 lifts it above "front",
  // although "front" is the later child of the root.
  canvas->SetOwnSorting(true);
  canvas->SetSortingLayer(3);
  auto* receiver = window->Add<CanvasReceiver>();
  MakeImage("raised", window, {200, 200});
  MakeImage("front", root, {200, 200});
  Node* wall = World::Make("wall");
  wall->SetPosition({0, 0, 5});
  wall->Add<BoxCollider>();
  // Colliders are found through a receiver on the camera; the wall comes after everything on the
  // canvases.
  camera->GetNode().Add<ColliderReceiver>();
  constexpr Vector2 kMiddle = {640, 360};
  EXPECT_EQ(HitsAt(kMiddle), Lines({"raised", "front", "back", "wall"}));
  // The root's receiver doesn't stand in for a canvas that sorts itself, so "raised" can't be hit
  // without this one.
  receiver->SetEnabled(false);
  EXPECT_EQ(HitsAt(kMiddle), Lines({"front", "back", "wall"}));
  receiver->SetEnabled(true);
  window->SetLayer(9);
  EXPECT_EQ(HitsAt(kMiddle), Lines({"raised", "front", "back", "wall"}));
  // The layer alone changed nothing; the image is lost once the camera's mask lacks that layer's
  // bit.
  camera->cullingMask &= ~(1 << 9);
  EXPECT_EQ(HitsAt(kMiddle), Lines({"front", "back", "wall"}));
  window->SetLayer(0);
  // A canvas without a sorting of its own is a part of the one above, which receives for it.
  canvas->SetOwnSorting(false);
  receiver->SetEnabled(true);
  // Now the order of the children decides: "back", window, "front", read from the last to the
  // first. "raised" is listed once, although its window has an enabled receiver too.
  EXPECT_EQ(HitsAt(kMiddle), Lines({"front", "raised", "back", "wall"}));
}

TEST_F(CanvasPointerTest, ManyThingsRefuseAHit) {
  Node* panel = World::Make("panel", root);
  Node* image = MakeImage("image", panel, {200, 200});
  auto* graphic = image->Get<Image>();
  // The image reaches 100 units from its middle, and the corner point lies 80 pixels or 83.3 units
  // out both ways. Whatever cuts a side back to 50 units loses the corner but keeps the middle.
  constexpr Vector2 kMiddle = {640, 360}, kCorner = {720, 440};
  const auto isHit = [&](Vector2 point) { return !HitsAt(point).empty(); };
  EXPECT_TRUE(isHit(kMiddle) && isHit(kCorner));

  // Each refusal below is undone before the next one, so that a miss has a single cause.
  graphic->SetHitPadding({0, 0, 50, 0});
  EXPECT_TRUE(isHit(kMiddle) && !isHit(kCorner));
  graphic->SetHitPadding({});
  panel->Add<RectangleMask>();  // 100 units wide
  EXPECT_TRUE(isHit(kMiddle) && !isHit(kCorner));
  image->Add<Canvas>()->SetOwnSorting(true);  // no mask reaches beyond such a canvas
  // Needed since the image now sorts itself and the root's receiver passes it over.
  image->Add<CanvasReceiver>();
  EXPECT_TRUE(isHit(kMiddle) && isHit(kCorner));

  // Unlike the mask, a group above still governs a canvas with its own sorting.
  panel->Add<CanvasGroup>()->takesHits = false;
  EXPECT_FALSE(isHit(kMiddle));
  panel->Get<CanvasGroup>()->takesHits = true;
  // Turned by half a circle, the image shows its back to the camera.
  image->SetLocalEuler({0, 180, 0});
  EXPECT_FALSE(isHit(kMiddle));
  image->SetLocalEuler({});
  image->SetLocalScale({0, 0, 0});
  EXPECT_FALSE(isHit(kMiddle));
  image->SetLocalScale({1, 1, 1});
  EXPECT_TRUE(isHit(kMiddle));
  graphic->SetTakesHits(false);
  EXPECT_FALSE(isHit(kMiddle));
  graphic->SetTakesHits(true);
  root->Get<Canvas>()->SetMode(CanvasMode::InWorld);
  EXPECT_TRUE(isHit(kMiddle));
  // A canvas in the world has no other way to turn a pixel into a ray than its camera.
  root->Get<Canvas>()->SetCamera(nullptr);
  EXPECT_FALSE(isHit(kMiddle));
}

TEST_F(CanvasPointerTest, ASliderFollowsTheFingerFromTheFirstPixel) {
  Node* bar = MakeImage("bar", root, {200, 40});
  auto* slider = bar->Add<Slider>();
  Node* fill = World::Make("fill", bar);
  slider->SetFill(fill);
  Touch(TouchPhase::Began, {640, 360});
  EXPECT_NEAR(slider->Value(), 0.5f, 1e-3f);
  // 4.8 pixels are 5 units of the bar's 200, thus 0.025 more. They are less than the drag distance
  // that holds back a list, so the slider doesn't wait for it.
  Touch(TouchPhase::Moved, {644.8f, 360});
  EXPECT_NEAR(slider->Value(), 0.525f, 1e-3f);
  // Far beyond the bar's right end at 736 pixels, and above it: the slider holds on to the finger
  // and stops at its most.
  Touch(TouchPhase::Moved, {1000, 500});
  EXPECT_EQ(slider->Value(), 1);
}

}  // namespace
