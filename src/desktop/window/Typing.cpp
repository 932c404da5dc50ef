#include "desktop/window/Typing.h"

#include "engine/controls/InputField.h"
#include "engine/kit/KitInput.h"
#include "engine/render/GuiControl.h"
#include "engine/values/Characters.h"

namespace Desktop {

void Typing::Type(std::string_view text) {
  if (m_guiField) {
    m_guiText += text;
    SendToGui();
  } else if (Engine::InputField* field = Engine::InputField::Focused()) {
    field->Type(text);
  } else if (Engine::KitInput* input = Engine::KitInput::Edited()) {
    input->Type(text);
  }
}

void Typing::Press(Engine::Key key, bool isRepeat) {
  if (m_guiField) {
    if (key != Engine::Key::Backspace) return;
    m_guiText = std::string(Engine::CutToUnits(m_guiText, std::max(0, Engine::UnitCount(m_guiText) - 1)));
    return SendToGui();
  }
  if (!isRepeat || key == Engine::Key::Return || key == Engine::Key::Escape) return;
  if (Engine::InputField* field = Engine::InputField::Focused()) {
    field->Press(key, Engine::Input::IsHeld(Engine::Key::Shift));
  } else if (Engine::KitInput* input = Engine::KitInput::Edited()) {
    input->OnKeyPressed(key);
  }
}

void Typing::ClickGui(Engine::Vector2 fromTopLeft) {
  m_guiField.reset();
  for (const Engine::GuiControl::Item& item : Engine::GuiControl::Items()) {
    if (item.kind != Engine::GuiControl::Kind::TextField || !item.place.Contains(fromTopLeft)) continue;
    m_guiField = fromTopLeft;
    m_guiText = item.text;
  }
  Engine::GuiControl::Click(fromTopLeft);
}

void Typing::SendToGui() const {
  Engine::GuiControl::Type(*m_guiField, m_guiText);
}

}  // namespace Desktop
