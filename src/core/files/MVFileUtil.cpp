/*
 * Adds enciphered text files to the guarded file work. Text is enciphered in memory and then saved
 * as an ordinary text file; loading goes the other way.
 */
#include "core/files/MVFileUtil.h"

#include "core/cipher/TextFileCipher.h"
#include "engine/device/Files.h"
#include "engine/values/Characters.h"
#include "engine/values/Text.h"

bool MVFileUtil::ExistDirectory(const std::string& path) {
  return Engine::Files::FolderExists(path);
}

bool MVFileUtil::ExistFile(const std::string& path) {
  return Engine::Files::Exists(path);
}

int32_t MVFileUtil::SaveEncryptString(std::string_view text, const std::string& path) {
  std::string enciphered;
  // Enciphering has a guard of its own, so when it throws, the file isn't touched.
  const int32_t status = FileAction([&] { enciphered = Encrypt(Engine::BytesOf(text)); });
  return status == 0 ? SaveString(path, enciphered) : status;
}

int32_t MVFileUtil::LoadEncryptString(const std::string& path, std::string& text) {
  std::string enciphered;
  text.clear();
  const int32_t status = LoadString(path, enciphered);
  // Nothing to decipher: either loading failed and the status is -1, or the file is empty and it
  // is 0.
  if (enciphered.empty()) return status;
  return FileAction([&] { text = Engine::RepairText(Engine::TextOf(Decrypt(enciphered))); });
}

std::string MVFileUtil::Encrypt(std::span<const uint8_t> bytes) {
  return EncryptTextFile(bytes);
}

MVFileUtil::Bytes MVFileUtil::Decrypt(std::string_view text) {
  return DecryptTextFile(text);
}
