/*
 * Makes the settings types known to the engine's class registry. The Describe functions enter
 * fields, properties and methods into a type's description, and DescribeSettings adds the types
 * themselves. The lists are kept by hand: a member added to one of the classes described here also
 * needs its entry here.
 */
#include "core/module.h"
#include "core/settings/ConfigUtil.h"
#include "core/settings/Const.h"
#include "core/settings/ConstPropety.h"
#include "core/settings/ERR_CODE.h"
#include "engine/values/Fields.h"

// Their numbers lie far apart.
void Describe(Engine::EnumDescription<ERR_CODE>& type) {
  // The strings repeat the enumerators letter for letter. The compiler doesn't compare the two, so
  // renaming one means changing both.
  type.Name(ERR_CODE::NET_ERROR, "NET_ERROR")
      .Name(ERR_CODE::DISK_OVERLOAD, "DISK_OVERLOAD")
      .Name(ERR_CODE::APPLE_NOT_INIT, "APPLE_NOT_INIT")
      .Name(ERR_CODE::APPLE_PURCHASE_FAIL, "APPLE_PURCHASE_FAIL")
      .Name(ERR_CODE::SERVER_PURCHASE_FAIL, "SERVER_PURCHASE_FAIL")
      .Name(ERR_CODE::APPLE_PURCHASE_CANCEL, "APPLE_PURCHASE_CANCEL")
      .Name(ERR_CODE::EXIST_UNFINISHED_PURCHASE, "EXIST_UNFINISHED_PURCHASE");
}

void Const::Describe(Engine::TypeInfo<Const>& type) {
  using C = Const;
  // The members are static, so these are ordinary pointers to the one shared value and need no
  // object. Those to constexpr members, such as REQUEST_TIME_OUT and MAX_DEPTH, point to const and
  // allow no writing.
  Engine::DescribeFields<
      &C::IS_VERSION_NEW, &C::IS_RELEASE, &C::WITH_ENCRYPT, &C::LOG_CLOSE, &C::WRITE_PROTOCOL, &C::IS_ASSETS_RELEASE,
      &C::IS_EDITOR_ASSETS, &C::useEditorBundle, &C::IS_RES_VIEW, &C::IS_EDITOR_LUA, &C::SHOW_LUA_LOG,
      &C::THROW_CATCHED_EXCEPTION, &C::IS_LOCAL_ICON, &C::IS_LOCAL_DOC, &C::NEED_DAYNIGHT, &C::GAME_START,
      &C::IS_IN_GAME, &C::AStarPathWeightValue, &C::AStarUseLineCheck, &C::IS_DOWNLOAD_FINISH, &C::APP_ID,
      &C::APP_STORE_ID, &C::CLIENT_VERSION, &C::NET_SELECTION_OPEN, &C::GET_PARAM_LENGTH, &C::META_VERSION,
      &C::FrameRate, &C::IsSetFrameRateManually, &C::RELOAD_INTERVAL, &C::REQUEST_TIME_OUT, &C::INIT_REQUEST_OVER,
      &C::s_server_url, &C::m_rank_url, &C::s_static_url, &C::s_iap_url, &C::s_chat_url, &C::s_translator_url,
      &C::s_init_host, &C::s_blog_url, &C::s_init_port, &C::IAP_PURCHASE_RECORD_FILE,
      &C::LAST_FAILED_IAP_PURCHASE_RECORD_FILE, &C::AWAITING_CONFIRM_IAP_PURCHASE_RECORD_FILE,
      &C::IAP_SPECIAL_PRODUCT_ID, &C::IAP_SPECIAL_RECHARGE_TYPE, &C::MAIL_NUM_PER_PAGE, &C::LAYER_BASIC,
      &C::GAME_INIT_FINISH, &C::IS_IPAD, &C::EDITOR_BG_IAP, &C::ShowDocId, &C::ForceShowCmp, &C::LoadingTimes,
      &C::ShowIconId, &C::SDK_DEBUG, &C::TrackCoroutine, &C::DEVICE_TYPE_DEBUG, &C::MAX_DEPTH, &C::TagToDestroyed,
      &C::PROFILE_REPORT, &C::SUPPORT_EMAIL_ADDRESS, &C::IsLocalHostDebugModel, &C::s_local_debug_host,
      &C::s_local_debug_port, &C::S_BUGLY_APP_ID, &C::S_BUILD_VERSION_TIME, &C::BetaHasRegist, &C::PackType,
      &C::isBVersion>(type);
  // These two are functions but are entered as properties. The fields S_BUGLY_APP_ID and
  // S_BUILD_VERSION_TIME above are entered as well, and stay empty or 0 until the matching
  // function has run once.
  type.Property<&BUGLY_APP_ID>("BUGLY_APP_ID")
      .Property<&BUILD_VERSION_TIME>("BUILD_VERSION_TIME")
      .Method<&SetContent>("SetContent")
      .Method<&SetBoolValue>("SetBoolValue")
      .Method<&InitFrameRate>("InitFrameRate")
      .Method<&SetAppID>("SetAppID")
      .Method<&SetPackType>("SetPackType")
      .Method<&IsEnableABTest>("IsEnableABTest")
      .Method<&IsBVersion>("IsBVersion");
}

void ConstPropety::Describe(Engine::TypeInfo<ConstPropety>& type) {
  using C = ConstPropety;
  // Unlike the pointers for Const, these are pointers to members: each value belongs to one
  // component, and reading it takes an instance.
  Engine::DescribeFields<&C::IS_RELEASE, &C::LOG_CLOSE, &C::WRITE_PROTOCOL, &C::IS_ASSETS_RELEASE, &C::IS_EDITOR_ASSETS,
                         &C::IS_EDITOR_LUA, &C::IS_RES_VIEW, &C::IS_LOCAL_ICON, &C::IS_LOCAL_DOC, &C::IS_IPAD,
                         &C::EDITOR_BG_IAP, &C::META_VERSION, &C::NEED_DAYNIGHT>(type);
}

void ConfigUtil::Describe(Engine::TypeInfo<ConfigUtil>& type) {
  // ModifyField has two overloads, one for a ConfigType and one for a string, so its bare address
  // would be ambiguous. Engine::Pick selects each by its signature, and both are entered under the
  // same name.
  type.Method<&Init>("Init")
      .Method<&DeleteFile>("DeleteFile")
      .Method<&GetField>("GetField")
      .Method<&GetIntField>("GetIntField")
      .Method<&GetLongField>("GetLongField")
      .Method<&GetFloatField>("GetFloatField")
      .Method<&GetStringField>("GetStringField")
      .Method<&GetBoolField>("GetBoolField")
      .Method<&HasField>("HasField")
      .Method<Engine::Pick<void(ConfigType, const JSONObject&)>(&ModifyField)>("ModifyField")
      .Method<Engine::Pick<void(std::string_view, const JSONObject&)>(&ModifyField)>("ModifyField")
      .Method<&ResetUserConfig>("ResetUserConfig")
      .Method<&SetMetaVersion>("SetMetaVersion")
      .Method<&GetMetaVersion>("GetMetaVersion")
      .Method<&GetConfigFullPath>("GetConfigFullPath")
      .Method<&GetConfigKey>("GetConfigKey")
      .Method<&GetDefaultField>("GetDefaultField")
      .Method<&HasConfigFile>("HasConfigFile");
}

// Enums are added in the same way as classes. ConfigType goes in along with ConfigUtil because one
// overload of ModifyField takes it as an argument.
void DescribeSettings(Engine::ClassRegistry& registry) {
  registry.Add<Const>();
  registry.Add<TEST_PACKAGE_TYPE>();
  registry.Add<ERR_CODE>();
  registry.Add<ConstPropety>();
  registry.Add<ConfigUtil>();
  registry.Add<ConfigType>();
}
