#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "ui/root/windows/ILoadLateUpdate.h"
#include "ui/widgets/windows/IUIWindowListener.h"

namespace Engine {
class Animator;
}

// Gives its node an animator with the controller of a path, at the end of the frame in which it is first shown. The
// animator rests while the window is closed, and plays its last state again when the window opens.
class MVUIController final : public Engine::Component, public IUIWindowListener, public ILoadLateUpdate {
 public:
  static void Describe(Engine::TypeInfo<MVUIController>& type);

  // The animation controller that is loaded for the node.
  std::string m_controller_path;
  // The animator that plays it.
  Engine::Ref<Engine::Animator> controller;

  void SetControllerName(std::string_view path, bool is_editor);  // an empty path only counts in the editor
  void LoadController();
  // Fires the parameter of that name, else plays that state. Gives the seconds that its clip takes, or 0.
  float SetTrigger(std::string_view trigger);
  void DelayPlayAnim();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLoadLateUpdate() override { DelayPlayAnim(); }
  void OnWindowOpen(bool isFirstOpen) override;
  void OnWindowClose() override;

 private:
  std::string m_curTrigger;
  bool m_needEnableAnimator = false;
};
