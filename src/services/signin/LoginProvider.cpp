/*
 * Holds the providers' shared helpers: one logs a failure and answers without a result, the other
 * passes a non-empty email to a guarded hook.
 */
#include "services/signin/LoginProvider.h"

#include "base/runtime/Debuger.h"
#include "engine/device/Guarded.h"

namespace MVLoginService {

void LoginProvider::Fail(const LoginCallback& callback, const std::string& line, AuthError error) {
  Debuger::LogError(line);
  callback(error, nullptr);
}

void LoginProvider::TellEmail(const EmailCallback& hook, const std::string& email, const char* typeName) {
  if (!email.empty()) Engine::Guarded([&] { hook(email, typeName); });
}

}  // namespace MVLoginService
