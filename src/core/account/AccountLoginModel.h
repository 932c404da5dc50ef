#pragma once

#include <cstdint>
#include <string>

#include "engine/values/TypeInfoFwd.h"

// What the scripts found out about the account while it was logging in; the first request to the game server carries it.
class AccountLoginModel {
 public:
  static inline bool m_is_new_game = false;
  static inline bool m_is_new_accout = false;
  static inline bool m_is_password_login = false;
  static inline int32_t m_acc_uid = 0;
  static inline int32_t m_new_account_sid = -1;
  static inline int32_t m_new_account_pid = -1;

  static void Init();
  // From the server's table "account_login", whose data this consumes; "" when there are none.
  static std::string ParseAccountRid();

  static void Describe(Engine::TypeInfo<AccountLoginModel>& type);
};
