/*
 * Puts the marks for the next login back to their starting values and reads the account's rid from
 * the server's login table.
 */
#include "core/account/AccountLoginModel.h"

#include "core/account/ServerState.h"
#include "core/json/JSONObject.h"

void AccountLoginModel::Init() {
  m_is_new_game = m_is_new_accout = m_is_password_login = false;
  m_acc_uid = 0;
  m_new_account_sid = m_new_account_pid = -1;
}

std::string AccountLoginModel::ParseAccountRid() {
  const auto data = ServerState::Current().TakeTable("account_login");
  if (!data) return "";
  return JSONObject(*data, false).GetField("rid").TextOr("");
}
