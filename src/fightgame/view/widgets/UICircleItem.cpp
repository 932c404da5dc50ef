/*
 * Shows or hides a list item by switching its canvas, and reports clicks on it to the owner
 * through m_onClickItem.
 */
#include "fightgame/view/widgets/UICircleItem.h"

#include "engine/canvas/Canvas.h"
#include "engine/controls/Button.h"
#include "fightgame/view/widgets/UIEventListener.h"

namespace MavoGame {

void UICircleItem::Init() {
  // m_go doubles as the mark that Init has run.
  if (m_go) return;
  m_go = &GetNode();
  m_canvas = m_go->Get<Engine::Canvas>();
  if (m_canvas) m_canvas->SetOwnSorting(true);
  m_button = m_go->Get<Engine::Button>();
  if (m_button) UIEventListener::Get(*m_go)->onClick = {this, &UICircleItem::OnBtnClicked};
}

void UICircleItem::UpdateActiveSelf() {
  // The limits differ: m_maxCicleID is itself allowed, m_maxLayoutIndex is not.
  SetActiveNew(m_circleID >= 0 && m_circleID <= m_maxCicleID && m_layoutIndex < m_maxLayoutIndex);
}

void UICircleItem::SetActiveNew(bool show) {
  if (m_canvas) m_canvas->SetEnabled(show);
}

int32_t UICircleItem::SortOrder() const {
  return m_canvas ? m_canvas->SortingOrder() : 0;
}

void UICircleItem::SetSortOrder(int32_t order) {
  if (m_canvas) m_canvas->SetSortingOrder(order);
}

void UICircleItem::OnPointerClick(Engine::PointerEvent&) {
  // With a button the listener reports the click; this avoids a second report.
  if (!m_button) m_onClickItem(this);
}

}  // namespace MavoGame
