#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/device/Input.h"

namespace Desktop {

// The keyboard of Gui's text fields. Gui has no focus of its own: its field has the keyboard from a click on it until a
// click elsewhere, and the game gets no keys meanwhile.
class Typing {
 public:
  bool IsInGui() const { return m_guiField.has_value(); }
  void Type(std::string_view text);
  void Press(Engine::Key key, bool withControl);
  void ClickGui(Engine::Vector2 fromTopLeft);

 private:
  void SendToGui() const;

  std::optional<Engine::Vector2> m_guiField;  // a point of it
  std::string m_guiText;
};

}  // namespace Desktop
