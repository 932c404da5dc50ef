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
      // Stores the account that the next login takes. The password is given plain; only its digest is stored.
      .Method<[](std::string_view email, std::string_view password) {
        AccountUtil::ModifyAccountField(email, password, true);
      }>("ModifyAccountField")
      .Method<&AccountUtil::ModifyLoginFlag>("ModifyLoginFlag")
      .Method<&AccountUtil::ModifyNewAccountSystem>("ModifyNewAccountSystem")
      .Method<&AccountUtil::ModifyGameLoginWay>("ModifyGameLoginWay")
      .Method<&AccountUtil::ClearLoadingGameLoginWay>("ClearLoadingGameLoginWay")
      .Method<&AccountUtil::ClearUid>("ClearUid");

  // Changes one of the game's stored settings, by its key.
  type.Method<[](std::string_view key, int32_t value) { ConfigUtil::ModifyField(key, value); }>("ModifyField")
      // Changes one of the game's stored settings, by its key.
      .Method<[](std::string_view key, std::string_view value) {
        ConfigUtil::ModifyField(key, JSONObject::StringJson(value));
      }>("ModifyField");

  // Tells the next login the server and the province of a new account; the province comes last. `isNew` is only kept.
  type.Method<&SetNewAccountInfo>("SetNewAccountInfo")
      // Tells the next login whether it begins a new game.
      .Method<&Set<&AccountLoginModel::m_is_new_game>>("SetAccountNewGame")
      // Tells the next login whether the player has signed in with e-mail and password.
      .Method<&Set<&AccountLoginModel::m_is_password_login>>("SetAccountPasswordLogin")
      // The number of the account that the next login takes.
      .Method<&Set<&AccountLoginModel::m_acc_uid>>("SetAccUid")
      // Says that the login and the first screen are ready. The loading screen stays until a script calls this.
      .Method<[] { LoginModel::IsFinishedLogin = true; }>("UpdateIsFinishedLogin");

  // The language of customer support.
  type.Method<[](const std::string& language) { Engine::Support::Current().setLanguage(language); }>(
          "UpdateAIHelpSupportLanguage")
      // Opens the test screen of the service that picks advertisements.
      .Method<[] { Engine::AdMediation::Current().showDebugger(); }>("OpenAdMediationDebugger");

  // Has no effect: only iOS counts installations so.
  type.Method<[](int32_t value) { ExportFunction::SkAdUpdateConversionValue(value, {}); }>("SkAdUpdateConversionValue")
      // Always false: this device has no such setting.
      .Method<[] { return false; }>("EnabledNotification")
      // Has no effect: only iOS asks for ratings so.
      .Method<[] {}>("OpenIosRating");
}
