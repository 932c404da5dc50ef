/*
 * Creates the four providers and passes the scripts' calls on to them by AuthType. Init starts the
 * supported ones and gathers their answers into one; Login and Logout go straight to the provider
 * that Find returns. Answers go back through TellScript, which drops those whose script callback
 * is dead. The static methods share the state of the one instance.
 */
#include "services/signin/LoginManager.h"

#include "base/runtime/Debuger.h"
#include "engine/device/Application.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#include "engine/values/Format.h"
#include "engine/values/TypeInfo.h"
#include "services/signin/AppleLogin.h"
#include "services/signin/FacebookLogin.h"
#include "services/signin/GameCenterLogin.h"
#include "services/signin/GoogleLogin.h"

namespace MVLoginService {
namespace {

// The argument types are taken from the callback alone; type_identity_t keeps the arguments out of
// deduction, so they convert to what the callback expects.
template <class... Args>
void TellScript(const Engine::Callback<void(Args...)>& callback, std::type_identity_t<Args>... args) {
  if (callback.IsDead()) return Debuger::LogError("[LoginManager]Lua func has been disposed");
  callback(args...);
}

}  // namespace

LoginManager::LoginManager() {
  const auto apple = std::make_shared<AppleLogin>();
  // The callback is looked up when the event comes, so one set later is used. The constructor
  // itself mustn't call instance(), which is still waiting for it to end.
  apple->SetAuthRevokedCallback([](AuthType type) { TellScript(instance().m_revokedCallback, type); });
  m_providers = {std::make_shared<GoogleLogin>(), std::make_shared<FacebookLogin>(), apple,
                 std::make_shared<GameCenterLogin>()};
}

LoginManager& LoginManager::instance() {
  struct Single {
    Engine::Ref<LoginManager> m_instance;
  };
  Engine::Ref<LoginManager>& manager = Engine::FreshState<Single>().m_instance;
  if (!manager) {
    Engine::Node& node = *Engine::Node::Make("LoginManager");
    manager = node.Add<LoginManager>();
    Engine::Scene::KeepThroughScenes(node);
  }
  return *manager.Get();
}

bool LoginManager::inited() {
  return instance().m_inited;
}

bool LoginManager::IsSupported(AuthType type) {
  return !Engine::Application::current.isEditor && (type == AuthType::Google || type == AuthType::Facebook);
}

LoginProvider* LoginManager::Find(AuthType type) const {
  // Google (1) gives slot 0 and GameCenter (4) slot 3. The index is unsigned, so a type of 0 wraps
  // to a huge number and fails the range test as well.
  const auto index = static_cast<size_t>(type) - 1;
  return index < m_providers.size() ? m_providers[index].get() : nullptr;
}

void LoginManager::Init(LoginProvider::InitCallback callback) {
  if (inited()) return callback(true);
  struct Pass {
    int32_t open = 1;  // one more until all have been started, since a provider may answer at once
    bool hasSucceeded = true;
  };
  const auto pass = std::make_shared<Pass>();
  const auto finishOne = [pass, callback](bool hasSucceeded) {
    pass->hasSucceeded &= hasSucceeded;
    // If Google answers at once and Facebook later, open goes 1, 2, 1, 2, then 1 after the closing
    // finishOne(true), and 0 with Facebook's answer.
    if (--pass->open > 0) return;
    Debuger::Log(Engine::Format("[LoginManager] All Init succeed={0}", pass->hasSucceeded));
    // After a failure this stays false, so Init may be called again; providers already started
    // then answer true.
    instance().m_inited = pass->hasSucceeded;
    TellScript(callback, pass->hasSucceeded);
  };
  for (const AuthType type : {AuthType::Google, AuthType::Facebook, AuthType::Apple, AuthType::GameCenter}) {
    if (!IsSupported(type)) continue;
    ++pass->open;
    instance().Find(type)->Init(finishOne);
  }
  finishOne(true);
}

void LoginManager::Login(AuthType type, LoginCallback callback) {
  LoginProvider* provider = instance().Find(type);
  if (!provider) return;
  provider->Login([type, callback = std::move(callback)](AuthError error, const std::shared_ptr<LoginResult>& result) {
    TellScript(callback, error,
               result ? std::make_shared<AuthInfo>(result->userId, result->displayName, type) : nullptr);
  });
}

void LoginManager::Logout(AuthType type) {
  if (LoginProvider* provider = instance().Find(type)) provider->Logout();
}

void LoginManager::SetAuthRevokedCallback(Engine::Callback<void(AuthType)> callback) {
  instance().m_revokedCallback = std::move(callback);
}

}  // namespace MVLoginService
