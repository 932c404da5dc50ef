#include "core/account/AccountLoginModel.h"
#include "core/account/AccountUtil.h"
#include "core/account/LoginModel.h"
#include "core/device/ExportFunction.h"
#include "core/settings/ConfigUtil.h"
#include "engine/phone/AdMediation.h"
#include "engine/phone/Support.h"
#include "engine/values/TypeInfo.h"
#include "scripting/MVUtil.h"

namespace {

void SetNewAccountInfo(bool isNew, int32_t serverId, int32_t playerId) {
  AccountLoginModel::m_is_new_accout = isNew;
  AccountLoginModel::m_new_account_sid = serverId;
  AccountLoginModel::m_new_account_pid = playerId;
}

template <auto Place>
void Set(std::remove_pointer_t<decltype(Place)> value) {
  *Place = value;
}

}  // namespace

void MVUtil::DescribeAccount(Engine::TypeInfo<MVUtil>& type) {
  type.Method<&AccountUtil::UpdateAccount>("UpdateAccount")
      .Method<[](std::string_view email, std::string_view password) {
        AccountUtil::ModifyAccountField(email, password, true);
      }>("ModifyAccountField")
      .Method<&AccountUtil::ModifyLoginFlag>("ModifyLoginFlag")
      .Method<&AccountUtil::ModifyNewAccountSystem>("ModifyNewAccountSystem")
      .Method<&AccountUtil::ModifyGameLoginWay>("ModifyGameLoginWay")
      .Method<&AccountUtil::ClearLoadingGameLoginWay>("ClearLoadingGameLoginWay")
      .Method<&AccountUtil::ClearUid>("ClearUid");

  type.Method<[](std::string_view key, int32_t value) { ConfigUtil::ModifyField(key, value); }>("ModifyField")
      .Method<[](std::string_view key, std::string_view value) {
        ConfigUtil::ModifyField(key, JSONObject::StringJson(value));
      }>("ModifyField");

  type.Method<&SetNewAccountInfo>("SetNewAccountInfo")
      .Method<&Set<&AccountLoginModel::m_is_new_game>>("SetAccountNewGame")
      .Method<&Set<&AccountLoginModel::m_is_password_login>>("SetAccountPasswordLogin")
      .Method<&Set<&AccountLoginModel::m_acc_uid>>("SetAccUid")
      .Method<[] { LoginModel::IsFinishedLogin = true; }>("UpdateIsFinishedLogin");

  type.Method<[](const std::string& language) { Engine::Support::Current().setLanguage(language); }>(
          "UpdateAIHelpSupportLanguage")
      .Method<[] { Engine::AdMediation::Current().showDebugger(); }>("OpenAdMediationDebugger");

  // What only another system's build would do.
  type.Method<[](int32_t value) { ExportFunction::SkAdUpdateConversionValue(value, {}); }>("SkAdUpdateConversionValue")
      .Method<[] { return false; }>("EnabledNotification")
      .Method<[] {}>("OpenIosRating");
}
