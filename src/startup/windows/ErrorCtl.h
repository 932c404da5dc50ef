#pragma once

#include <cstdint>
#include <string>

#include "startup/windows/WindowBaseCtl.h"

// The error dialog, the plugin "Error". There is one at a time: a second opening replaces its texts and buttons. A
// button first closes the dialog and then sends the caller's bus key, so that key may open the next one.
//
// "Error:action_open" takes, all optional: "content", "err_title", "err_code", "has_close_btn", "button_num" (0, 1 or
// more), "center_btn_lb", "left_btn_lb", "right_btn_lb", and the keys "ok_callback", "left_callback", "right_callback".
class ErrorCtl final : public WindowBaseCtl {
 public:
  // Begins to listen for full disks.
  static void Init();

  // Opens the dialog with one button.
  static void Show(const std::string& content, const std::string& okCallback = {});

  // A full disk has no way back: the dialog's button quits the game.
  static void action_handle_disk_full();
  // Quits the game.
  static void action_disk_full_call_back(Engine::Table param);

  Engine::Routine action_open(Engine::Table param) override;
  Engine::Routine action_close(Engine::Table param) override;
  // The player has pressed the cross.
  Engine::Routine action_close_btn(Engine::Table param);
  // The player has pressed the one button.
  Engine::Routine action_center_btn(Engine::Table param);
  // The player has pressed the left one of two buttons.
  Engine::Routine action_left_btn(Engine::Table param);
  // The player has pressed the right one of two buttons.
  Engine::Routine action_right_btn(Engine::Table param);
  // Reloads the game.
  Engine::Routine action_err_reload(Engine::Table param);
  // Has no effect but a line in the log for some codes.
  static void CloseWindow(int32_t err_code);

  void OnDisabled() override;

  static void Describe(Engine::TypeInfo<ErrorCtl>& type);

 private:
  void CloseAndSend(const Engine::Table& param, std::string key);

  std::string m_ok_callback, m_left_call_back, m_right_call_back;  // empty is none
  int32_t m_err_code = 0;
};
