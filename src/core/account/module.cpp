/*
 * Registers the account classes by name with the engine's type registry, through which scripts
 * reach them. Each Describe lists what one class offers, and DescribeAccount adds the classes to
 * the registry. The functions and fields are template arguments, so a removed member fails to
 * compile, whereas a changed text in quotes compiles and breaks only the scripts that use it.
 */
#include "core/module.h"
#include "core/account/AccountLoginModel.h"
#include "core/account/AccountUtil.h"
#include "core/account/Coord.h"
#include "core/account/LoginModel.h"
#include "core/account/StatModel.h"
#include "core/account/UrlReplaceModel.h"
#include "core/account/UtilUserData.h"
#include "engine/values/Fields.h"

void AccountUtil::Describe(Engine::TypeInfo<AccountUtil>& type) {
  // Values read like fields are registered as properties, the Get... functions as methods that
  // scripts must call. HaveAccount is a method too, though it takes no argument.
  type.Property<&AccountEmail>("AccountEmail")
      .Property<&AccountPassword>("AccountPassword")
      .Property<&AccountRid>("AccountRid")
      .Property<&AccountId>("AccountId")
      .Property<&AccointRegistTime>("AccointRegistTime")
      .Property<&AccountType>("AccountType")
      .Property<&LoginFlag>("LoginFlag")
      .Property<&IsAccountReplace>("IsAccountReplace")
      .Method<&GetAccountReplace>("GetAccountReplace")
      .Method<&GetAccountEmail>("GetAccountEmail")
      .Method<&GetAccountPassword>("GetAccountPassword")
      .Method<&GetAccountRid>("GetAccountRid")
      .Method<&GetAccountId>("GetAccountId")
      .Method<&GetAccountRegistTime>("GetAccountRegistTime")
      .Method<&GetAccountType>("GetAccountType")
      .Method<&GetLoginFlag>("GetLoginFlag")
      .Method<&HaveAccount>("HaveAccount")
      .Method<&UpdateAccount>("UpdateAccount")
      .Method<&ClearAccount>("ClearAccount")
      .Method<&ReplaceAccount>("ReplaceAccount")
      .Method<&ModifyAccountField>("ModifyAccountField")
      .Method<&ModifyAccountReplaceField>("ModifyAccountReplaceField")
      .Method<&ModifyLoginFlag>("ModifyLoginFlag")
      .Method<&ModifyNewAccountSystem>("ModifyNewAccountSystem")
      .Method<&ModifyGameLoginWay>("ModifyGameLoginWay")
      .Method<&ClearGameLoginWay>("ClearGameLoginWay")
      .Method<&ClearLoadingGameLoginWay>("ClearLoadingGameLoginWay")
      .Method<&ClearUid>("ClearUid");
}

void AccountLoginModel::Describe(Engine::TypeInfo<AccountLoginModel>& type) {
  // The names given here differ from those of the members: m_is_new_game goes by "AccountNewGame".
  // m_is_password_login has two names for one variable, so a value written under either is read
  // under both.
  type.Field<&m_is_new_game>("AccountNewGame")
      .Field<&m_is_new_accout>("IsNewAccount")
      .Field<&m_is_password_login>("AccountPasswordLogin")
      .Field<&m_is_password_login>("IsPasswordLogin")
      .Field<&m_acc_uid>("AccUid")
      .Field<&m_new_account_sid>("NewAccountSid")
      .Field<&m_new_account_pid>("NewAccountPid")
      .Method<&Init>("Init")
      .Method<&ParseAccountRid>("ParseAccountRid");
  using A = AccountLoginModel;
  // The same six members are described once more, this time without names of their own. A new
  // field that scripts should reach in both ways has to be entered in both lists.
  Engine::DescribeFields<&A::m_is_new_game, &A::m_is_new_accout, &A::m_is_password_login, &A::m_acc_uid,
                         &A::m_new_account_sid, &A::m_new_account_pid>(type);
}

void UtilUserData::Describe(Engine::TypeInfo<UtilUserData>& type) {
  using U = UtilUserData;
  // These public fields are plain variables, so a script's write changes the value directly, with
  // no setter in between.
  Engine::DescribeFields<&U::ip, &U::placement, &U::can_init_audience_network, &U::can_init_google_ad, &U::LoginTime,
                         &U::RaidId, &U::ChatScene, &U::ExtraInfo, &U::SoctetIp>(type);
  // The private numbers are reached through these methods only. NumberOnServer and PlayerBehind
  // aren't listed, so they remain for C++ callers.
  type.Method<&Init>("Init")
      .Method<&SwitchServer>("SwitchServer")
      .Method<&GetServerId>("GetServerId")
      .Method<&SwitchKindom>("SwitchKindom")
      .Method<&GetKindomId>("GetKindomId")
      .Method<&SetCurScene>("SetCurScene")
      .Method<&GetCurScene>("GetCurScene")
      .Method<&SetAllianceId>("SetAllianceId")
      .Method<&GetAllianceId>("GetAllianceId")
      .Method<&SetUserId>("SetUserId")
      .Method<&GetUserId>("GetUserId")
      .Method<&SetAd>("SetAd")
      .Method<&HasAd>("HasAd");
}

void LoginModel::Describe(Engine::TypeInfo<LoginModel>& type) {
  Engine::DescribeFields<&LoginModel::IsFinishedLogin>(type);
  // Inside this class the name means the static method, not the free function of the same name. A
  // function pointer carries no default arguments, so the -1 of the header is repeated in
  // Defaults, right behind its method; the two must be changed together.
  type.Method<&GetCurLanguageString>("GetCurLanguageString")
      .Defaults(-1)
      .Method<&GetCurDocName>("GetCurDocName")
      .Method<&GetCurSubDocName>("GetCurSubDocName")
      .Method<&GetLangId>("GetLangId")
      .Method<&GetLoginAccountJson>("GetLoginAccountJson")
      .Method<&GetAccountErrJson>("GetAccountErrJson")
      .Method<&GetLoginAccountLabel>("GetLoginAccountLabel")
      .Method<&GetAccountErrLabel>("GetAccountErrLabel")
      .Method<&IsNewInstallAccount>("IsNewInstallAccount");
}

void StatModel::Describe(Engine::TypeInfo<StatModel>& type) {
  // The three measured values are private and aren't described as fields: scripts set them here
  // and get back only the computed total.
  type.Method<&SetLoadBeginTime>("SetLoadBeginTime")
      .Method<&SetLoadEndTime>("SetLoadEndTime")
      .Method<&SetValidLoad>("SetValidLoad")
      .Method<&GetLoadTotalTime>("GetLoadTotalTime");
}

void UrlReplaceModel::Describe(Engine::TypeInfo<UrlReplaceModel>& type) {
  Engine::DescribeFields<&UrlReplaceModel::BACKSTAGE_SELECT>(type);
  type.Field<&UrlReplaceModel::GivenAddress>("GivenAddress").Hidden();
  // MoveAddress isn't listed, so only C++ code can name a moved server, while scripts can have the
  // address chosen again.
  type.Method<&StartReplaceUrl>("StartReplaceUrl");
}

void Coord::Describe(Engine::TypeInfo<Coord>& type) {
  // Scripts can make a position from two numbers or as a copy of another one.
  type.Constructor<int32_t, int32_t>().Constructor<Coord>();
  Engine::DescribeFields<&Coord::m_x, &Coord::m_y>(type);
}

void DescribeAccount(Engine::ClassRegistry& registry) {
  registry.Add<AccountUtil>();
  registry.Add<AccountLoginModel>();
  registry.Add<UtilUserData>();
  registry.Add<LoginModel>();
  registry.Add<StatModel>();
  registry.Add<UrlReplaceModel>();
  // The enum is the type of the BACKSTAGE_SELECT field above and is registered in its own right.
  registry.Add<BACKSTAGE_SELECT_TYPE>();
  registry.Add<Coord>();
}
