#pragma once

#include <cstdint>
#include <string>

#include "engine/pointer/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Text;
}

// A talk screen. It types the text that its label was written with; a tap ends the talk, typed or not.
class UITalk final : public Engine::Component, public Engine::PointerClickHandler {
 public:
  Engine::Ref<Engine::Text> ContextText;  // the label; without one, that of the node "Context" below
  float SpreadSpeed = 0;                  // seconds for each character; 0.2 unless it is above 0

  void OnStart() override;
  void OnFrame() override;
  void OnPointerClick(Engine::PointerEvent& event) override;

  static void Describe(Engine::TypeInfo<UITalk>& type);

 private:
  std::u16string ContextStr;
  float totalTime = 0;
  int32_t curShowLength = 0;  // in UTF-16 units, without the tags
  bool m_isTyped = false;     // whole; the scripts may write something else from then on
};
