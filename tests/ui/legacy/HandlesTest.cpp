/*
 * Checks where presses, clicks and drags on a node end up: in a script callback, on the message
 * bus, at another node or at the scene camera. The fixture hooks up script callbacks and bus
 * listeners that write to one trace. The tests send events directly or move a pointer over a built
 * window, then compare the trace, which is emptied each time it is taken. The order in the trace
 * matters, since it shows who hears of an event first.
 */
#include "core/bus/MsgManager.h"
#include "engine/canvas/Image.h"
#include "engine/kit/KitButton.h"
#include "engine/kit/KitEvents.h"
#include "engine/physics/Collider.h"
#include "engine/values/Numbers.h"
#include "ui/legacy/handles/ActionHandles.h"
#include "ui/legacy/handles/AreaHandles.h"
#include "ui/legacy/handles/ButtonAnimator.h"
#include "ui/legacy/handles/PointerHandles.h"
#include "ui/legacy/widgets/MVTabGroup.h"
#include "ui/root/TouchCamera.h"
#include "ui/widgets/WidgetWorld.h"
#include "ui/widgets/windows/ViewBase.h"

namespace {

using Engine::KitEvents;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class EventHandles : public WidgetWorld {
 protected:
  EventHandles() {
    // Makes the C++ trace function callable from scripts, so both sides write to the same list;
    // the script below depends on it.
    world.SetGlobal("note", Engine::Conversion<Engine::Callback<void(std::string)>>::To(&World::Note));
    // Bus keys hold the node's full name with `[3]`, while the keys given to script callbacks come
    // without it, as in `Bag:action_go`.
    world.Run(R"(
      local function Noting(name)
        return function(key, node, a, b) note(table.concat({name, key, node.name, tostring(a), b}, ' ')) end
      end
      OnClickHandle.SetClickCallback(Noting('click'))
      OnPressHandle.SetPressCallback(Noting('press'))
      MVUIOnPressHandle.SetPressCallback(Noting('canvas'))
      OnDragHandle.SetDragCallback(function(key, node, delta) note('drag ' .. key .. ' ' .. delta.x) end)
      for _, action in ipairs({'', 'press_', 'drag_'}) do
        MsgManager.AddListener('Bag:action_' .. action .. '[3]go', function() note('bus ' .. action) return true, true end)
      end)");
  }

  // Sends the events straight to the node, without a pointer or a hit test, in the order of a real
  // press, and takes the trace.
  Texts Operate(Node* node) {
    KitEvents::Send(KitEvents::kPress, node, true);
    KitEvents::Send(KitEvents::kDrag, node, {2, 0});
    KitEvents::Send(KitEvents::kPress, node, false);
    KitEvents::Send(KitEvents::kClick, node);
    return world.TakeTrace();
  }

  // Notes each event with the node's name.
  void Listen(Node* node) {
    // The global is needed just while the handlers are set. They use the node they are given, so
    // listening to a second node doesn't disturb the first.
    world.SetGlobal("handle", node->Get<OnUIEventHandle>());
    world.Run(R"(
      for _, event in ipairs({'onPress', 'onClick', 'onDragStart', 'onDrag', 'onDragEnd', 'onScroll'}) do
        handle[event] = function(node) note(node.name .. ' ' .. event) end
      end)");
  }
};

TEST_F(EventHandles, GoToTheScriptsOrToTheBusByTheirWindow) {
  Node* top = world.Make("Bag_uiwindow");
  Node* button = world.Make("[3]go", top);
  auto* click = button->Add<OnClickHandle>();
  click->delay = 0.5f;
  click->style = "big";
  button->Add<OnPressHandle>();
  button->Add<OnDragHandle>();
  const std::string drag = "drag Bag:action_drag_go 2.0", scriptClick = "click Bag:action_go [3]go 0.5 big";
  // In a window without a script view, press and click go to the bus alone, while a drag goes to
  // the bus and then to the script.
  EXPECT_THAT(Operate(button), ElementsAre("bus press_", "bus drag_", drag, "bus press_", "bus "));

  // The window's name decides for the click: without the `_uiwindow` ending it goes to the script,
  // while the press stays on the bus.
  top->SetName("Bag_scene");
  EXPECT_THAT(Operate(button), ElementsAre("bus press_", "bus drag_", drag, "bus press_", scriptClick));

  top->SetName("Bag_uiwindow");
  // A script view brings press and click to the scripts even in a `_uiwindow`; the drag still goes
  // both ways.
  top->Add<ViewBaseLua>();
  EXPECT_THAT(Operate(button), ElementsAre("press Bag:action_press_go [3]go true", "bus drag_", drag,
                                           "press Bag:action_press_go [3]go false", scriptClick));

  click->SetEnabled(false);
  button->Get<OnPressHandle>()->SetEnabled(false);
  EXPECT_THAT(Operate(button), ElementsAre("bus drag_", drag));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(EventHandles, AClickFiresOnItsTriggerAfterTheTabGroupHasHeardOfIt) {
  Node* button = world.Make("[3]go", world.Make("Bag_uiwindow"));
  auto* click = button->Add<OnClickHandle>();
  button->Add<MVTabGroup>()->clickAction.Add([](Node*) { World::Note("tab"); });
  world.Step();
  // A press alone must stay silent now; the click comes with the release.
  click->trigger = OnClickHandle::Trigger::OnRelease;
  KitEvents::Send(KitEvents::kPress, button, true);
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
  EXPECT_THAT(Operate(button), ElementsAre("tab", "bus "));
  // `Operate` sends no hover, so this trigger isn't met and the tab group hears nothing either.
  click->trigger = OnClickHandle::Trigger::OnMouseOver;
  EXPECT_THAT(Operate(button), IsEmpty());
}

TEST_F(EventHandles, EventsPassThroughOnceToEachNode) {
  // Both nodes let events through, and the icon lies over its own parent. The front node must
  // still hear each event once, not once for itself and once for its child.
  Node* window = Build(R"(<Node name='Bag_uiwindow' size='400 400'><MVUIWindow/>
    <Node name='back' size='300 300'><Image/><OnUIEventHandle eventThrough='true'/></Node>
    <Node name='front' size='300 300'><Image/><OnUIEventHandle eventThrough='true'/>
      <Node name='icon' size='200 200'><Image/></Node></Node></Node>)");
  Listen(window->Find("back"));
  Listen(window->Find("front"));
  world.Step();
  Tap(window);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("front onPress", "back onPress", "front onPress", "back onPress",
                                             "front onClick", "back onClick"));

  Press(OnScreen(window));
  MoveTo(OnScreen(window, {40, 0}));
  Release(OnScreen(window, {40, 0}));
  const Texts dragged = world.TakeTrace();
  // A drag may take several frames, so this asks for the kinds of events and not for an exact
  // list.
  EXPECT_THAT(dragged, testing::IsSupersetOf({"back onDragStart", "back onDrag", "back onDragEnd"}));
  EXPECT_THAT(dragged, testing::Not(testing::Contains(HasSubstr("onClick"))));

  // Sent directly and without a pointer, the events stay with the front node.
  EXPECT_THAT(Operate(window->Find("front")),
              ElementsAre("front onPress", "front onDrag", "front onPress", "front onClick"));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(EventHandles, CanvasPressesAndDragsAreHandedOn) {
  // The two nodes name each other as scroll target, so a drag handed on must not come back and go
  // round for ever.
  Node* window = Build(R"(<Node name='Bag_uiwindow' size='400 400'><MVUIWindow/><ViewBaseLua/>
    <Node name='list'><OnUIEventHandle/><MVUIPassScrollEvent scrollObject='go'/></Node>
    <Node name='go' size='300 300'><Image/><MVUIOnPressHandle/><MVUIPassScrollEvent scrollObject='list'/></Node></Node>)");
  Listen(window->Find("list"));
  world.Step();
  Press(OnScreen(window));
  MoveTo(OnScreen(window, {40, 0}));
  Release(OnScreen(window, {40, 0}));
  EXPECT_THAT(world.TakeTrace(), ElementsAre("canvas Bag:action_press_go go true", "list onDragStart", "list onDrag",
                                             "canvas Bag:action_press_go go false", "list onDragEnd"));
}

TEST_F(EventHandles, PolygonsUnderThePointerHearOfIt) {
  Node* board = world.Make("totem_inlay_bg");
  // Kept inactive while it is built, so that the polygons are in the list before the handle wakes.
  board->SetActive(false);
  auto* handle = board->Add<OnClickPolyHandle>();
  for (const float x : {0.0f, 50.0f}) {
    Node* slot = world.Make(x == 0 ? "hit" : "missed", board);
    world.Make("pos_icon", slot);
    slot->Add<OnUIEventHandle>();
    Listen(slot);
    auto* area = world.Make("area", slot)->Add<Engine::PolygonCollider>();
    // Triangles around x = 0 and x = 50, each 10 wide; they don't overlap, so one point can't be
    // in both.
    area->SetPoints({{x - 5, -5}, {x + 5, -5}, {x, 5}});
    handle->pc2ds.emplace_back(area);
  }
  board->SetActive(true);
  EXPECT_TRUE(board->Find("missed/pos_icon")->Get<Engine::KitButtonColour>());
  EXPECT_THAT(Operate(board), ElementsAre("hit onPress", "hit onPress", "hit onClick"));
}

TEST_F(EventHandles, MessagesReachTheSceneCamera) {
  Node* node = world.Make("camera");
  auto* camera = node->Add<TouchCamera>();
  camera->onClick.Add([](Node* hit) { World::Note(hit ? hit->Name() : "nothing"); });
  camera->onPress.Add([](Node* hit, bool isPressed) { World::Note(hit->Name() + Engine::ToText(isPressed)); });
  node->Add<OnSceneEventHandle>();
  world.SetGlobal("camera", node);
  node->Send("OnClick", node);
  // A value that isn't a node arrives as no node at all instead of failing.
  node->Send("OnClick", 7);
  // Messages carry one value, so node and state come packed in a table; one with the state left
  // out throws.
  node->Send("OnPress", world.Evaluate("return {camera, true}"));
  EXPECT_THROW(node->Send("OnPress", world.Evaluate("return {camera}")), Engine::ArgumentError);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("camera", "nothing", "cameraTrue"));
}

TEST_F(EventHandles, AButtonBouncesWhenItIsPressed) {
  Node* button = world.Make("go", world.Make("Bag_uiwindow"));
  button->SetLocalScale({1, 1, 3});
  // Added before the click handle it needs, so it logs an error and removes itself.
  button->Add<ButtonAnimator>();
  button->Add<OnClickHandle>();
  // The handle is there now but the prefab isn't, which has the same result with another message.
  button->Add<ButtonAnimator>();
  EXPECT_FALSE(button->Get<ButtonAnimator>());
  EXPECT_THAT(TakeErrors(), ElementsAre("ButtonAnimator awake can't find OnClickHandle",
                                        "ButtonAnimator awake can't find animator prefab"));

  GameWorld::UseResourcesOfGame();
  button->Add<ButtonAnimator>();
  world.Step();
  KitEvents::Send(KitEvents::kPress, button, true);
  world.Step(5);
  // The button is visibly smaller a few frames after the press. Afterwards it has to return to its
  // own scale, with the z of 3, and not to (1, 1, 1).
  EXPECT_LT(button->LocalScale().x, 0.95f);
  world.Step(10);
  EXPECT_EQ(button->LocalScale(), Engine::Vector3(1, 1, 3));
}

}  // namespace
