#pragma once

#include <memory>

#include "fightgame/view/panels/GUIMgr.h"
#include "fightgame/view/panels/Widget.h"

namespace MavoGame {

enum class PanelParent { PanelRoot, UiRoot };

// A module whose Init makes its screen.
template <class Screen, LogicModuleIndex Panel, PanelParent Parent = PanelParent::PanelRoot>
class ScreenModule : public Widget {
 public:
  ScreenModule() : Widget(Panel) {}

  void Init() override { m_ui = GetUI<Screen>(); }
  Engine::Node* GetRoot() override {
    Engine::Node* panelRoot = Widget::GetRoot();
    return Parent == PanelParent::UiRoot ? GUIMgr::ms_UIRoot.Get() : panelRoot;
  }

  Engine::Ref<Screen> m_ui;  // the module's screen is null while the panel is not loaded
};

// Makes a module, for LayoutMgr.Register.
template <class Module>
std::shared_ptr<Widget> CreateModule() {
  return std::make_shared<Module>();
}

}  // namespace MavoGame
