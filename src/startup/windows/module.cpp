/*
 * Registers the startup windows' controllers and views, with their members under names given as
 * text. Each Describe states the base class and adds only what its own class brings, so the names
 * of a base serve the derived classes too. DescribeStartupWindows then adds the classes to the
 * registry. A renamed C++ member keeps its text name, but changing the text breaks whoever uses
 * it, such as a message that spells out an action.
 */
#include "startup/module.h"

#include "engine/render/Texture.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/TypeInfo.h"
#include "startup/windows/ErrorCtl.h"
#include "startup/windows/ErrorView.h"
#include "startup/windows/LogUtilCtl.h"
#include "startup/windows/PrivacyAsk.h"

using Engine::Pick;
using Engine::Table;
using Engine::TypeInfo;
using Engine::Value;

void BaseController::Describe(TypeInfo<BaseController>& type) {
  using C = BaseController;
  // The address of an overloaded method is ambiguous, so Pick states the signature of each
  // AddParam, and both go under one name. The actions are virtual, and a pointer to a virtual
  // method calls the override of the object's own class. That is why the derived controllers don't
  // list action_open or action_close again.
  type.Base<Component>()
      .Field<&C::ACTION_SYSTEM>("ACTION_SYSTEM")
      .Method<&C::action_execute>("action_execute")
      .Method<&C::action_init>("action_init")
      .Method<&C::action_uninit>("action_uninit")
      .Method<&C::action_open>("action_open")
      .Method<&C::action_close>("action_close")
      .Method<&C::RenderView>("RenderView")
      .Method<&C::PreRenderView>("PreRenderView")
      .Method<&C::RenderBase>("RenderBase")
      .Method<Pick<void(const Table&, std::string_view, const Value&)>(&C::AddParam)>("AddParam")
      .Method<Pick<void(const std::string&, std::string_view, const Value&)>(&C::AddParam)>("AddParam")
      .Method<&C::SetParam>("SetParam")
      .Method<&C::ClearParam>("ClearParam");
}

void BaseView::Describe(TypeInfo<BaseView>& type) {
  using V = BaseView;
  // The view methods are registered once, here, and reach the overrides of the derived views in
  // the same way.
  type.Base<Component>()
      .State<&V::m_param>("m_param")
      .Method<&V::view_init>("view_init")
      .Method<&V::view_uninit>("view_uninit")
      .Method<&V::view_open>("view_open")
      .Method<&V::view_close>("view_close")
      .Method<&V::AddParam>("AddParam")
      .Method<&V::ClearParam>("ClearParam")
      .Method<&V::SetParam>("SetParam");
}

void WindowBaseCtl::Describe(TypeInfo<WindowBaseCtl>& type) {
  using C = WindowBaseCtl;
  // A text name needn't be that of the method: "action_gem_btn" leads to RenderOnly, and two
  // advertisement actions share Ignore, which returns without doing anything.
  type.Base<BaseController>()
      .State<&C::m_cur_plugin>("m_cur_plugin")
      .Method<&C::RenderOnly>("action_gem_btn")
      .Method<&C::action_refresh_adv_window>("action_refresh_adv_window")
      .Method<&C::Ignore>("action_adv_click_btn")
      .Method<&C::Ignore>("action__d_adv_item");
}

void WindowBaseView::Describe(TypeInfo<WindowBaseView>& type) {
  using V = WindowBaseView;
  // TEXTURE_PATH is static and goes in as a Field, while the members that each view has for itself
  // go in as State. m_window_depth is known as "window_depth", without its prefix.
  type.Base<BaseView>()
      .Field<&V::TEXTURE_PATH>("TEXTURE_PATH")
      .State<&V::m_window_depth>("window_depth")
      .State<&V::m_camera_obj>("m_camera_obj")
      .State<&V::m_gem_tran_list>("m_gem_tran_list")
      .State<&V::m_item_path>("m_item_path")
      .Method<&V::view_set_adv_info>("view_set_adv_info")
      .Method<&V::view_gem_btn>("view_gem_btn")
      .Method<&V::view_refresh_adv_window>("view_refresh_adv_window")
      .Method<&V::SetCamera>("SetCamera")
      .Method<&V::SetAdvItemValue>("SetAdvItemValue")
      .Method<&V::TotalNodeCount>("TotalNodeCount")
      .Method<&V::SetBackground>("SetBackground")
      .Method<&V::SetFrameFrontBg>("SetFrameFrontBg")
      .Method<&V::AddSlide>("AddSlide")
      .Method<&V::TransformSPToTex>("TransformSPToTex")
      .Method<&V::SetTexture>("SetTexture")
      .Method<&V::LoadTexture>("LoadTexture")
      .Method<&V::SetGems>("SetGems");
}

void ErrorCtl::Describe(TypeInfo<ErrorCtl>& type) {
  using C = ErrorCtl;
  // The names of WindowBaseCtl, and through it those of BaseController, come with the base. A new
  // button of the dialog needs its action added to this list.
  type.Base<WindowBaseCtl>()
      .Method<&C::Init>("Init")
      .Method<&C::action_handle_disk_full>("action_handle_disk_full")
      .Method<&C::action_disk_full_call_back>("action_disk_full_call_back")
      .Method<&C::action_close_btn>("action_close_btn")
      .Method<&C::action_center_btn>("action_center_btn")
      .Method<&C::action_left_btn>("action_left_btn")
      .Method<&C::action_right_btn>("action_right_btn")
      .Method<&C::action_err_reload>("action_err_reload")
      .Method<&C::CloseWindow>("CloseWindow");
}

void ErrorView::Describe(TypeInfo<ErrorView>& type) {
  // ErrorView only overrides methods that its bases have registered, so it has no names to add.
  type.Base<WindowBaseView>();
}

void PrivacyAskCtl::Describe(TypeInfo<PrivacyAskCtl>& type) {
  type.Base<WindowBaseCtl>().Method<&PrivacyAskCtl::action_agree_tracking_btn>("action_agree_tracking_btn");
}

void PrivacyAskView::Describe(TypeInfo<PrivacyAskView>& type) {
  type.Base<WindowBaseView>().Method<&PrivacyAskView::GetUserPrivacyString>("GetUserPrivacyString");
}

void LogUtilCtl::Describe(TypeInfo<LogUtilCtl>& type) {
  // It has no base, because both methods are static and no window belongs to them. The second name
  // is also spelled out in the link that Init registers, so the two have to change together.
  type.Method<&LogUtilCtl::Init>("Init").Method<&LogUtilCtl::action_send_operate_log>("action_send_operate_log");
}

void DescribeStartupWindows(Engine::ClassRegistry& registry) {
  // Each base is added ahead of the classes that name it as theirs. A new class belongs after its
  // base to keep this order.
  registry.Add<BaseController>();
  registry.Add<BaseView>();
  registry.Add<WindowBaseCtl>();
  registry.Add<WindowBaseView>();
  registry.Add<ErrorCtl>();
  registry.Add<ErrorView>();
  registry.Add<PrivacyAskCtl>();
  registry.Add<PrivacyAskView>();
  registry.Add<LogUtilCtl>();
}
