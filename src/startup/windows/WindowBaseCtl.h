#pragma once

#include <string>

#include "startup/windows/BaseController.h"

// The actions that all native windows share. The class of the plugin "Error" is ErrorCtl.
class WindowBaseCtl : public BaseController {
 public:
  Engine::Routine action_init(Engine::Table param) override;
  Engine::Routine action_uninit(Engine::Table param) override;
  // Records the opening and waits a frame. It renders nothing.
  Engine::Routine action_open(Engine::Table param) override;
  Engine::Routine action_close(Engine::Table param) override;
  // Has the view of the window refresh its advertisements.
  Engine::Routine action_refresh_adv_window(Engine::Table param);

  // For buttons that have no effect.
  Engine::Routine Ignore(Engine::Table) { co_return; }

  static void Describe(Engine::TypeInfo<WindowBaseCtl>& type);

 protected:
  // Records the opening. A controller that fills its window calls this in place of the base's action, which waits: the
  // window is shown already, and nobody may see its template.
  void NoteOpening(const Engine::Table& param);

  // The plugin's name.
  std::string m_cur_plugin;
};
