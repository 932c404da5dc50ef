/*
 * Registers the debug menu's controller and view under the names by which messages and render
 * steps find their methods. Single controls are listed by hand, while groups of like controls get
 * their names from the rows of the menu tables. A pressed control runs its "action_" method, and
 * rendering then looks for the "view_" method of otherwise the same name. Both names must
 * therefore be described, or the press ends without its view step.
 */
#include "startup/module.h"

#include <cstddef>
#include <utility>

#include "engine/kit/KitPlayTween.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/TypeInfo.h"
#include "startup/menu/AMeauCtl.h"
#include "startup/menu/AMeauView.h"

namespace {

// Calls `describe` with the index of each row as a template argument, because each row needs a method of its own.
template <class Row, size_t Count, class Describe>
void ForEachMenuRow(const Row (&rows)[Count], const Describe& describe) {
  // The fold runs through the rows in table order. Index is a compile-time constant, so it can
  // select a template instance, which a loop counter could not.
  [&]<size_t... Index>(std::index_sequence<Index...>) {
    (describe.template operator()<Index>(rows[Index]), ...);
  }
  (std::make_index_sequence<Count>());
}

}  // namespace

// HasAction lets a message start only names that begin with "action_". CheckAutoTest and
// DestroyAMenu are described too, but action_execute refuses them.
void AMeauCtl::Describe(Engine::TypeInfo<AMeauCtl>& type) {
  using C = AMeauCtl;
  type.Base<WindowBaseCtl>()
      .State<&C::m_show_select_meau>("m_show_select_meau")
      .State<&C::cur_type>("cur_type")
      .Method<&C::action_check_version>("action_check_version")
      .Method<&C::RenderOnly>("action_check_force_enter")
      .Method<&C::action_download_btn>("action_download_btn")
      .Method<&C::action_dev_platform_btn>("action_dev_platform_btn")
      .Method<&C::action_set_uid_btn>("action_set_uid_btn")
      .Method<&C::action_clear_uid_btn>("action_clear_uid_btn")
      .Method<&C::action_new_account_btn>("action_new_account_btn")
      .Method<&C::action_set_rate_btn>("action_set_rate_btn")
      .Method<&C::RenderOnly>("action_set_local_host_btn")
      .Method<&C::action_recording_results_btn>("action_recording_results_btn")
      .Method<&C::action_recording_perform_btn>("action_recording_perform_btn")
      .Method<&C::RenderOnly>("action_idfa_btn")
      .Method<&C::CheckAutoTest>("CheckAutoTest")
      .Method<&C::DestroyAMenu>("DestroyAMenu");

  // Pairs one handler with one table. With EnterEnvironment, row 1 becomes
  // ActionOfRow<&C::EnterEnvironment, 1> under the name "action_test_use_btn".
  const auto describeRows = [&]<auto Action>(const auto& rows) {
    ForEachMenuRow(rows, [&]<size_t Row>(const auto& row) { type.Method<&C::ActionOfRow<Action, Row>>(row.action); });
  };
  describeRows.operator()<&C::EnterEnvironment>(Startup::kEnvironmentButtons);
  describeRows.operator()<&C::ChooseDevPlatform>(Startup::kDevPlatformButtons);
  // These rows carry no view name, so no view step is registered for them below.
  describeRows.operator()<&C::InvertSwitch>(Startup::kSwitchBoxes);
  describeRows.operator()<&C::ForceDeviceTier>(Startup::kDeviceTierBoxes);
  // A plain loop is enough here, because RenderOnly derives the view step from the action's name
  // and needs no row index.
  for (const AMeauView::ToolBox& box : AMeauView::kToolBoxes) type.Method<&C::RenderOnly>(box.action);
}

void AMeauView::Describe(Engine::TypeInfo<AMeauView>& type) {
  using V = AMeauView;
  type.Base<WindowBaseView>()
      .Field<&V::_select_type>("_select_type")
      .Field<&V::m_play_tween>("m_play_tween")
      .Method<&V::view_check_version>("view_check_version")
      .Method<&V::view_check_force_enter>("view_check_force_enter")
      .Method<&V::view_dev_platform_btn>("view_dev_platform_btn")
      .Method<&V::view_set_uid_btn>("view_set_uid_btn")
      .Method<&V::view_clear_uid_btn>("view_clear_uid_btn")
      .Method<&V::view_new_account_btn>("view_new_account_btn")
      .Method<&V::view_idfa_btn>("view_idfa_btn")
      .Method<&V::view_set_local_host_btn>("view_set_local_host_btn")
      .Method<&V::set_dev_type>("set_dev_type")
      .Method<&V::SetProfileInfo>("SetProfileInfo")
      .Method<&V::SetDeviceTypeDebugCheckBox>("SetDeviceTypeDebugCheckBox")
      .Method<&V::SetShowProfileReport>("SetShowProfileReport")
      .Method<&V::SetShowFPS>("SetShowFPS")
      .Method<&V::SetShowLuaMemory>("SetShowLuaMemory")
      .Method<&V::SetShowNetStatus>("SetShowNetStatus")
      .Method<&V::SetSDKDebugStatus>("SetSDKDebugStatus");

  // The row is fixed in the method itself: "view_dev_use_btn" is RecordEnvironment<0>, which
  // stores dev.
  ForEachMenuRow(Startup::kEnvironmentButtons,
                 [&]<size_t Row>(const auto& row) { type.Method<&V::RecordEnvironment<Row>>(row.view); });
  // The index must come from kToolBoxes, since ApplyToolBox reads the same row again: row 1 reads
  // "bottom/fps_checkbox" and passes its state to SetShowFPS.
  ForEachMenuRow(kToolBoxes, [&]<size_t Row>(const auto& row) { type.Method<&V::ApplyToolBox<Row>>(row.view); });
  // One method serves all the names of this table, so no instance for each row is needed. The same
  // holds for the device tiers, whose step ignores its argument.
  for (const auto& button : Startup::kDevPlatformButtons) type.Method<&V::set_dev_type>(button.view);
  for (const auto& box : Startup::kDeviceTierBoxes) type.Method<&V::ShowDeviceTier>(box.view);
}

void DescribeDebugMenu(Engine::ClassRegistry& registry) {
  registry.Add<AMeauCtl>();
  registry.Add<AMeauCtl::DEV_PLATFORM_TYPE>();
  registry.Add<AMeauView>();
}
