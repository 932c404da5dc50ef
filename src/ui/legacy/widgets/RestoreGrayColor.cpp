/*
 * Remembers the colours of the sprites and labels below the node once, then switches them between
 * those and their grey ones, together with one collider.
 */
#include "ui/legacy/widgets/RestoreGrayColor.h"

#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPicture.h"
#include "engine/scene/Node.h"

void RestoreGrayColor::TryInit() {
  // Scans once only: a later scan could run while the subtree is grey and would record grey as
  // normal.
  if (std::exchange(mInit, true)) return;
  // The kit's shaders draw a black sprite in shades of grey.
  for (auto* sprite : GetNode().GetAllBelow<Engine::KitSprite>(true)) {
    m_widgets.push_back({sprite, sprite->GetColour(), Engine::Colour::Black});
  }
  const Engine::Colour mGrayColor = Engine::Colour32(0xc7, 0xc8, 0xc8);
  for (auto* label : GetNode().GetAllBelow<Engine::KitLabel>(true))
    m_widgets.push_back({label, label->GetColour(), mGrayColor});
  m_box = GetNode().Get<Engine::BoxCollider>();
  if (!m_box) m_box = GetNode().GetBelow<Engine::BoxCollider>();
}

void RestoreGrayColor::Show(bool isGray) {
  TryInit();
  for (const auto& [widget, normal, gray] : m_widgets) {
    if (widget) widget->SetColour(isGray ? gray : normal);
  }
  if (m_box) m_box->SetEnabled(!isGray);
}
