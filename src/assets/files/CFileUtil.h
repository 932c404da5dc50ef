#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/files/GuardedFiles.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

// The file toolbox of the content store and of the scripts. Any thread may call it, except for UnCompressForceZip.
//
// Only Encrypt and Decrypt are a cipher: the other names with such words read and write plain text, or XOR bytes. Every
// save and unzip writes beside its file and renames, so the old content is still there after a failure.
class CFileUtil {
 public:
  using Bytes = std::vector<uint8_t>;
  using Path = const std::string&;
  using Text = std::string_view;
  using Entries = Engine::Dictionary<std::string, Bytes>;

  // Guarded: these never throw (GuardedFiles). A status is 0, or -1 for a failure.
  static int32_t FileAction(const std::function<void()>& act) { return GuardedFiles::FileAction(act); }
  static int32_t CreateDirectory(Path path) { return GuardedFiles::CreateDirectory(path); }
  static int32_t SaveFile(Path file_name, Text content) { return GuardedFiles::SaveFile(file_name, content); }
  static int32_t AppendFile(Path file_name, Text content) { return GuardedFiles::AppendFile(file_name, content); }
  static int32_t AppendFileSameLine(Path file_name, Text content) {
    return GuardedFiles::AppendFileSameLine(file_name, content);
  }
  static void DeleteFile(Path file_name) { GuardedFiles::DeleteFile(file_name); }
  static std::string LoadFile(Path file_name) { return GuardedFiles::LoadFile(file_name); }
  static std::optional<Bytes> LoadFileBytes(Path file_name) { return GuardedFiles::LoadFileBytes(file_name); }
  static std::optional<Bytes> LoadObject(Path path) { return GuardedFiles::LoadObject(path); }
  static std::string LoadDecryptString(Path path) { return GuardedFiles::LoadDecryptString(path); }
  static bool SaveDecryptString(Text content, Path path) { return SaveFile(path, content) == 0; }
  static void TestFileAction();

  // Tells the player of a full disk or a refused access, but makes no crash report. No bytes delete the file.
  static bool SaveObject(const std::optional<Bytes>& bytes, Path path);
  static bool SaveObject(const Bytes& bytes, int32_t len, Path path);

  // Errors of these reach the caller.
  static void WriteBinary(Path path, Path filename, const Bytes& info);
  static void WriteBinary(Path path, const Bytes& info);
  static void WriteByteFile(const std::vector<std::string>& str_list, Path path, Path file_name);
  static void WriteStringFile(Path path, Path file_name, Text val);
  static Bytes ReadBinary(Path path, Path filename = {});
  static std::optional<Bytes> OReadBinary(Path path, Path filename = {});  // also from the app's archive
  static std::optional<Bytes> ReadJarBytes(Path path);
  // Adds each line to the table, as key and value, and logs those that were there already.
  static void ReadFileInLine(Path FILE_NAME, Engine::Dictionary<std::string, std::string>& exist_label);

  // Scrambles; each is its own inverse. Scripts are XORed with the length of their file's name, the first 50 bytes of
  // shipped bundles with one fixed byte.
  static Bytes EncryptLua(Bytes inputByteArray, Text file_name);
  static std::string LoadEncryptString(Path path);
  static std::optional<Bytes> LoadEncryptBytes(Path path);  // unzips first
  static Bytes SaveEncryptLua(Bytes content, Path path);    // gives the archive that it saved
  static void EncryptAssetBundle(Bytes& inputByteArray);

  // Zip archives. Unzipping never throws; it makes a crash report and gives nothing or false.
  static Bytes CompressBytes(const Bytes& bytes);
  static Bytes CompressBytesList(const Entries& bytes_dic);
  static std::optional<Bytes> UnCompressBytes(const Bytes& in_bytes);  // the first file
  static bool UnCompressBytes(const Bytes& in_bytes, Path full_name);
  static bool UnCompressFile(Path raw_path, Path dest_path);
  // Every file into the package's folder of the store, under its asset name + ".cdel".
  static bool UnCompressForceZip(Path raw_path, Text pkg_name, std::vector<std::string>& file_list);
  static bool UnCompressBytesList(const Bytes& in_bytes, Entries& out_bytes);

  // The zip skips paths that contain exceptType, the copy those that end with it.
  static void CompressDirectory(Path sourceFilePath, Path destinationZipFilePath, Text exceptType = {},
                                bool isFlat = false);
  static bool CopyDirectory(Path sourceFilePath, Path destinationPath, Text exceptType = {}, bool isFlatMode = false);

  static std::string Encrypt(const Bytes& inputByteArray);
  static Bytes Decrypt(Text pToDecrypt);
  static std::string GetSubPath(Text path, Text split);
  static std::string SkipLastSymble(Text str);  // without the characters behind its last ASCII letter

  static void Describe(Engine::TypeInfo<CFileUtil>& type);
};
