/*
 * Checks what widgets do with fingers: clicks, holds and drags, hit areas, and the controllers and
 * effects that sit on buttons. A test builds a window with one button, sends pointer input at
 * screen positions, and reads what arrived. Reports come back by two ways: Lua notes collected by
 * the fixture and read through Heard, and a trace that C++ callbacks write to. Both are emptied by
 * reading, so the order of reads matters. Much of the attention goes to windows that are hidden
 * and shown again in the middle of an action.
 */
#include "core/bus/MsgManager.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/motion/Tweens.h"
#include "engine/pointer/Pointers.h"
#include "engine/render/Renderer.h"
#include "ui/widgets/WidgetWorld.h"
#include "ui/widgets/pointer/EventAreas.h"
#include "ui/widgets/pointer/MVUIButtonScale.h"
#include "ui/widgets/pointer/MVUIController.h"
#include "ui/widgets/pointer/MVUIEffect.h"
#include "ui/widgets/pointer/MVUIEvent.h"
#include "ui/widgets/windows/ViewBase.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

class WidgetPointer : public WidgetWorld {
 protected:
  // The click callback belongs to the MVUIEvent class, not to one button, so it is set once here
  // and hears the buttons of every window built later. Take hands out the notes and starts a new
  // list.
  WidgetPointer() {
    world.Run(R"(heard = {}
      function Note(text) heard[#heard + 1] = text end
      function Take() local text = table.concat(heard, ",") heard = {} return text end
      MVUIEvent.SetClickCallback(function(key, node, delay, sound) Note("click " .. key .. " " .. sound) end))");
  }
  // The name of the top node and the components in onTop decide where the button's messages go;
  // onButton adds components or children to the button itself. The bracketed prefix in the name is
  // deliberate, since some routes strip it and others keep it.
  Node* MakeButton(const std::string& top, const std::string& onTop, const std::string& onButton = "") {
    Node* window =
        Build("<Node name='" + top + "' size='900 700'><MVUIWindow/>" + onTop +
              "<Node name='[3]go' size='200 200'><Image/><MVUIEvent clickSound='tick'/>" + onButton + "</Node></Node>");
    return window->Find("[3]go");
  }
  void ListenOnBus(const std::string& key) {
    world.Run("MsgManager.AddListener('" + key + "', function() Note('bus " + key + "') return true, true end)");
  }
  // Reading also clears, so a second call in a row returns an empty string.
  std::string Heard() { return world.Run("return Take()"); }
};

// The bus and the UIMsgPlugin route keep the bracketed name, while the other script routes shorten
// [3]go to go. A plugin name on the window replaces the prefix taken from the window's name.
TEST_F(WidgetPointer, AClickGoesToTheBusOrToTheScriptsByItsWindow) {
  ListenOnBus("Chat:action_[3]go");
  const struct {
    const char *top, *component, *heard;
  } cases[] = {{"Chat_uiwindow", "<ViewBaseCSharp/>", "bus Chat:action_[3]go"},
               {"Chat_uiwindow", "<ViewBaseLua/>", "click Chat:action_go tick"},
               {"Chat_scene", "", "click Chat:action_go tick"},
               {"Chat_uiwindow", "<UIMsgPlugin mPluginName='Map'/>", "click Map:action_[3]go tick"},
               {"nothing", "", ""}};
  for (const auto& [top, component, heard] : cases) {
    Node* button = MakeButton(top, component);
    Tap(button);
    EXPECT_EQ(Heard(), heard) << top << component;
    button->Get<MVUIEvent>()->HandleClick();
    // HandleClick is called directly and no step follows, so the flag still belongs to this frame.
    // It must be set exactly when the case expects a message, that is, when its text has a first
    // character.
    EXPECT_EQ(MVUIManager::hasEventCurFrame, *heard != 0);
    Heard();
    Engine::DestroyNow(button->Parent());
  }
  // Only the window called nothing has no route; it fails once for the tap and once for the direct
  // call.
  EXPECT_THAT(TakeErrors(), ElementsAre("uiwindow not exist!", "uiwindow not exist!"));
}

TEST_F(WidgetPointer, AHoldSendsOneLongPress) {
  world.Run("MVUIEvent.SetPressCallback(function(key, node, pressed) Note(key .. ' ' .. tostring(pressed)) end)");
  Node* button = MakeButton("Chat_uiwindow", "<ViewBaseLua/>");
  Press(OnScreen(button));
  // Five steps are too short for a long press and bring only the false report. Twenty more bring
  // one true, not one per frame.
  world.Step(5);
  EXPECT_EQ(Heard(), "Chat:action_press_go false");
  world.Step(20);
  EXPECT_EQ(Heard(), "Chat:action_press_go true");

  ListenOnBus("City:action_press_[3]go");
  // The OnPress message sent by hand takes the bus here and keeps the bracketed name.
  MakeButton("City_scene", "")->Send("OnPress", true);
  EXPECT_EQ(Heard(), "bus City:action_press_[3]go");
}

// Runs through three ways to lose sight of a held button, with and without compatibleScrollParent:
// its window is deactivated, its view hides the window, or the button itself is switched off and
// on within one frame. The first two must end the hold with a single up, the third must not end
// it.
TEST_F(WidgetPointer, AHoldEndsWhenTheFingerGoesUpSeenOrNot) {
  world.Run("MVUIEvent.SetPressCallback(function(key, node, pressed) if pressed then Note('long') end end)");
  for (const bool compatible : {false, true}) {
    Node* button = MakeButton("Chat_uiwindow", "<ViewBaseLua/>");
    auto* event = button->Get<MVUIEvent>();
    event->compatibleScrollParent = compatible;
    event->onUp = [](Node*) { World::Note("up"); };
    Press(OnScreen(button));
    // The finger goes up while the window is inactive, so the button cannot be told in the usual
    // way and still has to report the up once.
    button->Parent()->SetActive(false);
    Release(OnScreen(button));
    world.Step();
    EXPECT_THAT(world.TakeTrace(), ElementsAre("up"));
    // The new press lies outside the button. If the old hold had survived, showing the window
    // would now let it grow into a long press.
    Press({10, 10});
    button->Parent()->SetActive(true);
    world.Step(20);
    EXPECT_EQ(Heard(), "") << "another finger's press is not a long one of this button";
    Release({10, 10});

    Press(OnScreen(button));
    button->Parent()->Get<ViewBase>()->SetAdaptLayerShow(button->Parent(), false);
    world.Step(20);
    EXPECT_EQ(Heard(), "") << "nobody sees the button";
    Release(OnScreen(button));
    world.Step();
    button->Parent()->Get<ViewBase>()->SetAdaptLayerShow(button->Parent(), true);
    EXPECT_THAT(world.TakeTrace(), ElementsAre("up"));

    // A row that a refresh hides and shows again is still held.
    Press(OnScreen(button));
    button->SetActive(false);
    button->SetActive(true);
    world.Step(20);
    EXPECT_EQ(Heard(), "long");
    Release(OnScreen(button));
    world.Step();
    // Leftover notes are thrown away so that the second round starts empty.
    world.TakeTrace();
    Heard();
    Engine::DestroyNow(button->Parent());
  }
}

// The finger also moves 8 pixels in y, so the ways are √(36 + 64) = 10 and √(49 + 64) ≈ 10.6. At
// 10 the click still counts, beyond it the click is dropped; the limit concerns the whole
// distance, not x alone.
TEST_F(WidgetPointer, AClickIsDroppedAfterTooLongAWay) {
  Node* button = MakeButton("Chat_uiwindow", "<ViewBaseLua/>");
  world.SetGlobal("event", button->Get<MVUIEvent>());
  world.Run(R"(event.ignoreClickIfDrag = true
    event.onDrag = function(_, delta) Note(("drag %g"):format(delta.x)) end
    event.onUp = function() Note("up") end)");
  for (const float way : {6.0f, 7.0f}) {
    Press({640, 360});
    MoveTo({640 + way, 368});
    Release({640 + way, 368});
  }
  EXPECT_EQ(Heard(), "drag 6,up,up,click Chat:action_go tick,drag 7,up");

  // The tap comes before such a hold has ended.
  world.Run("event.compatibleScrollParent = true event.onDrag = nil event.onUp = nil");
  Tap(button);
  EXPECT_EQ(Heard(), "click Chat:action_go tick");

  // The handler destroys the very node whose click is being handled, so nothing after the callback
  // may rely on the button. A press without event data, as scripts send it, has to be accepted
  // too.
  world.Run("event.onClick = function(node) Engine.Scene.DestroyNow(node) end event:OnPointerDown(nil)");
  Tap(button);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(WidgetPointer, AButtonShrinksAndDarkensWhilePressed) {
  Node* button =
      MakeButton("Chat_uiwindow", "<ViewBaseLua/>", "<MVUIButtonScale enableScale='true' enableGrey='true'/>");
  auto* image = button->Get<Engine::Image>();
  // The template asks for grey, yet the field is false after building, so the test switches it on
  // in code.
  EXPECT_FALSE(button->Get<MVUIButtonScale>()->enableGrey);
  button->Get<MVUIButtonScale>()->enableGrey = true;
  image->SetColour({1, 0, 0, 0.5f});
  Press(OnScreen(button));
  world.Step(6);
  EXPECT_THAT(button->LocalScale(), IsAt(0.85, 0.85));
  // Grey replaces the colour instead of multiplying it, which would have given (0.58, 0, 0). Alpha
  // stays at 0.5, and the release brings back the original red.
  EXPECT_EQ(image->GetColour(), Engine::Colour(0.58f, 0.58f, 0.58f, 0.5f));
  Release(OnScreen(button));
  world.Step(6);
  EXPECT_THAT(button->LocalScale(), IsAt(1, 1));
  EXPECT_EQ(image->GetColour(), Engine::Colour(1, 0, 0, 0.5f));

  // Both tweens start while the button is hidden. Showing it resets the scale to 1 and must end
  // only the scaling, because the move to 50 belongs to somebody else.
  button->SetActive(false);
  Engine::Tweens::MoveLocalTo(button, {50, 0, 0}, 0.1f);
  Engine::Tweens::ScaleTo(button, {3, 3, 3}, 0.1f);
  button->SetActive(true);
  world.Step(6);
  EXPECT_THAT(button->LocalPosition(), IsAt(50, 0)) << "it was shown while it slid into view";
  EXPECT_THAT(button->LocalScale(), IsAt(1, 1));
}

TEST_F(WidgetPointer, ADragListenerHearsEveryStepOfAFinger) {
  UIDragListener::Get(*MakeButton("w_uiwindow", "")).OnDragEvent = [](eDragEvent kind, Vector2 delta) {
    World::Note(Engine::NameOf(kind) + " " + Engine::Value(delta.x).Text());
  };
  Press({640, 360});
  // The drag carries the way since the press, 670 - 640 = 30; the other kinds report 0.
  MoveTo({670, 360});
  Release({670, 360});
  EXPECT_THAT(world.TakeTrace(), ElementsAre("Enter 0", "Down 0", "Drag 30", "Up 0", "Exit 0"));
}

// Every point lies within the button's own square of ±100, so only the added area can refuse it.
// The ring refuses 19 because its hole reaches 20, and (36, 36) is about 50.9 from the centre of a
// circle of 50. The triangle's long side is x + y = 90, which 60 + 60 passes, and the mask of 40
// ends at 20.
TEST_F(WidgetPointer, AreasRefuseHitsOutsideTheirShape) {
  const struct {
    const char* components;
    Vector2 inside, outside;
  } cases[] = {
      {"<CircleEventArea radius='50' innerRadius='20'/>", {30, 0}, {0, 19}},
      {"<CircleEventArea radius='50'/>", {0, 0}, {36, 36}},
      {"<PolygonCollider><points><Item value='0 0'/><Item value='90 0'/><Item value='0 90'/></points>"
       "</PolygonCollider><PolygonEventArea polygonArea='[3]go'/>",
       {20, 20},
       {60, 60}},
      {"<RectMask2DEventProxy mask='[3]go/m'/><Node name='m' size='40 40'><RectangleMask/></Node>", {15, 0}, {25, 0}}};
  for (const auto& [components, inside, outside] : cases) {
    Node* button = MakeButton("w", "", components);
    world.Step();
    EXPECT_EQ(Engine::Pointers::HitsAt(OnScreen(button, inside)).size(), 1u) << components;
    EXPECT_THAT(Engine::Pointers::HitsAt(OnScreen(button, outside)), IsEmpty()) << components;
    Engine::DestroyNow(button->Parent());
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(WidgetPointer, AControllerLoadsLateAndPlaysItsStateAgainWhenTheWindowOpens) {
  AddResource("3dui/high/controller/door.controller", R"(<AnimatorController>
    <AnimationClip name='open' length='2'/><AnimationClip name='sway' length='9'/>
    <parameters><Parameter name='go'/><Parameter name='open_speed' kind='Float' value='2'/></parameters>
    <layers><Layer name='Base Layer'><states><State name='idle' clip='sway'/><State name='open' clip='open'/></states></Layer></layers>
    </AnimatorController>)");
  Node* door = MakeButton("w", "<ViewBaseLua/>", "<MVUIController m_controller_path='door'/>");
  auto* controller = door->Get<MVUIController>();
  EXPECT_FALSE(controller->controller);
  // The controller is still null right after building; it arrives with this first step.
  world.Step();
  auto* view = door->Parent()->Get<ViewBase>();
  world.Step(100);
  // The idle clip is 9 long, so 0.1 is passed early in these hundred steps. A value below 0.1
  // after reopening then proves a restart.
  EXPECT_GT(controller->controller->CurrentState().normalizedTime, 0.1f);
  for (const bool isShown : {false, true}) view->SetAdaptLayerShow(door->Parent(), isShown);
  world.Step();
  EXPECT_LT(controller->controller->CurrentState().normalizedTime, 0.1f);

  // The result is how long the triggered state takes: the clip's length of 2 divided by open_speed
  // 2 gives 1. No clip is called go, so its result is 0. Spaces around the name are ignored.
  EXPECT_EQ(controller->SetTrigger("go"), 0);
  EXPECT_EQ(controller->SetTrigger(" open "), 1);
  world.Step(25);
  view->SetAdaptLayerShow(door->Parent(), false);
  // Hiding twice must not make the controller remember its own disabled state as the one to
  // restore.
  view->SetAdaptLayerShow(door->Parent(), false);
  EXPECT_FALSE(controller->controller->IsEnabled());
  view->SetAdaptLayerShow(door->Parent(), true);
  world.Step();
  EXPECT_TRUE(controller->controller->IsEnabled());
  EXPECT_LT(controller->controller->CurrentState().normalizedTime, 0.1f);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(WidgetPointer, AnEffectIsLoadedOnceReplacedAndReportedOnlyWhenItHasFailed) {
  for (const std::string name : {"fire", "ice"}) {
    AddResource(ResMgr::GetEffectPath("ui/" + name) + ".template",
                "<Node name='" + name + "'><SpriteRenderer/></Node>");
  }
  Node* holder =
      MakeButton("w", "<ViewBaseLua/>", "<MVUIEffect m_order='2' m_effect_path='ui/fire' m_effect_name='fire'/>");
  auto* effect = holder->Get<MVUIEffect>();
  world.Step();
  // The reference turns false once its node is destroyed. It is still true after the same path is
  // set again, so the effect was not loaded anew.
  const Engine::Ref<Node> fire = effect->GetEffectTrans();
  ASSERT_TRUE(fire);
  EXPECT_EQ(fire->Get<Engine::Renderer>()->SortingOrder(), 41);
  effect->SetEffectName("ui/fire", false);
  EXPECT_TRUE(fire);

  effect->asyncLoad = true;
  effect->SetEffectName("ui/ice", false);
  // This asks again while the asynchronous load is running. One ice and no fire may remain,
  // without an error.
  effect->LoadEffect();
  world.Step(10);
  EXPECT_THAT(ActiveChildren(holder), ElementsAre("ice"));
  EXPECT_THAT(TakeErrors(), IsEmpty());

  auto* view = holder->Parent()->Get<ViewBase>();
  // The view hides the holder itself and has to remember whether it was on, otherwise opening the
  // window would switch on an effect that a script had switched off.
  for (const bool isOn : {true, false}) {
    holder->SetActive(isOn);
    view->SetAdaptLayerShow(holder->Parent(), false);
    EXPECT_FALSE(holder->IsActive());
    view->SetAdaptLayerShow(holder->Parent(), true);
    EXPECT_EQ(holder->IsActive(), isOn) << "as before the window was hidden";
  }
  holder->SetActive(true);

  // No resource exists under this path. The error names it, and the previous effect must be gone
  // rather than stay on display.
  effect->SetEffectName("ui/none", false);
  world.Step(10);
  EXPECT_THAT(TakeErrors(), Contains("[MVUIEffect] Load effect failed, effect path is:ui/none"));
  EXPECT_THAT(ActiveChildren(holder), IsEmpty());
}

}  // namespace
