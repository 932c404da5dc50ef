#pragma once

#include <initializer_list>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "fightgame/view/panels/ScreenParts.h"

namespace Engine {
class Button;
}

namespace MavoGame {

// The base of the fight game's screens. A screen is added to the instance of its panel's template by the panel's module
// (Widget.h), finds its parts there, and hears when it is shown and hidden:
//
//   void UIPanelShop::Init() {
//     UIBase::Init();
//     FindParts({{"panel/title", m_title}, {"panel/buy", m_buy}, {"panel/sale", m_sale, ScreenPart::Optional}});
//     BindClick(m_buy, {this, &UIPanelShop::OnClickBuy});
//   }
//
// Any part may be missing, so operations check theirs. A screen that animates overrides OnFrame.
class UIBase : public Engine::Component {
 public:
  virtual void Init();
  // True while the language-dependent texts are due. An override then writes them and sets InitDynamicTextFinish.
  virtual bool InitDynamicText();
  virtual void ShowPanel(bool toShow);
  // The node's own flag, whatever its parents are. UIPanelHead also counts as shown while SetPanelActive hides it.
  virtual bool IsShow() const;
  virtual void InitData() { InitDynamicText(); }  // at each show
  virtual void UnInitData() {}                    // at each hide
  void OnReload() { InitDynamicTextFinish = false; }

  static void Describe(Engine::TypeInfo<UIBase>& type);

  Engine::Ref<Engine::Node> m_root, m_panel;  // its own node, and the child "panel"
  bool isShow = false;
  bool InitDynamicTextFinish = false;

  // Paths start at the screen's own node, or at `root`.
  bool FindParts(std::initializer_list<ScreenPart> parts) { return FindParts(&GetNode(), parts); }
  bool FindParts(Engine::Node* root, std::initializer_list<ScreenPart> parts);

 protected:
  // Adds a listener once. A missing button is passed over.
  static void BindClick(Engine::Button* button, Engine::Callback<void()> onClick);
};

}  // namespace MavoGame
