/*
 * Keeps the player's account and login way in the stored settings. The Get methods read the
 * settings anew each time, while AccountEmail and its siblings go through a cache that is filled
 * at first use. Storing a new account or login way drops the cached values first, so that the next
 * call reads the new ones. UpdateAccount works the other way round: it changes the cache and
 * leaves the settings alone.
 */
#include "core/account/AccountUtil.h"

#include <optional>

#include "core/account/AccountLoginModel.h"
#include "core/cipher/CryptCompress.h"
#include "core/cipher/Digests.h"
#include "core/cipher/Secrets.h"
#include "core/clocks/TimerManager.h"
#include "core/settings/ConfigUtil.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Text.h"

namespace {

// The cached values; an empty one has yet to be read.
struct Cache {
  // The id and the type come from the setting GameLoginWay, the other four from Account, so the
  // two groups are reset separately.
  std::optional<std::string> email, password, rid, id;
  std::optional<int64_t> registTime;
  std::optional<int32_t> type;
};

Cache& GetCache() {
  return Engine::FreshState<Cache>();
}

// An empty text counts as read too, so the settings are asked once until the place is reset. The
// result refers into the cache and must not be held beyond such a reset.
template <class T, class Read>
const T& Cached(std::optional<T>& place, const Read& read) {
  if (!place) place = read();
  return *place;
}

std::string TextMember(ConfigType type, std::string_view name) {
  return ConfigUtil::GetField(type).GetField(name).TextOr("");
}

int64_t NumberMember(ConfigType type, std::string_view name) {
  const JSONObject member = ConfigUtil::GetField(type).GetField(name);
  // Anything but a number gives 0, and so does a negative one.
  return member.IsNumber() ? std::max<int64_t>(member.l(), 0) : 0;
}

std::string StoredPassword(std::string_view password) {
  const std::string salted = std::string(password) + Secrets::Get("ciphers.passwordSalt");
  // The order matters: the salted digest is put in upper case before it is encrypted. Decrypting
  // gives back that digest, not the password that was typed.
  return CryptCompress::EncryptString(Engine::ToUpper(GetMd5(salted)));
}

void StoreAccount(std::string_view email, std::string_view password, std::string_view rid, int64_t registTime) {
  // Strings of digits stay strings.
  const JSONObject account = JSONObject::Type::OBJECT;
  account.AddField("email", JSONObject::StringJson(email));
  account.AddField("password", JSONObject::StringJson(password));
  account.AddField("rid", JSONObject::StringJson(rid));
  // Stays a number, since NumberMember turns a string into 0.
  account.AddField("register_time", registTime);
  ConfigUtil::ModifyField(ConfigType::Account, account);
}

void StoreLoginWay(int32_t accountType, std::string_view accountId) {
  const JSONObject way = JSONObject::Type::OBJECT;
  way.AddField("account_id", JSONObject::StringJson(accountId));
  way.AddField("account_type", accountType);
  ConfigUtil::ModifyField(ConfigType::GameLoginWay, way);
}

}  // namespace

const std::string& AccountUtil::AccountEmail() {
  return Cached(GetCache().email, GetAccountEmail);
}
const std::string& AccountUtil::AccountPassword() {
  return Cached(GetCache().password, GetAccountPassword);
}
const std::string& AccountUtil::AccountRid() {
  return Cached(GetCache().rid, GetAccountRid);
}
const std::string& AccountUtil::AccountId() {
  return Cached(GetCache().id, GetAccountId);
}
int64_t AccountUtil::AccointRegistTime() {
  return Cached(GetCache().registTime, GetAccountRegistTime);
}
int32_t AccountUtil::AccountType() {
  return Cached(GetCache().type, GetAccountType);
}

std::string AccountUtil::GetAccountEmail() {
  return TextMember(ConfigType::Account, "email");
}
std::string AccountUtil::GetAccountPassword() {
  std::string password;
  // The result is declared outside, so that it is still empty if the decryption doesn't finish.
  Engine::Guarded([&] { password = CryptCompress::DecryptString(TextMember(ConfigType::Account, "password")); });
  return password;
}
std::string AccountUtil::GetAccountRid() {
  return TextMember(ConfigType::Account, "rid");
}
std::string AccountUtil::GetAccountId() {
  return TextMember(ConfigType::GameLoginWay, "account_id");
}
int64_t AccountUtil::GetAccountRegistTime() {
  return NumberMember(ConfigType::Account, "register_time");
}
int32_t AccountUtil::GetAccountType() {
  return static_cast<int32_t>(NumberMember(ConfigType::GameLoginWay, "account_type"));
}
std::string AccountUtil::GetLoginFlag() {
  return ConfigUtil::GetStringField(ConfigType::LoginFlag);
}
bool AccountUtil::IsAccountReplace() {
  return ConfigUtil::GetBoolField(ConfigType::IsAccountReplaced);
}
bool AccountUtil::HaveAccount() {
  // Asks the settings, so an e-mail that only UpdateAccount has set doesn't count.
  return !GetAccountEmail().empty();
}

void AccountUtil::UpdateAccount(std::string_view email, std::string_view password, std::string_view rid,
                                int64_t registTime) {
  Cache& cache = GetCache();
  cache.email = email;
  cache.password = password;
  cache.rid = rid;
  cache.registTime.reset();
  // A negative time leaves the place empty, and the next AccointRegistTime reads the settings; 0
  // is kept as it is.
  if (registTime >= 0) cache.registTime = registTime;
}

void AccountUtil::ClearAccount() {
  Cache& cache = GetCache();
  cache.email.reset();
  cache.password.reset();
  cache.rid.reset();
  cache.registTime.reset();
  StoreAccount("", "", "", 0);
  ModifyAccountReplaceField(false);
}

void AccountUtil::ReplaceAccount() {
  ClearAccount();
  // Has to come after ClearAccount, which sets the same mark to false.
  ModifyAccountReplaceField(true);
}

void AccountUtil::ModifyAccountField(std::string_view email, std::string_view password, bool needEncrypt) {
  ClearAccount();
  // Without needEncrypt the password is stored as it stands. It must have the encrypted form
  // already, because GetAccountPassword decrypts it either way.
  StoreAccount(email, needEncrypt ? StoredPassword(password) : std::string(password),
               AccountLoginModel::ParseAccountRid(), TimerManager::GameTime());
}

void AccountUtil::ModifyAccountReplaceField(bool isReplaced) {
  ConfigUtil::ModifyField(ConfigType::IsAccountReplaced, isReplaced);
}

void AccountUtil::ModifyLoginFlag(std::string_view flag) {
  ConfigUtil::ModifyField(ConfigType::LoginFlag, JSONObject::StringJson(flag));
}

void AccountUtil::ModifyNewAccountSystem(bool isNew) {
  ConfigUtil::ModifyField(ConfigType::NewAccountSysTem, isNew);
}

void AccountUtil::ModifyGameLoginWay(int32_t accountType, std::string_view accountId) {
  ClearGameLoginWay();
  StoreLoginWay(accountType, accountId);
}

void AccountUtil::ClearGameLoginWay() {
  ClearLoadingGameLoginWay();
  // The stored type is -1, but GetAccountType then returns 0, because NumberMember raises negative
  // numbers.
  StoreLoginWay(-1, "");
}

// Only the cache forgets; the stored login way stays and is read again at the next use.
void AccountUtil::ClearLoadingGameLoginWay() {
  GetCache().id.reset();
  GetCache().type.reset();
}

// Resets the mark of a replaced account and the quick login; the stored account and the cache
// remain.
void AccountUtil::ClearUid() {
  ModifyAccountReplaceField(false);
  ConfigUtil::ModifyField(ConfigType::USE_QUICK_LOGIN, false);
  ConfigUtil::ModifyField(ConfigType::QUICK_LOGIN_KEY, 0);
}
