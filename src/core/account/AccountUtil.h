#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/values/TypeInfoFwd.h"

// The player's account as the device remembers it. The values live in the local settings; those named Account... are
// read once and then kept, those named Get... ask the settings each time. What is missing there reads as "" or 0.
class AccountUtil {
 public:
  static const std::string& AccountEmail();
  static const std::string& AccountPassword();  // its digest, never the password itself
  // The account's id at the account service.
  static const std::string& AccountRid();
  // The id with which the player has signed in, at a service or by e-mail.
  static const std::string& AccountId();
  // When the account was stored on this device, in Unix seconds, or what UpdateAccount was given.
  static int64_t AccointRegistTime();
  // The kind of account with which the player has signed in; 0 is none.
  static int32_t AccountType();
  // What ModifyLoginFlag has stored.
  static std::string LoginFlag() { return GetLoginFlag(); }
  // The player has left his account on this device; see ReplaceAccount.
  static bool IsAccountReplace();
  // An e-mail address is stored.
  static bool HaveAccount();

  static std::string GetAccountEmail();
  // Its digest, never the password itself.
  static std::string GetAccountPassword();
  // The account's id at the account service.
  static std::string GetAccountRid();
  // The id with which the player has signed in, at a service or by e-mail.
  static std::string GetAccountId();
  // When the account was stored on this device, in Unix seconds.
  static int64_t GetAccountRegistTime();
  // The kind of account with which the player has signed in; 0 is none.
  static int32_t GetAccountType();
  // What ModifyLoginFlag has stored.
  static std::string GetLoginFlag();
  // The player has left his account on this device; see ReplaceAccount.
  static bool GetAccountReplace() { return IsAccountReplace(); }

  // Changes the account for this run only; the stored settings stay.
  static void UpdateAccount(std::string_view email, std::string_view password, std::string_view rid,
                            int64_t registTime);

  // Empties the stored account.
  static void ClearAccount();
  // Empties the stored account, and notes that the player has left it.
  static void ReplaceAccount();
  // With `needEncrypt` the argument is the plain password, otherwise the enciphered digest from the settings, which
  // AccountPassword isn't.
  static void ModifyAccountField(std::string_view email, std::string_view password, bool needEncrypt);
  // Stores whether the player has left his account on this device.
  static void ModifyAccountReplaceField(bool isReplaced);
  // Stores the flag of the next login.
  static void ModifyLoginFlag(std::string_view flag);
  // Stores whether the account belongs to the newer account system.
  static void ModifyNewAccountSystem(bool isNew);
  // Stores how the player has signed in: the kind of account and its id.
  static void ModifyGameLoginWay(int32_t accountType, std::string_view accountId);
  // Forgets how the player has signed in, for good.
  static void ClearGameLoginWay();
  // AccountId and AccountType read anew what is stored.
  static void ClearLoadingGameLoginWay();
  // Ends the login as another player, which development builds have. The stored account stays.
  static void ClearUid();

  static void Describe(Engine::TypeInfo<AccountUtil>& type);
};
