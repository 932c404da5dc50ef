/*
 * Reads and writes whole files, also out of a jar, and masks or unmasks their content. EncryptLua
 * is its own inverse, and its mask comes from the file's name, so a masked file that is renamed
 * may no longer be readable. SaveEncryptLua masks and then compresses, and LoadEncryptBytes undoes
 * this in reverse order; LoadEncryptString expects a file that is masked but not compressed.
 * SaveObject turns a failure into false, while the Write methods let the exception reach the
 * caller.
 */
#include "assets/files/CFileUtil.h"

#include <unordered_set>

#include "assets/files/AssetNames.h"
#include "base/runtime/Debuger.h"
#include "core/cipher/Secrets.h"
#include "core/cipher/TextFileCipher.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/device/WebRequest.h"
#include "engine/values/Characters.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"

using Engine::Files;

namespace {

std::string JoinedPath(const std::string& path, const std::string& filename) {
  // An empty filename means that path already names the file.
  return filename.empty() ? path : path + "/" + filename;
}

// The first piece of a file's name between the separators of a key that is not empty.
std::string_view ScrambleName(std::string_view path) {
  for (const std::string_view piece : Engine::Split(Assets::AfterLast(path, '/'), Assets::SPLIT)) {
    if (!piece.empty()) return piece;
  }
  return {};
}

}  // namespace

void CFileUtil::TestFileAction() {
  // The action fails at once, which exercises the error handling of FileAction without a real disk
  // error.
  FileAction([] { throw Engine::InputOutputError(); });
}

bool CFileUtil::SaveObject(const std::optional<Bytes>& bytes, Path path) {
  if (bytes) return SaveObject(*bytes, static_cast<int32_t>(bytes->size()), path);
  // No bytes at all means that the file is to go, whereas an empty vector is written as an empty
  // file.
  DeleteFile(path);
  return true;
}

bool CFileUtil::SaveObject(const Bytes& bytes, int32_t len, Path path) {
  try {
    // Thrown inside the try, so a bad length also ends as false. A len below the size is fine and
    // writes only the first len bytes.
    if (len < 0 || static_cast<size_t>(len) > bytes.size()) throw Engine::RangeError("The length exceeds the bytes.");
    Files::WriteSafely(path, {bytes.data(), static_cast<size_t>(len)});
    return true;
  } catch (const std::exception& error) {
    // The log line is written only when TellPlayer did not take the error.
    if (!GuardedFiles::TellPlayer(error)) {
      Engine::Log::Error(std::string("SAVE_FILE_FAIL:[") + error.what() + "], path:" + path);
    }
    return false;
  }
}

void CFileUtil::WriteBinary(Path path, Path filename, const Bytes& info) {
  WriteBinary(path + "/" + filename, info);
}

void CFileUtil::WriteBinary(Path path, const Bytes& info) {
  Files::WriteSafely(path, info);
}

void CFileUtil::WriteByteFile(const std::vector<std::string>& str_list, Path path, Path file_name) {
  if (str_list.empty()) throw Engine::ArgumentError("WriteByteFile needs at least one line.");
  // The last line gets its line end too: "a" and "b" become "a\nb\n".
  WriteStringFile(path, file_name, Engine::Join(str_list, "\n") + "\n");
}

void CFileUtil::WriteStringFile(Path path, Path file_name, Text val) {
  // An empty text writes nothing, so a file that is already there keeps its old content.
  if (!val.empty()) Files::WriteSafely(path + "/" + file_name, val);
}

CFileUtil::Bytes CFileUtil::ReadBinary(Path path, Path filename) {
  return Files::ReadBytes(JoinedPath(path, filename));
}

std::optional<CFileUtil::Bytes> CFileUtil::OReadBinary(Path path, Path filename) {
  // Only this branch can give an empty optional.
  if (path.starts_with("jar:")) return ReadJarBytes(JoinedPath(path, filename));
  return ReadBinary(path, filename);
}

std::optional<CFileUtil::Bytes> CFileUtil::ReadJarBytes(Path path) {
  if (!path.starts_with("jar:")) return std::nullopt;
  constexpr int kAttempts = 3;
  std::optional<Bytes> bytes;
  // An empty answer counts as a failed attempt and is asked for again. If no attempt brings data,
  // the result is an empty vector when some answer came and nullopt when all failed.
  for (int attempt = 0; attempt < kAttempts && (!bytes || bytes->empty()); ++attempt) {
    Engine::WebRequest request(path);
    request.Send();
    // One line for a read that takes its time: the wait is on an event, not a loop.
    if (!request.IsDone()) Engine::Log::Error("[Jar File Reading!]False[p]" + Engine::ToText(request.Progress()));
    request.Wait();
    if (request.HasFailed()) {
      Engine::Log::Error("[Read Jar Content Error]" + request.ErrorText());
    } else {
      bytes = request.Data();
    }
  }
  return bytes;
}

void CFileUtil::ReadFileInLine(Path FILE_NAME, Engine::Dictionary<std::string, std::string>& exist_label) {
  if (!Files::Exists(FILE_NAME)) return Debuger::Log("does not exist:" + FILE_NAME);
  // "\r\n" turns into two line ends; the empty line between them is skipped below.
  const std::string text = Engine::Replace(Files::ReadText(FILE_NAME), "\r", "\n");
  // Holds views into text, which therefore has to outlive it.
  std::unordered_set<std::string_view> repeated;
  for (const std::string_view line : Engine::Split(text, "\n")) {
    if (line.empty()) continue;
    if (!exist_label.Contains(line)) {
      // The dictionary may come in filled, and its entries count as seen. A line found three times
      // in a file is added once and logged once.
      exist_label.Add(std::string(line), std::string(line));
    } else if (repeated.insert(line).second) {
      Debuger::Log("[]:" + std::string(line));
    }
  }
}

CFileUtil::Bytes CFileUtil::EncryptLua(Bytes inputByteArray, Text file_name) {
  // Only the low byte of the count is used. A count of 8 turns 0x61 into 0x69, and a second pass
  // turns it back.
  const auto mask = static_cast<uint8_t>(Engine::UnitCount(file_name));
  for (uint8_t& byte : inputByteArray) byte ^= mask;
  return inputByteArray;
}

std::string CFileUtil::LoadEncryptString(Path path) {
  // A file that gives no bytes reads as an empty text, so the caller cannot tell the two apart.
  const Bytes bytes = EncryptLua(LoadObject(path).value_or(Bytes()), ScrambleName(path));
  return std::string(Engine::TextOf(bytes));
}

std::optional<CFileUtil::Bytes> CFileUtil::LoadEncryptBytes(Path path) {
  std::optional<Bytes> bytes = LoadObject(path);
  // Decompression comes first because the mask was applied before compressing; a step without
  // bytes ends in nullopt.
  if (bytes) bytes = UnCompressBytes(*bytes);
  if (bytes) bytes = EncryptLua(std::move(*bytes), ScrambleName(path));
  return bytes;
}

CFileUtil::Bytes CFileUtil::SaveEncryptLua(Bytes content, Path path) {
  Bytes archive = CompressBytes(EncryptLua(std::move(content), ScrambleName(path)));
  // The archive is returned whether or not this write succeeds.
  SaveObject(archive, static_cast<int32_t>(archive.size()), path);
  return archive;
}

void CFileUtil::EncryptAssetBundle(Bytes& inputByteArray) {
  constexpr size_t kHead = 50;
  // Both checks come before the loop, so a throw leaves the bytes unchanged.
  if (inputByteArray.size() < kHead) throw Engine::RangeError("A bundle has at least 50 bytes.");
  const std::optional<int32_t> mask = Engine::ReadInt32(Secrets::Get("ciphers.bundleHead"));
  if (!mask) throw Engine::FormatError("The secret ciphers.bundleHead is no number.");
  // Masks the head alone, with the low byte of the number; a second call restores it.
  for (size_t index = 0; index < kHead; ++index) inputByteArray[index] ^= static_cast<uint8_t>(*mask);
}

std::string CFileUtil::Encrypt(const Bytes& inputByteArray) {
  return EncryptTextFile(inputByteArray);
}

CFileUtil::Bytes CFileUtil::Decrypt(Text pToDecrypt) {
  return DecryptTextFile(pToDecrypt);
}

std::string CFileUtil::GetSubPath(Text path, Text split) {
  size_t position = path.rfind(split);
  if (position == path.npos) return std::string(path);
  // Moves past the one character at the match, so "a/b/c" split at "/" gives "c".
  Engine::ReadCharacter(path, position);
  return std::string(path.substr(position));
}

std::string CFileUtil::SkipLastSymble(Text str) {
  // Setting bit 0x20 maps capitals onto small letters, so one range covers both. Digits are
  // dropped as well: "shop_12" becomes "shop", and a text without letters becomes empty.
  const auto isLetter = [](char character) { return (character | 0x20) >= 'a' && (character | 0x20) <= 'z'; };
  while (!str.empty() && !isLetter(str.back())) str.remove_suffix(1);
  return std::string(str);
}
