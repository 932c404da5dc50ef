/*
 * Drives the controls of the kit with simulated pointers, touches and keys, and checks their
 * values, pictures and events. The tests lay out areas around the middle of the screen, add
 * controls to them and count events through listeners. Keys sent before one step of the world
 * belong to the same frame, which some tests use to check that their order is kept.
 */
#include "engine/controls/InputField.h"
#include "engine/device/Keystrokes.h"
#include "engine/kit/KitButton.h"
#include "engine/kit/KitInput.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitScreen.h"
#include "engine/kit/KitSlider.h"
#include "engine/kit/KitToggle.h"

using namespace Engine;

class KitControlsTest : public KitScreen {};

TEST_F(KitControlsTest, AButtonIsColouredWhileItIsPressed) {
  Node* node = MakeArea("button", {-50, -50, 100, 100}, 1);
  auto* picture = node->Get<KitTexture>();
  picture->SetColour(Colour(0, 1, 0));
  auto* button = node->Add<KitButton>();
  button->hoverColour = Colour(0, 0, 1);
  button->pressedColour = Colour(1, 0, 0);
  int clicks = 0;
  button->Clicked().Add([&] { ++clicks; });
  Press({0, 0});
  world.Step(10);
  EXPECT_EQ(picture->GetColour(), Colour(1, 0, 0));
  Release();
  EXPECT_EQ(clicks, 1);
  // The pointer still rests on the button, so the colour goes to that of hovering and not back to
  // green.
  world.Step(10);
  EXPECT_EQ(picture->GetColour(), Colour(0, 0, 1));
  Move({300, 0});
  world.Step(1);
  Press({0, 0});  // while the colour is still on its way back
  // Disabling restores green at once, without a step, and drops the press, so the release below is
  // no click.
  button->SetEnabled(false);
  EXPECT_EQ(picture->GetColour(), Colour(0, 1, 0));
  Release();
  EXPECT_EQ(clicks, 1);
}

TEST_F(KitControlsTest, OneToggleOfAGroupIsOn) {
  std::vector<KitToggle*> toggles;
  int changes = 0;
  for (const float x : {-300.0f, -100.0f, 100.0f}) {
    auto* toggle = toggles.emplace_back(MakeArea("toggle", {x, 0, 50, 50})->Add<KitToggle>());
    toggle->group = 3;
    toggle->Changed().Add([&] { ++changes; });
  }
  Click({-280, 20});
  Click({-80, 20});
  EXPECT_TRUE(!toggles[0]->IsOn() && toggles[1]->IsOn());
  // The first click turns one toggle on; the second turns another on and the first off, which
  // makes three.
  EXPECT_EQ(changes, 3);
  Click({-80, 20});  // stays on
  toggles[1]->SetOn(true);
  EXPECT_EQ(changes, 3);

  // Group 0 ties a toggle to no other: it can be on beside one of group 3, and a click can turn it
  // off.
  toggles[2]->group = 0;
  toggles[2]->SetOn(true);
  EXPECT_TRUE(toggles[1]->IsOn());
  Click({120, 20});
  EXPECT_FALSE(toggles[2]->IsOn());
}

TEST_F(KitControlsTest, ASliderFollowsThePointerInSteps) {
  Node* node = MakeArea("slider", {-100, -10, 200, 20}, 1);
  auto* slider = node->Add<KitSlider>();
  Node* thumb = World::Make("thumb", node);
  slider->SetForeground(node->Get<KitWidget>());
  slider->SetThumb(thumb);
  // Five steps allow 0, 0.25, 0.5, 0.75 and 1. The press at -45 lies at 55 / 200 = 0.275 of the
  // bar and goes to 0.25; the pointer far outside gives 1.
  slider->SetSteps(5);
  int changes = 0, ofPlayer = 0, submits = 0;
  slider->Changed().Add([&] { ++changes; });
  slider->Submitted().Add([&] { ++submits; });
  KitSlider::ChangedByPlayer().Add([&](Node* changed) { ofPlayer += changed == node; });

  Press({-45, 0});
  EXPECT_EQ(slider->Value(), 0.25f);
  Move({500, 50});
  EXPECT_EQ(slider->Value(), 1);
  Release();
  EXPECT_EQ(changes, 2);
  EXPECT_EQ(ofPlayer, 2);
  EXPECT_EQ(submits, 1);
  EXPECT_EQ(thumb->LocalPosition(), Vector3(100, 0));

  slider->SetThumb(nullptr);
  slider->SetValue(0.4f);
  // Of the five steps 0.5 is nearest to 0.4. The bar shows it by its filled part while its width
  // stays 200, and the thumb that was let go stays where it was.
  EXPECT_EQ(slider->Value(), 0.5f);
  EXPECT_EQ(node->Get<KitTexture>()->FillAmount(), 0.5f);
  EXPECT_EQ(node->Get<KitTexture>()->Width(), 200);
  EXPECT_EQ(thumb->LocalPosition(), Vector3(100, 0));
  slider->SetValue(std::numeric_limits<float>::quiet_NaN());
  EXPECT_EQ(slider->Value(), 0);
  slider->SetSteps(0);
  slider->SetRange(0.2f, 1);
  EXPECT_EQ(slider->Value(), 0.2f);
  // Three steps are 0, 0.5 and 1. As 0 lies below the range, its lower end wins over the step.
  slider->SetSteps(3);
  slider->SetValue(0);
  EXPECT_EQ(slider->Value(), 0.2f) << "the range holds, whatever the steps are";
  EXPECT_EQ(ofPlayer, 2);
}

TEST_F(KitControlsTest, AScrollBarShowsThePartThatIsSeen) {
  Node* node = MakeArea("bar", {-10, -100, 20, 200}, 1);
  Node* front = MakeArea("front", {-10, -100, 20, 200}, 2, node);
  auto* bar = node->Add<KitScrollBar>();
  bar->SetDirection(KitBarDirection::TopToBottom);
  bar->SetBackground(node->Get<KitWidget>());
  bar->SetForeground(front->Get<KitWidget>());
  bar->SetValue(1);
  bar->SetBarSize(0.25f);
  // A quarter of 200 is 50. At value 1 the part touches the lower end, so its middle lies at -100
  // + 25 = -75.
  EXPECT_EQ(front->Get<KitWidget>()->Height(), 50);
  EXPECT_EQ(front->LocalPosition(), Vector3(0, -75));
  world.Step();
  Click({0, 0});  // on the background
  EXPECT_NEAR(bar->Value(), 0.5f, 0.001);
}

TEST_F(KitControlsTest, AnInputTakesLongFramesInOrderAndTagsAsText) {
  Node* node = MakeArea("input", {-100, -10, 200, 20}, 1);
  auto* label = World::Make("label", node)->Add<KitLabel>();
  auto* input = node->Add<KitInput>();
  input->SetLabel(label);
  input->SetPlaceholder("[b]name[/b]");
  EXPECT_EQ(label->CharacterCount(), 4);
  Click({0, 0});
  const auto strike = [](Key key) {
    InputControl::SetKey(key, true);
    InputControl::SetKey(key, false);
  };
  // These keys share one frame and have to keep their order: y and x are erased, z is added, and
  // Return ends the editing before "later" comes.
  Keystrokes::Type("[b]xy");
  strike(Key::Backspace);
  strike(Key::Backspace);
  Keystrokes::Type("z");
  strike(Key::Return);
  Keystrokes::Type("later");
  world.Step();
  EXPECT_EQ(input->Value(), "[b]z");
  // The typed [b] counts as three letters beside z, while the tags of the placeholder were not
  // counted.
  EXPECT_EQ(label->CharacterCount(), 4);
}

TEST_F(KitControlsTest, AFullInputScrollsToItsCaret) {
  Node* node = MakeArea("input", {-100, -10, 100, 20}, 1);
  auto* label = World::Make("label", node)->Add<KitLabel>();
  label->SetTrueTypeFont(Font::TestFont());
  label->SetFontSize(20);
  label->SetOverflow(KitOverflow::Cut);
  label->SetSize(100, 20);
  auto* input = node->Add<KitInput>();
  input->SetLabel(label);
  input->SetSelected(true);
  input->Type("abcdefghijklm");
  EXPECT_EQ(label->Text(), "defghijklm");
  // Ten letters fit. From behind the thirteenth, twelve moves to the left put the caret between a
  // and b, and the text scrolls only as far as needed to show it, so b comes first.
  for (int i = 0; i < 12; ++i) input->OnKeyPressed(Key::Left);
  EXPECT_EQ(label->Text(), "bcdefghijk");
  EXPECT_EQ(input->FirstShown(), 1);
  input->SetValue("ab");
  EXPECT_EQ(label->Text(), "ab");
}

TEST_F(KitControlsTest, CodeMovesTheKeyboardBetweenALineAndATextFieldOfACanvas) {
  auto* line = MakeArea("line", {-100, -10, 200, 20}, 1)->Add<KitInput>();
  auto* field = World::Make("field")->Add<InputField>();
  field->selectsAllOnFocus = false;
  // The listener moves the keyboard in the middle of a frame, so of the three letters typed
  // together c already goes to the line.
  field->changed.Add([&](const std::string&) {
    if (field->GetText() == "ab") line->SetSelected(true);
  });
  field->Activate();
  world.Step();
  Keystrokes::Type("a");
  Keystrokes::Type("b");
  Keystrokes::Type("c");
  world.Step();
  EXPECT_EQ(field->GetText(), "ab");
  EXPECT_EQ(line->Value(), "c");
  EXPECT_FALSE(field->IsFocused());

  field->Activate();
  world.Step();
  // In one frame "ab" becomes "abd", the caret steps before d, and Backspace takes b. The text is
  // not "ab" after either change, so the listener leaves the line unselected.
  Keystrokes::Type("d");
  InputControl::SetKey(Key::Left, true);
  InputControl::SetKey(Key::Backspace, true);
  world.Step();
  EXPECT_EQ(field->GetText(), "ad") << "the key before the last letter";
  EXPECT_EQ(line->Value(), "c");
  EXPECT_FALSE(line->IsSelected());
}

TEST_F(KitControlsTest, ASliderFollowsTheFingerThatPressedIt) {
  Node* node = MakeArea("slider", {-100, -10, 200, 20}, 1);
  auto* slider = node->Add<KitSlider>();
  slider->SetForeground(node->Get<KitWidget>());
  int submits = 0;
  slider->Submitted().Add([&] { ++submits; });
  world.Step();
  const auto touch = [&](int32_t finger, TouchPhase phase, float x) {
    InputControl::SetTouch(finger, phase, {640 + x, 360});
    world.Step();
  };
  touch(0, TouchPhase::Began, -50);
  touch(1, TouchPhase::Began, 90);
  touch(1, TouchPhase::Moved, 60);
  touch(1, TouchPhase::Ended, 60);
  // Finger 0 pressed at 50 / 200 = 0.25. Finger 1 neither moves the slider nor submits when it
  // lifts.
  EXPECT_NEAR(slider->Value(), 0.25f, 0.001);
  EXPECT_EQ(submits, 0);
  touch(0, TouchPhase::Moved, 0);
  touch(0, TouchPhase::Ended, 0);
  EXPECT_NEAR(slider->Value(), 0.5f, 0.001);
  EXPECT_EQ(submits, 1);
}

TEST_F(KitControlsTest, AnInputHearsTheKeyboardWhileItIsSelected) {
  Node* node = MakeArea("input", {-100, -10, 200, 20}, 1);
  auto* label = World::Make("label", node)->Add<KitLabel>();
  auto* input = node->Add<KitInput>();
  input->SetLabel(label);
  input->SetPlaceholder("amount");
  EXPECT_EQ(label->Text(), "amount");
  input->validation = InputValidation::Integer;
  input->characterLimit = 4;
  int changes = 0, submits = 0;
  input->Changed().Add([&] { ++changes; });
  input->Submitted().Add([&] { ++submits; });

  Click({0, 0});
  EXPECT_EQ(KitInput::Edited(), input);
  // The letter is no part of an integer, and the limit of 4 keeps out the 5. The whole call counts
  // as one change; Backspace makes the second.
  input->Type("1a2345");
  EXPECT_EQ(input->Value(), "1234");
  InputControl::SetKey(Key::Backspace, true);
  world.Step();
  EXPECT_EQ(label->Text(), "123");
  EXPECT_EQ(changes, 2);
  input->SetValue("123");
  EXPECT_EQ(changes, 2);
  InputControl::SetKey(Key::Return, true);
  world.Step();
  EXPECT_EQ(submits, 1);
  EXPECT_EQ(KitInput::Edited(), nullptr);

  input->selectsAllOnFocus = true;
  input->SetSelected(true);
  input->Type("7");
  EXPECT_EQ(input->Value(), "7");
  Click({300, 300});  // somewhere else
  // Leaving by a click elsewhere ends the editing without a submit, unlike Return.
  EXPECT_FALSE(input->IsSelected());
  EXPECT_EQ(submits, 1);
}
