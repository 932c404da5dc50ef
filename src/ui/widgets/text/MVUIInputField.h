#pragma once

#include "engine/controls/InputField.h"

// An input field that selects nothing when it gets the keyboard: a tap puts the caret at the tapped character, and when
// code activates the field, typing goes on at the end.
class MVUIInputField final : public Engine::InputField {
 public:
  static void Describe(Engine::TypeInfo<MVUIInputField>& type);

  bool selectAllTextUponFocus = false;  // behaves like any other field

  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPointerClick(Engine::PointerEvent& event) override;
  void OnLateFrame() override;

 protected:
  void PlaceCaret() override;

 private:
  bool m_isTapped = false;    // pressed or clicked in this frame
  int32_t m_originCaret = 0;  // under the last press, in the whole text
};

// Cuts the text of the input field on its node before the first line too many. The cut is not told as a change.
class MVUIInputMaxLine final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVUIInputMaxLine>& type);

  int32_t MaxLine = 0;  // no limit below 1

  void ValidateLine();

  void OnCreated() override;

 private:
  Engine::Ref<Engine::InputField> m_input;
  Engine::TextGenerator m_cachedTextGenerator;
};
