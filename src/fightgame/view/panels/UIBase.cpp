/*
 * Gives screens their common life: Init finds the nodes, and ShowPanel switches the root node and
 * runs the data hooks when the state changes.
 */
#include "fightgame/view/panels/UIBase.h"

#include <utility>

#include "core/account/LoginModel.h"
#include "engine/controls/Button.h"
#include "engine/values/ClassInfo.h"

namespace MavoGame {

void UIBase::Init() {
  m_root = &GetNode();
  m_panel = GetNode().Find("panel");
}

bool UIBase::InitDynamicText() {
  return !InitDynamicTextFinish && LoginModel::IsFinishedLogin;
}

void UIBase::ShowPanel(bool toShow) {
  // The flag is compared, not the node's activity, so a repeated call runs neither hook. Before
  // Init there is no root, and the call is dropped.
  if (!m_root || toShow == isShow) return;
  isShow = toShow;
  m_root->SetActive(toShow);
  toShow ? InitData() : UnInitData();
}

bool UIBase::IsShow() const {
  return m_root && m_root->IsActive();
}

bool UIBase::FindParts(Engine::Node* root, std::initializer_list<ScreenPart> parts) {
  return ScreenPart::FindAll(root, Class().Name(), parts);
}

void UIBase::BindClick(Engine::Button* button, Engine::Callback<void()> onClick) {
  if (button) button->clicked.AddOnce(std::move(onClick));
}

}  // namespace MavoGame
