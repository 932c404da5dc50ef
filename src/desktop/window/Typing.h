#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/device/Input.h"

namespace Desktop {

// Hands the keyboard to whichever text field is being edited: one of a canvas, of the older kit, or of Gui.
class Typing {
 public:
  void Type(std::string_view text);
  // Fields see the first stroke of a key in Engine::Input themselves, but not the system's repeats.
  void Press(Engine::Key key, bool isRepeat);
  // Gui has no focus of its own: its field has the keyboard from a click on it until a click elsewhere.
  void ClickGui(Engine::Vector2 fromTopLeft);

 private:
  void SendToGui() const;

  std::optional<Engine::Vector2> m_guiField;  // a point of it
  std::string m_guiText;
};

}  // namespace Desktop
