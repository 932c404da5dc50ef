#pragma once

#include <cstdint>
#include <string>

#include "engine/values/TypeInfoFwd.h"

// What the scripts tell the next login about the account: its first request to the game server carries it. Before the
// scripts start again, all of it is forgotten.
class AccountLoginModel {
 public:
  // The player is new in the game.
  static inline bool m_is_new_game = false;
  // The account was made for this login. Only kept.
  static inline bool m_is_new_accout = false;
  // The player has signed in with e-mail and password.
  static inline bool m_is_password_login = false;
  // The player's number in the account service; 0 is none.
  static inline int64_t m_acc_uid = 0;
  // The server of a new account; -1 is none.
  static inline int32_t m_new_account_sid = -1;
  // The province of a new account; -1 is none.
  static inline int32_t m_new_account_pid = -1;

  // Forgets all of these.
  static void Init();
  // The account's id from the latest data of the server's table "account_login"; "" when there are none.
  static std::string ParseAccountRid();

  static void Describe(Engine::TypeInfo<AccountLoginModel>& type);
};
