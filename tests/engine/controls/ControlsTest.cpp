/*
 * Checks the controls one at a time, by calling their setters and pointer handlers directly; no
 * canvas or receiver takes part. Each test makes its World first, since nodes are made in it and
 * the handlers write to its trace, which is then compared line by line. The order of the lines
 * matters as much as their number, and a missing line shows that a call was rightly ignored.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/canvas/Image.h"
#include "engine/controls/Button.h"
#include "engine/controls/EventTrigger.h"
#include "engine/controls/Slider.h"
#include "engine/controls/Toggle.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/values/Numbers.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

using namespace Engine;

namespace {

using Lines = std::vector<std::string>;

// Hears by name what the controls' stored calls say.
class Receiver : public Component {
 public:
  // Stored calls hold only a method's name, so a method can be called by them once it is listed
  // here. Open takes nothing and Fill takes the slider's value; both can hang on the same event.
  static void Describe(TypeInfo<Receiver>& type) {
    type.Method<&Receiver::Open>("Open").Method<&Receiver::Fill>("Fill");
  }
  void Open() { World::Note("open"); }
  void Fill(float part) { World::Note("fill " + ToText(part)); }
};

template <class T>
T* Make(std::string_view name = "control") {
  return World::Make(name)->Add<T>();
}

std::function<void(bool)> NoteAs(std::string_view name) {
  // Copies the name, because a caller may pass a temporary, such as ToText(i), that is gone before
  // the event comes.
  return [name = std::string(name)](bool isOn) { World::Note(name + (isOn ? " on" : " off")); };
}

TEST(ControlEventTest, ClearLeavesTheCallsOfTheTemplate) {
  World world;
  auto* slider = Make<Slider>();
  slider->GetNode().Add<Receiver>();
  // The stored calls run in this order and before the listeners. The one that fails is logged and
  // doesn't keep "Fill" from running.
  slider->changed.calls = {{&slider->GetNode(), "Open"}, {&slider->GetNode(), "Gone"}, {&slider->GetNode(), "Fill"}};
  slider->changed.Add([](float value) { World::Note("heard " + ToText(value)); });
  slider->SetValue(0.5f);
  EXPECT_EQ(world.TakeTrace(), Lines({"open", "fill 0.5", "heard 0.5"}));
  EXPECT_EQ(world.log.Texts(LogType::Exception).size(), 1u);  // nobody has the method "Gone"
  slider->changed.Clear();
  slider->SetValue(1);
  EXPECT_EQ(world.TakeTrace(), Lines({"open", "fill 1"}));
}

TEST(SliderTest, FollowsTheFingerThatPressedIt) {
  World world;
  auto* slider = Make<Slider>();
  slider->GetNode().MakeRect().SetSize({100, 10});
  slider->SetThumb(World::Make("thumb", &slider->GetNode()));
  // Both events start with the same id, so the second needs another one to count as a different
  // finger.
  PointerEvent first, second;
  second.pointerId = 7;
  first.position = {-25, 0};
  second.position = {50, 0};
  // The bar runs from -50 to 50, so -25 is a quarter of the way. Until this finger lifts, the
  // other one's press, drag and release are all ignored; had its release counted, the slider would
  // be free too early.
  slider->OnPointerDown(first);
  slider->OnPointerDown(second);
  slider->OnDrag(second);
  slider->OnPointerUp(second);
  EXPECT_FLOAT_EQ(slider->Value(), 0.25f);
  slider->OnPointerUp(first);
  // Nobody holds the slider now, so this drag is followed, to the right end.
  slider->OnDrag(second);
  EXPECT_FLOAT_EQ(slider->Value(), 1);
}

TEST(ButtonTest, OnlyAnInteractableOneHearsOfClicks) {
  World world;
  auto* button = Make<Button>();
  button->clicked.Add([] { World::Note("clicked"); });
  PointerEvent event;
  // Of the three clicks only this one is heard: the next meets a disabled button and the last
  // comes from the right mouse button.
  button->OnPointerClick(event);
  button->isInteractable = false;
  button->OnPointerClick(event);
  button->isInteractable = true;
  event.button = PointerButton::Right;
  button->OnPointerClick(event);
  EXPECT_EQ(world.TakeTrace(), Lines({"clicked"}));
}

TEST(ToggleTest, TellsOnlyOfChanges) {
  World world;
  auto* toggle = Make<Toggle>();
  toggle->changed.Add(NoteAs("it"));
  // Setting it again in its own handler is harmless.
  toggle->changed.Add([&](bool isOn) { toggle->SetOn(isOn); });
  // It was off already, so nothing is told. The later calls give one change to on, one repeat that
  // is silent, and one click that turns it off.
  toggle->SetOn(false);
  toggle->SetOn(true);
  toggle->SetOn(true);
  PointerEvent event;
  toggle->OnPointerClick(event);
  EXPECT_EQ(world.TakeTrace(), Lines({"it on", "it off"}));
}

TEST(ToggleTest, ShowsItsMarkWhileItIsOn) {
  World world;
  auto* toggle = Make<Toggle>();
  auto* mark = Make<Image>("mark");
  toggle->SetMark(mark);
  // Setting the mark hides it at once, without a fade, as the toggle is off.
  EXPECT_EQ(mark->CanvasAlpha(), 0);
  toggle->SetOn(true);
  // One frame is too short for the whole fade, so the mark is caught halfway.
  world.Step();
  EXPECT_GT(mark->CanvasAlpha(), 0);
  EXPECT_LT(mark->CanvasAlpha(), 1);
  toggle->fades = false;
  toggle->SetOn(false);
  EXPECT_EQ(mark->CanvasAlpha(), 0);
  toggle->SetOn(true);
  EXPECT_EQ(mark->CanvasAlpha(), 1);
}

TEST(ToggleTest, AGroupHasOneOn) {
  World world;
  auto* group = Make<ToggleGroup>();
  Toggle* toggles[3];
  for (int i = 0; i < 3; ++i) {
    toggles[i] = Make<Toggle>();
    toggles[i]->SetGroup(group);
    toggles[i]->changed.Add(NoteAs(ToText(i)));
  }
  toggles[0]->SetOn(true);
  // The toggle that has to give way tells of it before the new one does, hence "0 off" before "1
  // on".
  toggles[1]->SetOn(true);
  toggles[1]->SetOn(false);  // the last one stays on
  EXPECT_TRUE(toggles[1]->IsOn());
  EXPECT_EQ(world.TakeTrace(), Lines({"0 on", "0 off", "1 on"}));

  // Outside of its group a toggle does as it is told; the rules apply again when it comes back.
  toggles[2]->SetGroup(nullptr);
  toggles[2]->SetOn(true);
  EXPECT_TRUE(toggles[1]->IsOn());
  // It comes back while on, and the newcomer wins: toggle 1 goes off, and toggle 2, which doesn't
  // change, says nothing.
  toggles[2]->SetGroup(group);
  EXPECT_EQ(world.TakeTrace(), Lines({"2 on", "1 off"}));
  // A destroyed toggle leaves the list, so the group never holds a dangling pointer to it.
  DestroyNow(&toggles[2]->GetNode());
  EXPECT_EQ(group->Toggles(), std::vector<Toggle*>({toggles[0], toggles[1]}));
  toggles[0]->SetOn(true);
  group->allowsNone = true;
  toggles[0]->SetOn(false);
  EXPECT_FALSE(toggles[0]->IsOn());
}

TEST(SliderTest, KeepsItsValueWithinItsLimits) {
  World world;
  auto* slider = Make<Slider>();
  struct {
    float least, most;
    bool isWhole;
    float value, expected;
  } cases[] = {{0, 1, false, 0.25f, 0.25f}, {0, 1, false, 7, 1},   {0, 1, false, -7, 0},       {0, 5, true, 2.6f, 3},
               {2, 4, false, NAN, 2},       {0, 1, false, NAN, 0}, {0, 1, false, INFINITY, 1}, {3, 1, false, 2, 3}};
  // One slider goes through all cases, so the limits are set anew before the value. NAN becomes
  // the least value and INFINITY the most; whole numbers are rounded, 2.6 to 3; and where the
  // least is above the most, as with 3 and 1, the least wins.
  for (const auto& c : cases) {
    slider->SetWhole(c.isWhole);
    slider->SetLeast(c.least);
    slider->SetMost(c.most);
    slider->SetValue(c.value);
    EXPECT_EQ(slider->Value(), c.expected) << c.value;
  }
}

TEST(SliderTest, ItsFillReachesUpToTheValue) {
  World world;
  Node* bar = World::Make("bar");
  bar->MakeRect().SetSize({200, 20});
  Node* fill = World::Make("fill", bar);
  // Without a size of its own, the fill is exactly as wide as its anchors span: 4 / 10 of 200 is
  // 80.
  fill->Rect()->SetSizeDelta({0, 0});
  auto* slider = bar->Add<Slider>();
  slider->SetFill(fill);
  slider->SetMost(10);
  slider->SetValue(4);
  EXPECT_FLOAT_EQ(fill->Rect()->Size().x, 80);
  // The value stays at 4, but its share grows to 4 / 5, so the fill must follow a change of the
  // limits too.
  slider->SetMost(5);
  EXPECT_FLOAT_EQ(fill->Rect()->Size().x, 160);

  auto* picture = World::Make("picture", bar)->Add<Image>();
  // A picture of this kind shows the share by its fill amount and keeps its size.
  picture->SetKind(ImageKind::Filled);
  slider->SetFill(&picture->GetNode());
  EXPECT_FLOAT_EQ(picture->FillAmount(), 0.8f);
  EXPECT_EQ(picture->Rect().Size(), Vector2(100, 100));
}

TEST(EventTriggerTest, HandlesOnlyWhatSomebodyListensTo) {
  World world;
  auto* trigger = Make<EventTrigger>();
  trigger->entries.push_back(std::make_shared<EventTrigger::Entry>());
  trigger->entries[0]->kind = static_cast<PointerKind>(2);
  // An entry without a listener doesn't count as handling, even though its kind, 2, is Down.
  EXPECT_FALSE(Handles(trigger->GetNode(), PointerKind::Down));
  trigger->entries[0]->event.Set([](PointerEvent* event) { World::Note("down " + ToText(event->pointerId)); });
  PointerEvent event;
  EXPECT_TRUE(RunEvent(&trigger->GetNode(), PointerKind::Down, event));
  EXPECT_FALSE(RunEvent(&trigger->GetNode(), PointerKind::Drag, event));
  EXPECT_EQ(world.TakeTrace(), Lines({"down -1"}));
}

}  // namespace
