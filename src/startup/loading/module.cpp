/*
 * Registers the loading controller and its view with the engine's class registry, giving their
 * members text names. Each Describe binds member pointers to strings, and DescribeLoading adds
 * both classes. The compiler checks the pointers but not the strings, so a renamed member keeps
 * its old registered name until the string is changed too.
 */
#include "startup/module.h"

#include "engine/content/Asset.h"
#include "engine/kit/KitPlayTween.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/TypeInfo.h"
#include "startup/loading/LoadingCtl.h"
#include "startup/loading/LoadingView.h"

void LoadingCtl::Describe(Engine::TypeInfo<LoadingCtl>& type) {
  using C = LoadingCtl;
  type.Base<WindowBaseCtl>()
      .Field<&C::m_load_finish>("m_load_finish")
      .Field<&C::m_download_finish>("m_download_finish")
      .Field<&C::TIME_LIMIT>("TIME_LIMIT")
      .Field<&C::stage_1_rate>("stage_1_rate")
      .Field<&C::stage_2_rate>("stage_2_rate")
      .Field<&C::stage_3_rate>("stage_3_rate")
      .Field<&C::stage_4_rate>("stage_4_rate")
      .Field<&C::stage_5_rate>("stage_5_rate")
      .Field<&C::stage_6_rate>("stage_6_rate")
      .Field<&C::ProgressSpeed>("ProgressSpeed")
      .State<&C::m_is_animation_finish>("m_is_animation_finish")
      .State<&C::_idfaRequestFinish>("_idfaRequestFinish");

  type.Method<&C::action_check_progress>("action_check_progress")
      .Method<&C::action_error_commit>("action_error_commit")
      .Method<&C::action_force_update_call_back>("action_force_update_call_back")
      .Method<&C::action_force_update_new_call_back>("action_force_update_new_call_back")
      .Method<&C::action_sub_force_update_call_back>("action_sub_force_update_call_back")
      .Method<&C::action_anim_event>("action_anim_event");

  // Each name must stand for a single function: with a second overload, `&C::Init` would be
  // ambiguous as a template argument.
  type.Method<&C::Init>("Init")
      .Method<&C::LoadMainScenFinish>("LoadMainScenFinish")
      .Method<&C::SetCrashInfo>("SetCrashInfo")
      .Method<&C::SetErrorWindow>("SetErrorWindow")
      .Method<&C::CheckIpAvailable>("CheckIpAvailable")
      .Method<&C::WaitProgress>("WaitProgress")
      .Method<&C::InitConfig>("InitConfig")
      .Method<&C::LoadConfigByAB>("LoadConfigByAB")
      .Method<&C::InitFightGame>("InitFightGame")
      .Method<&C::DestroyLogin>("DestroyLogin")
      .Method<&C::LoadingLog>("LoadingLog")
      .Method<&C::IdfaShowAndMaxInit>("IdfaShowAndMaxInit")
      .Method<&C::OpenPrivacyAlert>("OpenPrivacyAlert")
      .Method<&C::OpenPrivacyWindow>("OpenPrivacyWindow");
}

// play_tween and _progressUpdateInterval are private and can be named here because Describe is
// itself a member. s_ProgressValue, GetLoginLoadingJson and GetRandomLoginLoadingDesc are static,
// so theirs are plain pointers that need no LoadingView object.
void LoadingView::Describe(Engine::TypeInfo<LoadingView>& type) {
  using V = LoadingView;
  type.Base<WindowBaseView>()
      .Field<&V::s_ProgressValue>("s_ProgressValue")
      .State<&V::play_tween>("play_tween")
      .State<&V::_progressUpdateInterval>("_progressUpdateInterval")
      .Method<&V::view_check_progress>("view_check_progress")
      .Method<&V::SetProgress>("SetProgress")
      .Method<&V::SetUpdateAssetInfo>("SetUpdateAssetInfo")
      .Method<&V::GetLoginLoadingJson>("GetLoginLoadingJson")
      .Method<&V::GetRandomLoginLoadingDesc>("GetRandomLoginLoadingDesc")
      .Method<&V::LoadProgressTrailEffect>("LoadProgressTrailEffect")
      .Method<&V::PlayLogoEffect>("PlayLogoEffect")
      .Method<&V::PlayLoadingEffect>("PlayLoadingEffect")
      .Method<&V::SetLogoTexture>("SetLogoTexture")
      .Method<&V::LoadFromResourcesFolder>("LoadFromResourcesFolder");
}

// A Describe only fills in the type it is handed, so a class also needs its line here to reach the
// registry.
void DescribeLoading(Engine::ClassRegistry& registry) {
  registry.Add<LoadingCtl>();
  registry.Add<LoadingView>();
}
