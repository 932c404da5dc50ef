/*
 * Forwards calls to the UIPanelHead that Init stores in m_uiHead; each forwarding method checks it
 * first, as it may be null.
 */
#include "fightgame/view/hud/heads/HeadModule.h"

#include "fightgame/view/hud/heads/UIPanelHead.h"
#include "fightgame/view/panels/LayoutMgr.h"

namespace MavoGame {

// The raw pointer doesn't keep the module alive, so look it up again for each use and don't store
// it.
HeadModule* HeadModule::Registered() {
  return LayoutMgr::Find<HeadModule>(eLM_PanelHead).get();
}

void HeadModule::Init() {
  m_uiHead = GetUI<UIPanelHead>();
}

void HeadModule::SetPanelActive(bool active) {
  if (m_uiHead) m_uiHead->SetPanelActive(active);
}

void HeadModule::SetPlaneDistance(float planeDistance) {
  if (m_uiHead) m_uiHead->SetPlaneDistance(planeDistance);
}

Engine::Node* HeadModule::Create(eShowHeadType type) {
  return m_uiHead ? m_uiHead->Create(type) : nullptr;
}

Engine::Node* HeadModule::CreateChat() {
  return m_uiHead ? m_uiHead->CreateChat() : nullptr;
}

void HeadModule::SetChatStr(Engine::Node* item, std::string_view chatStr) {
  if (m_uiHead) m_uiHead->SetChatStr(item, chatStr);
}

}  // namespace MavoGame
