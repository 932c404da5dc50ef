#pragma once

#include <cstddef>
#include <cstdint>

#include "startup/windows/WindowBaseCtl.h"

// The debug menu, the plugin "AMeau". A development build opens it once in a run, before the loading sequence. The
// tester sets switches and then presses an environment, which sends "system:game_load" and destroys the window.
// "ENTER_DEBUG_ENV" of "Config/game_config" can name an environment that is entered without a press.
class AMeauCtl final : public WindowBaseCtl {
 public:
  // The back ends of which the debug menu's dev button enters one.
  enum class DEV_PLATFORM_TYPE : int32_t { Base, alpha, beta, gamma };

  Engine::Routine action_open(Engine::Table param) override;
  Engine::Routine action_close(Engine::Table param) override { return RenderOnly(param); }
  Engine::Routine action_check_version(Engine::Table param);
  Engine::Routine action_download_btn(Engine::Table param);
  Engine::Routine action_dev_platform_btn(Engine::Table param);
  Engine::Routine action_set_uid_btn(Engine::Table param);
  Engine::Routine action_clear_uid_btn(Engine::Table param);
  Engine::Routine action_new_account_btn(Engine::Table param);
  Engine::Routine action_set_rate_btn(Engine::Table param);
  Engine::Routine action_recording_results_btn(Engine::Table param);
  Engine::Routine action_recording_perform_btn(Engine::Table param);

  // The actions of the rows of MenuTables.h.
  Engine::Routine EnterEnvironment(size_t row, Engine::Table param);
  Engine::Routine ChooseDevPlatform(size_t row, Engine::Table param);
  Engine::Routine InvertSwitch(size_t row, Engine::Table param);
  Engine::Routine ForceDeviceTier(size_t row, Engine::Table param);

  Engine::Routine CheckAutoTest(Engine::Table param);
  void DestroyAMenu();

  static void Describe(Engine::TypeInfo<AMeauCtl>& type);

 private:
  template <auto Action, size_t Row>
  Engine::Routine ActionOfRow(Engine::Table param) {
    return (this->*Action)(Row, param);
  }

  bool m_show_select_meau = false;
  DEV_PLATFORM_TYPE cur_type = DEV_PLATFORM_TYPE::Base;
};
