/*
 * Keeps its own copy of the clicked text field's text, edits it and sends the whole text back
 * after each change. ClickGui must have found a field before anything is sent, because SendToGui
 * dereferences the point stored there.
 */
#include "desktop/window/Typing.h"

#include <algorithm>

#include "engine/device/Clipboard.h"
#include "engine/render/GuiControl.h"
#include "engine/values/Characters.h"

namespace Desktop {

void Typing::Type(std::string_view text) {
  m_guiText += text;
  SendToGui();
}

void Typing::Press(Engine::Key key, bool withControl) {
  if (withControl && key == Engine::Key('v')) return Type(Engine::Clipboard::Text());
  if (key != Engine::Key::Backspace) return;
  // On an empty text, max keeps the count at 0 instead of -1.
  m_guiText = std::string(Engine::CutToUnits(m_guiText, std::max(0, Engine::UnitCount(m_guiText) - 1)));
  SendToGui();
}

void Typing::ClickGui(Engine::Vector2 fromTopLeft) {
  m_guiField.reset();
  for (const Engine::GuiControl::Item& item : Engine::GuiControl::Items()) {
    // The search goes on after a match, so the last matching field in the list wins.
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
