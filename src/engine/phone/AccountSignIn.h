#pragma once

#include <optional>
#include <string>

#include "engine/phone/Service.h"

namespace Engine {

// What the game asks of the sign-in service.
struct SignInOptions {
  std::string webClientId{};
  bool asksEmail = false, asksIdToken = false;

  static void Describe(TypeInfo<SignInOptions>& type);
};

// The person who has signed in. A text that the service didn't give is "".
struct AccountUser {
  std::string id{}, displayName{}, email{};
  std::string authCode{}, idToken{};

  static void Describe(TypeInfo<AccountUser>& type);
};

// A running or finished sign-in.
struct SignInTask {
  bool isCompleted = false, isCancelled = false, isFaulted = false;
  std::string error{};
  AccountUser user{};  // without an id when there is none

  static void Describe(TypeInfo<SignInTask>& type);
};

// Signs the player in with the account that is on the phone. It is configured once in a run.
struct AccountSignIn : OutsideService<AccountSignIn> {
  ServiceOperation<bool()> isConfigured{"AccountSignIn.isConfigured"};
  ServiceOperation<void(const SignInOptions&)> configure{"AccountSignIn.configure"};
  ServiceOperation<void(const Callback<void(std::optional<SignInTask>)>& ended)> signIn{"AccountSignIn.signIn"};
  ServiceOperation<void()> signOut{"AccountSignIn.signOut"};
};

}  // namespace Engine
