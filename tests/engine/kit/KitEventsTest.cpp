/*
 * Drives simulated mouse and touch input through event cameras and checks which nodes hear what,
 * and in what order. Components, relay listeners and global hooks write into one trace that World
 * keeps; TakeTrace hands it over and leaves it empty, so each comparison covers what came since
 * the last one. Press, Move and Release each step the world once, so a step sees a single change
 * of input. Points for those helpers count from the middle of the screen, while HitAt and SetTouch
 * take pixels, in which the middle is 640, 360.
 */
#include "engine/kit/KitEvents.h"

#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPanel.h"
#include "engine/kit/KitPointers.h"
#include "engine/kit/KitScreen.h"
#include "engine/scene/Scene.h"
#include "engine/values/Numbers.h"
#include "engine/values/TypeInfo.h"

using namespace Engine;

namespace {

using Trace = std::vector<std::string>;

// Notes what its node hears.
class Hearer : public Component {
 public:
  static void Describe(TypeInfo<Hearer>& type) {
    type.Method<&Hearer::OnClick>("OnClick").Method<&Hearer::OnPress>("OnPress").Method<&Hearer::OnDrag>("OnDrag");
  }
  void OnClick() { Note("click"); }
  void OnPress(bool isPressed) { Note(isPressed ? "down" : "up"); }
  // Notes x alone, cut to a whole number, so vertical movement doesn't show in the trace.
  void OnDrag(Vector2 pixels) { Note("drag " + ToText(static_cast<int32_t>(pixels.x))); }

 private:
  void Note(std::string_view text) { World::Note(GetNode().Name() + " " + std::string(text)); }
};

// Answers clicks alone.
class Clickable : public Component {
 public:
  // Has no OnDrag on purpose: the drag test needs a node that hears clicks but no drags.
  static void Describe(TypeInfo<Clickable>& type) { type.Method<&Clickable::OnClick>("OnClick"); }
  void OnClick() { World::Note(GetNode().Name() + " click"); }
};

}  // namespace

class KitEventsTest : public KitScreen {};

TEST_F(KitEventsTest, AClickGoesToTheNodeUnderThePointer) {
  MakeArea("left", {-200, -50, 100, 100})->Add<Hearer>();
  Node* right = MakeArea("right", {100, -50, 100, 100});
  KitEventRelay::Of(*right).listeners.click.Add([](Node* node) { World::Note(node->Name() + " listener"); });
  KitEvents::Global().click.Add([](Node* node) { World::Note(node->Name() + " hook"); });

  // The release is told before the click, and the global hook hears the click before the node's
  // own component does.
  Click({-150, 0});
  EXPECT_EQ(world.TakeTrace(), (Trace{"left down", "left up", "left hook", "left click"}));
  Click({150, 0});
  EXPECT_EQ(world.TakeTrace(), (Trace{"right hook", "right listener"}));
  EXPECT_EQ(KitPointers::Hovered(), right);
  EXPECT_NEAR(KitEventCamera::LastWorldPosition().x, 150, 0.01);
  // The areas cover x from -200 to -100 and from 100 to 200, so this click hits nothing and even
  // the global hook stays silent.
  Click({0, 0});
  EXPECT_EQ(world.TakeTrace(), Trace());

  // Takes away the global hooks alone; listeners on a node's relay remain.
  KitEvents::ClearGlobal();
  Click({150, 0});
  EXPECT_EQ(world.TakeTrace(), (Trace{"right listener"}));
}

TEST_F(KitEventsTest, ASecondClickMustFollowSoon) {
  Node* node = MakeArea("node", {-50, -50, 100, 100});
  KitEventRelay::Of(*node).listeners.doubleClick.Add([](Node*) { World::Note("twice"); });
  Click({0, 0});
  // Lets the time for a double click run out, so the next click counts as a first one.
  world.Step(20);
  Click({0, 0});
  EXPECT_EQ(world.TakeTrace(), Trace());
  // Completes the pair that the click before TakeTrace began. The pair is then used up: the last
  // click starts a new one instead of giving a second "twice".
  Click({0, 0});
  Click({0, 0});  // begins anew
  EXPECT_EQ(world.TakeTrace(), (Trace{"twice"}));
}

TEST_F(KitEventsTest, ADragTakesTheClickOnlyFromNodesThatHearDrags) {
  MakeArea("dragged", {-200, -50, 100, 100})->Add<Hearer>();
  MakeArea("button", {100, -50, 100, 100})->Add<Clickable>();
  Press({-190, 0});
  Move({-185, 0});  // not yet a drag
  // The first drag reports the whole way from the press, -190 to -170, including the 5 pixels held
  // back before. The next reports 40 from there, so nothing of the movement is lost.
  Move({-170, 0});
  Move({-130, 0});
  Release();
  EXPECT_EQ(world.TakeTrace(), (Trace{"dragged down", "dragged drag 20", "dragged drag 40", "dragged up"}));
  Press({110, 0});
  // Moves 40 pixels, twice what counted as a drag above, but stays on the button, so the release
  // still clicks.
  Move({150, 0});
  Release();
  EXPECT_EQ(world.TakeTrace(), (Trace{"button click"}));
}

TEST_F(KitEventsTest, WhatIsDraggedIsDroppedOnAnotherNode) {
  Node* thing = MakeArea("thing", {-200, -50, 100, 100});
  Node* place = MakeArea("place", {100, -50, 100, 100});
  KitListeners& listeners = KitEventRelay::Of(*place).listeners;
  listeners.dragOver.Add([](Node*, Node* dragged) { World::Note("over " + dragged->Name()); });
  listeners.dragOut.Add([](Node*, Node* dragged) { World::Note("out " + dragged->Name()); });
  listeners.drop.Add([](Node*, Node* dragged) { World::Note("drop " + dragged->Name()); });
  KitEventRelay::Of(*thing).listeners.dragEnd.Add([](Node*) { World::Note("end"); });
  Press({-150, 0});
  Move({150, 0});
  Move({0, 0});
  Move({150, 0});
  // Letting go over the place tells it first that the drag has left, then tells the thing that its
  // drag has ended, and last tells the place of the drop.
  Release();
  EXPECT_EQ(world.TakeTrace(), (Trace{"over thing", "out thing", "over thing", "out thing", "end", "drop thing"}));
}

TEST_F(KitEventsTest, TheWidgetInFrontIsHitWhereItsPanelShowsIt) {
  Node* panelNode = World::Make("panel");
  auto* panel = panelNode->Add<KitPanel>();
  panel->SetClipping(KitClipping::Soft);
  panel->SetBaseRegion({0, 0, 200, 200});
  Node* back = MakeArea("back", {-100, -100, 200, 400}, 1, panelNode);
  Node* front = MakeArea("front", {-100, -100, 100, 100}, 2, panelNode);
  // Nearer to the camera, but without a widget.
  Node* zone = MakeArea("zone", {-300, -300, 600, 600});
  // The camera stands at z -100 and the widgets at 0, so a ray meets the zone first. Widgets win
  // all the same.
  zone->Get<BoxCollider>()->SetCentre({0, 0, -50});

  // In units from the middle the three points are (-50, -50), where both widgets lie, (50, 50),
  // where only the back one does, and (50, 150), which is inside the back one but above the
  // panel's region, ending at 100.
  EXPECT_EQ(KitEventCamera::HitAt({590, 310}).node, front);
  EXPECT_EQ(KitEventCamera::HitAt({690, 410}).node, back);
  EXPECT_EQ(KitEventCamera::HitAt({690, 510}).node, zone);  // cut off by the panel

  front->Get<KitWidget>()->SetDepth(1);  // the one drawn later
  EXPECT_EQ(KitEventCamera::HitAt({590, 310}).node, front);
  // With equal depths the later sibling is in front, so moving this one to the first place puts it
  // behind.
  front->SetSiblingIndex(0);
  EXPECT_EQ(KitEventCamera::HitAt({590, 310}).node, back);
}

TEST_F(KitEventsTest, CamerasDecideByDepthAndMask) {
  Node* low = MakeArea("low", {-50, -50, 100, 100});
  Node* high = MakeArea("high", {-50, -50, 100, 100});
  low->SetLayer(8);
  high->SetLayer(9);
  camera->cullingMask = 1 << 8;
  // Both areas lie at the same place, each seen by one camera. The camera with the greater depth
  // is asked first.
  Camera* other = AddCamera(5);
  other->cullingMask = 1 << 9;
  EXPECT_EQ(KitEventCamera::HitAt({640, 360}).node, high);
  EXPECT_EQ(KitEventCamera::ForLayer(8), camera);

  other->depth = -5;
  KitEventCamera::SortByDepth();
  EXPECT_EQ(KitEventCamera::HitAt({640, 360}).node, low);
  // The camera still draws layer 8 but takes no events, so the hit falls to the other one.
  camera->GetNode().Get<KitEventCamera>()->eventMask = 0;
  EXPECT_EQ(KitEventCamera::HitAt({640, 360}).node, high);
}

TEST_F(KitEventsTest, NodesMayEndThemselvesInTheirOwnEvents) {
  // The plus signs turn both lambdas into plain function pointers; without that they would have
  // different types and couldn't share a list.
  for (const auto end : {+[](Node* node) { DestroyNow(node); }, +[](Node* node) { node->SetActive(false); }}) {
    Node* window = World::Make("window");
    Node* button = MakeArea("button", {-50, -50, 100, 100}, 1, window);
    button->Add<Clickable>();
    // Ends the window at the release, which comes before the click of the same step. The click
    // must then reach neither a destroyed node nor an inactive one.
    KitEventRelay::Of(*button).listeners.press.Add([=](Node*, bool isPressed) {
      if (!isPressed) end(window);
    });
    Click({0, 0});
    EXPECT_EQ(world.TakeTrace(), Trace());
  }
}

TEST_F(KitEventsTest, AFingerTakenAwayByTheSystemClicksNothing) {
  MakeArea("node", {-50, -50, 100, 100})->Add<Hearer>();
  InputControl::SetTouch(0, TouchPhase::Began, {640, 360});
  world.Step();
  // The node hears that the finger is gone, so it doesn't stay pressed, but gets no click although
  // the finger never left it.
  InputControl::SetTouch(0, TouchPhase::Cancelled, {640, 360});
  world.Step();
  EXPECT_EQ(world.TakeTrace(), (Trace{"node down", "node up"}));
}

TEST_F(KitEventsTest, AClickFindsTheUnderlinedRunOfALabel) {
  Node* node = MakeArea("label", {-100, -50, 200, 100});
  auto* label = node->Add<KitLabel>();
  label->SetSize(200, 100);
  label->SetFontSize(20);
  label->SetText("see [u]the rules[/u] now");
  std::string answer;
  KitEventRelay::Of(*node).listeners.click.Add(
      [&](Node*) { answer = label->UnderlinedAtWorld(KitEventCamera::LastWorldPosition()); });
  // Seventeen characters of 10 units, in the middle: the run begins at the fifth one.
  Click({0, 0});
  EXPECT_EQ(answer, "the rules");
  // The text spans -85 to 85 and the run -45 to 45, so this hits the first letter. The listener
  // still runs and overwrites the earlier answer.
  Click({-80, 0});
  EXPECT_EQ(answer, "");
}
