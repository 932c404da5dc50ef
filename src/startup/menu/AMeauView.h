#pragma once

#include <cstddef>
#include <string_view>

#include "startup/menu/MenuTables.h"
#include "startup/windows/WindowBaseView.h"

namespace Engine {
class InputField;
class KitPlayTween;
}  // namespace Engine

// The view of the debug menu. Each opening switches all overlays and the local gateway off. Once an environment has
// been entered only its button is offered; that of dev still has its four platforms.
class AMeauView final : public WindowBaseView {
 public:
  // The environment that was entered in this run; online before that. All four dev platforms count as dev.
  static inline BACKSTAGE_SELECT_TYPE _select_type = BACKSTAGE_SELECT_TYPE::online;

  void view_init(const Engine::Table& param) override;
  Engine::Routine view_open(Engine::Table param) override;
  Engine::Routine view_close(Engine::Table param) override;
  void view_check_version(const Engine::Table& param);
  // Reveals "btn_meau" when the pointer is over the quick-login button, and three seconds later again.
  Engine::Routine view_check_force_enter(Engine::Table param);
  void view_dev_platform_btn(const Engine::Table& param);
  void view_set_uid_btn(const Engine::Table& param);
  void view_clear_uid_btn(const Engine::Table& param);
  void view_new_account_btn(const Engine::Table& param);
  void view_idfa_btn(const Engine::Table& param);
  void view_set_local_host_btn(const Engine::Table& param);

  void set_dev_type(const Engine::Table& param);
  void SetProfileInfo();
  void SetDeviceTypeDebugCheckBox();
  void SetShowProfileReport(bool on);
  void SetShowFPS(bool on);
  void SetShowLuaMemory(bool on);
  void SetShowNetStatus(bool on);
  void SetSDKDebugStatus(bool on);

  // The five boxes below "bottom". Their actions only render, and the view step reads the box.
  struct ToolBox {
    const char* path;
    const char* action;
    const char* view;
    void (AMeauView::*apply)(bool on);
  };
  static constexpr ToolBox kToolBoxes[] = {
      {"bottom/report_checkbox", "action_report_checkbox", "view_report_checkbox", &AMeauView::SetShowProfileReport},
      {"bottom/fps_checkbox", "action_fps_checkbox", "view_fps_checkbox", &AMeauView::SetShowFPS},
      {"bottom/luamemory_checkbox", "action_luamemory_checkbox", "view_luamemory_checkbox",
       &AMeauView::SetShowLuaMemory},
      {"bottom/netstatus_checkbox", "action_netstatus_checkbox", "view_netstatus_checkbox",
       &AMeauView::SetShowNetStatus},
      {"bottom/sdk_debug_checkbox", "action_sdk_debug_checkbox", "view_sdk_debug_checkbox",
       &AMeauView::SetSDKDebugStatus},
  };

  static void Describe(Engine::TypeInfo<AMeauView>& type);

 private:
  // The view steps of the tables' rows.
  template <size_t Row>
  void RecordEnvironment(const Engine::Table&) {
    _select_type = Startup::kEnvironmentButtons[Row].value;
  }
  template <size_t Row>
  void ApplyToolBox(const Engine::Table&) {
    (this->*kToolBoxes[Row].apply)(IsChecked(kToolBoxes[Row].path));
  }
  void ShowDeviceTier(const Engine::Table&) { SetDeviceTypeDebugCheckBox(); }

  void FillInputs();
  void ShowAccountStatus();
  void HideOtherEnvironments();
  Engine::InputField* FindInput(std::string_view path);
  void SetInput(std::string_view path, std::string_view text);
  bool IsChecked(std::string_view path);
  void SetChecked(std::string_view path, bool isOn);
  Engine::Node* FindGameNode();

  Engine::Ref<Engine::KitPlayTween> m_play_tween;  // the closing animation, when the template has one
};
