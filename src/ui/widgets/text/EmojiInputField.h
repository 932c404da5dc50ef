#pragma once

#include "engine/controls/InputField.h"
#include "engine/values/TypeInfoFwd.h"

// An input field whose label shows emoji as pictures, and that can be limited to a number of lines.
class EmojiInputField final : public Engine::InputField {
 public:
  static void Describe(Engine::TypeInfo<EmojiInputField>& type);

  int32_t MaxLine = 0;  // no limit below 1; it is read at the start

  void OnStart() override;
};
