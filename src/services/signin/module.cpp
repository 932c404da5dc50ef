/*
 * Describes the sign-in classes to the engine's type registry, so that they can be used by name.
 * Each Describe lists the members that its class offers, and DescribeSignIn, at the end, registers
 * the types. Derived classes name their base and list just what they add. A new member therefore
 * needs an entry in its class's Describe, and a new type needs a line in DescribeSignIn too.
 */
#include "services/module.h"

#include "engine/values/Fields.h"
#include "services/signin/AppleLogin.h"
#include "services/signin/CGameCenter.h"
#include "services/signin/FacebookLogin.h"
#include "services/signin/GameCenterLogin.h"
#include "services/signin/GoogleLogin.h"
#include "services/signin/LoginManager.h"
#include "services/signin/LoginUtils.h"

namespace MVLoginService {

using Engine::DescribeFields;

void AuthInfo::Describe(Engine::TypeInfo<AuthInfo>& type) {
  DescribeFields<&AuthInfo::userId, &AuthInfo::displayName, &AuthInfo::type>(type.Constructor<>());
}

void LoginResult::Describe(Engine::TypeInfo<LoginResult>& type) {
  // No constructor is offered here, unlike for the providers' own results, which derive from this
  // type.
  DescribeFields<&LoginResult::userId, &LoginResult::displayName>(type);
}

void LoginProvider::Describe(Engine::TypeInfo<LoginProvider>& type) {
  // These point to virtual methods, so a call through them reaches the provider's override. That
  // is why the derived classes don't list Init, Login and Logout again.
  type.Method<&LoginProvider::Init>("Init")
      .Method<&LoginProvider::Login>("Login")
      .Method<&LoginProvider::Logout>("Logout")
      .Method<&LoginProvider::Update>("Update");
}

void GoogleLogin::Result::Describe(Engine::TypeInfo<Result>& type) {
  // userId and displayName come with the base, so just the tokens are listed.
  DescribeFields<&Result::idToken, &Result::accessToken>(type.Base<LoginResult>().Constructor<>());
}

void GoogleLogin::Describe(Engine::TypeInfo<GoogleLogin>& type) {
  // EmailGetCallback is static: one hook serves every GoogleLogin object, whichever of them signs
  // in.
  type.Base<LoginProvider>()
      .Constructor<>()
      .State<&EmailGetCallback>("EmailGetCallback")
      .Method<&GoogleLogin::BindConfiguration>("BindConfiguration")
      .Method<&GoogleLogin::RunOnMainThread>("RunOnMainThread");
}

void FacebookLogin::Result::Describe(Engine::TypeInfo<Result>& type) {
  DescribeFields<&Result::accessToken>(type.Base<LoginResult>().Constructor<>());
}

void FacebookLogin::FacebookUser::Describe(Engine::TypeInfo<FacebookUser>& type) {
  // ReadUserName fills this type from the graph's JSON, so the field must keep the key's name,
  // which is also what RequestUserName asks for in "fields".
  DescribeFields<&FacebookUser::name>(type);
}

void FacebookLogin::Describe(Engine::TypeInfo<FacebookLogin>& type) {
  type.Base<LoginProvider>()
      .Constructor<>()
      .Method<&FacebookLogin::FBInitCallback>("FBInitCallback")
      .Method<&FacebookLogin::RequestUserName>("RequestUserName");
}

void AppleLogin::Result::Describe(Engine::TypeInfo<Result>& type) {
  DescribeFields<&Result::rawNonce, &Result::idToken>(type.Base<LoginResult>().Constructor<>());
}

void AppleLogin::Describe(Engine::TypeInfo<AppleLogin>& type) {
  // IsSupported is AppleLogin's own here, not LoginManager's. It is named without its class, which
  // C++ allows for a static member; a pointer to an ordinary method needs the class name.
  type.Base<LoginProvider>()
      .Constructor<>()
      .State<&EmailGetCallback>("EmailGetCallback")
      .State<&AppleLogin::m_revokedCallback>("m_revokedCallback")
      .Hidden()
      .Method<&IsSupported>("IsSupported")
      .Method<&AppleLogin::SetAuthRevokedCallback>("SetAuthRevokedCallback")
      .Method<&AppleLogin::CheckCredentialRevoked>("CheckCredentialRevoked")
      .Method<&AppleLogin::OnCredentialsRevoked>("OnCredentialsRevoked")
      .Method<&AppleLogin::GetDisplayName>("GetDisplayName");
}

void GameCenterLogin::Result::Describe(Engine::TypeInfo<Result>& type) {
  // Adds no field to the base, but gives Game Center's result a type of its own that can be
  // constructed.
  type.Base<LoginResult>().Constructor<>();
}

void GameCenterLogin::Describe(Engine::TypeInfo<GameCenterLogin>& type) {
  type.Base<LoginProvider>().Constructor<>().Method<&GameCenterLogin::IsRightUserId>("IsRightUserId");
}

void LoginManager::Describe(Engine::TypeInfo<LoginManager>& type) {
  // The lambda turns the reference from instance() into a pointer. Reading either property creates
  // the manager if there is none yet, because inited() goes through instance() as well.
  type.Base<Engine::Component>()
      .Property<[] { return &instance(); }>("instance")
      .Property<&inited>("inited")
      .Method<&IsSupported>("IsSupported")
      .Method<&Init>("Init")
      .Method<&Login>("Login")
      .Method<&Logout>("Logout")
      .Method<&SetAuthRevokedCallback>("SetAuthRevokedCallback");
}

void LoginUtils::Describe(Engine::TypeInfo<LoginUtils>& type) {
  type.Method<&IsAndroid>("IsAndroid")
      .Method<&IsIOS>("IsIOS")
      .Method<&RandomString>("RandomString")
      .Method<&SHA256>("SHA256")
      .Method<&UrlEncode>("UrlEncode")
      .Method<&HttpGet>("HttpGet");
}

void LoginSettings::Describe(Engine::TypeInfo<LoginSettings>& type) {
  // Getter and setter form one property: reading gives the secret's id until a value is written,
  // and from then on that value.
  type.Property<&GoogleWebClientId, &SetGoogleWebClientId>("GoogleWebClientId");
}

}  // namespace MVLoginService

// Stands outside the namespace because CGameCenter is a global class.
void CGameCenter::Describe(Engine::TypeInfo<CGameCenter>& type) {
  // The property is reached as "m_leaderboard_id", though a getter and a setter serve it. Renaming
  // the C++ members leaves that name alone, but changing the string changes it for its users.
  type.Property<&LeaderboardId, &SetLeaderboardId>("m_leaderboard_id")
      .Method<&LogIn>("LogIn")
      .Method<&IsLogInDone>("IsLogInDone")
      .Method<&GetLocalUser>("GetLocalUser")
      .Method<&IsUserChanged>("IsUserChanged")
      .Method<&SetLastUser>("SetLastUser")
      .Method<&OpenLeaderBoard>("OpenLeaderBoard")
      .Method<&OpenAchievement>("OpenAchievement")
      .Method<&FinishAchievement>("FinishAchievement")
      .Method<&ReportScore>("ReportScore")
      .Method<&ResetAchiement>("ResetAchiement")
      .Method<&GameCenterCallBack>("GameCenterCallBack")
      .Method<&PrintAuthenticate>("PrintAuthenticate");
}

void DescribeSignIn(Engine::ClassRegistry& registry) {
  using namespace MVLoginService;
  // LoginResult and LoginProvider come ahead of the types that name them as their base; keep that
  // order when adding a provider.
  registry.Add<AuthType>();
  registry.Add<AuthError>();
  registry.Add<AuthInfo>();
  registry.Add<LoginResult>();
  registry.Add<LoginProvider>();
  registry.Add<GoogleLogin>();
  registry.Add<GoogleLogin::Result>();
  registry.Add<FacebookLogin>();
  registry.Add<FacebookLogin::Result>();
  registry.Add<FacebookLogin::FacebookUser>();
  registry.Add<AppleLogin>();
  registry.Add<AppleLogin::Result>();
  registry.Add<GameCenterLogin>();
  registry.Add<GameCenterLogin::Result>();
  registry.Add<LoginManager>();
  registry.Add<LoginUtils>();
  registry.Add<LoginSettings>();
  registry.Add<CGameCenter>();
}
