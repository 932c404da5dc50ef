#pragma once

#include <cstdint>

#include "core/account/UrlReplaceModel.h"
#include "core/settings/Const.h"

// The rows of like controls in the debug menu. Controller, view and their descriptions all read them here.
namespace Startup {

struct EnvironmentButton {
  const char* node;  // what is hidden once another environment has been entered
  const char* action;
  const char* view;
  BACKSTAGE_SELECT_TYPE value;
  const char* automaticEntry = nullptr;  // the "ENTER_DEBUG_ENV" that presses it
};

inline constexpr EnvironmentButton kEnvironmentButtons[] = {
    {"dev_root", "action_dev_use_btn", "view_dev_use_btn", BACKSTAGE_SELECT_TYPE::dev, "dev"},
    {"test_use_btn", "action_test_use_btn", "view_test_use_btn", BACKSTAGE_SELECT_TYPE::test, "test"},
    {"num_use_btn", "action_num_use_btn", "view_num_use_btn", BACKSTAGE_SELECT_TYPE::num, "op"},
    {"prod_use_btn", "action_prod_use_btn", "view_prod_use_btn", BACKSTAGE_SELECT_TYPE::prod},
    {"sys_use_btn", "action_sys_use_btn", "view_sys_use_btn", BACKSTAGE_SELECT_TYPE::sys},
    {"dev2_use_btn", "action_dev2_use_btn", "view_dev2_use_btn", BACKSTAGE_SELECT_TYPE::dev2},
    {"test2_use_btn", "action_test2_use_btn", "view_test2_use_btn", BACKSTAGE_SELECT_TYPE::test2, "test2"},
    {"qat_use_btn", "action_qat_use_btn", "view_qat_use_btn", BACKSTAGE_SELECT_TYPE::qat},
    {"art_use_btn", "action_art_use_btn", "view_art_use_btn", BACKSTAGE_SELECT_TYPE::art},
};

// The submenu that says which environment the dev button enters, in the order of AMeauCtl::DEV_PLATFORM_TYPE.
struct DevPlatformButton {
  const char* label;
  const char* action;
  const char* view;
  BACKSTAGE_SELECT_TYPE value;
};

inline constexpr DevPlatformButton kDevPlatformButtons[] = {
    {"base", "action_base_btn", "view_base_btn", BACKSTAGE_SELECT_TYPE::dev},
    {"alpha", "action_alpha_btn", "view_alpha_btn", BACKSTAGE_SELECT_TYPE::alpha_dev},
    {"beta", "action_beta_btn", "view_beta_btn", BACKSTAGE_SELECT_TYPE::beta_dev},
    {"gamma", "action_gamma_btn", "view_gamma_btn", BACKSTAGE_SELECT_TYPE::gamma_dev},
};

// A check box whose action inverts a switch of Const.
struct SwitchBox {
  const char* node;
  const char* action;
  bool* value;
  const char* storedKey = nullptr;  // in the preferences; without one it lasts for this run
  bool isOnInEditor = false;        // without a stored value: on in the editor, else off
};

inline constexpr SwitchBox kSwitchBoxes[] = {
    {"show_doc_id_checkbox", "action_show_doc_id_checkbox", &Const::ShowDocId, "offline:show_doc_id_checkbox"},
    {"show_icon_id_checkbox", "action_show_icon_id_checkbox", &Const::ShowIconId},
    {"show_cmp_checkbox", "action_show_cmp_checkbox", &Const::ForceShowCmp},
    {"track_coroutine_checkbox", "action_track_coroutine_checkbox", &Const::TrackCoroutine, "track_coroutine", true},
};

// The boxes that force a device tier. DeviceManager::SetFakeDeviceLevel applies the value.
struct DeviceTierBox {
  const char* node;
  const char* action;
  const char* view;
  int32_t value;
};

inline constexpr const char* kDeviceTierKey = "offline:device_type_debug_checkbox";
inline constexpr DeviceTierBox kDeviceTierBoxes[] = {
    {"device_auto_checkbox", "action_device_auto_checkbox", "view_device_auto_checkbox", -2},
    {"device_low_checkbox", "action_device_low_checkbox", "view_device_low_checkbox", 0},
    {"device_medium_checkbox", "action_device_medium_checkbox", "view_device_medium_checkbox", 1},
    {"device_high_checkbox", "action_device_high_checkbox", "view_device_high_checkbox", 2},
};

}  // namespace Startup
