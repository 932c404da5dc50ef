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
  static const std::string& AccountRid();
  static const std::string& AccountId();
  static int64_t AccointRegistTime();
  static int32_t AccountType();
  static std::string LoginFlag() { return GetLoginFlag(); }
  static bool IsAccountReplace();
  static bool HaveAccount();

  static std::string GetAccountEmail();
  static std::string GetAccountPassword();
  static std::string GetAccountRid();
  static std::string GetAccountId();
  static int64_t GetAccountRegistTime();
  static int32_t GetAccountType();
  static std::string GetLoginFlag();
  static bool GetAccountReplace() { return IsAccountReplace(); }

  // Changes the account for this run only; the stored settings stay.
  static void UpdateAccount(std::string_view email, std::string_view password, std::string_view rid,
                            int64_t registTime);

  // These change the settings.
  static void ClearAccount();
  static void ReplaceAccount();
  // With `needEncrypt` the argument is the plain password, otherwise its stored form.
  static void ModifyAccountField(std::string_view email, std::string_view password, bool needEncrypt);
  static void ModifyAccountReplaceField(bool isReplaced);
  static void ModifyLoginFlag(std::string_view flag);
  static void ModifyNewAccountSystem(bool isNew);
  static void ModifyGameLoginWay(int32_t accountType, std::string_view accountId);
  static void ClearGameLoginWay();
  static void ClearLoadingGameLoginWay();  // only clears the cache
  static void ClearUid();

  static void Describe(Engine::TypeInfo<AccountUtil>& type);
};
