#pragma once

#include "startup/windows/WindowBaseView.h"
#include "ui/widgets/groups/TabGroup.h"

namespace Engine {
class KitPlayTween;
}

// The view of the error dialog. The window stays cached, so a title or a side button's label that an opening doesn't
// give is still that of the last one.
class ErrorView final : public WindowBaseView {
 public:
  void view_init(const Engine::Table& param) override;
  Engine::Routine view_open(Engine::Table param) override;
  Engine::Routine view_close(Engine::Table param) override;

  static void Describe(Engine::TypeInfo<ErrorView>& type);

 private:
  void ShowDescription(const std::string& text);
  void ShowButtons(const Engine::Table& param);

  Engine::Ref<Engine::KitPlayTween> m_play_tween;
  TabGroup m_close_tab_group;
};
