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

  // Runs the function. When that throws, the result is -1 and the error is reported; otherwise it is 0.
  static int32_t FileAction(const std::function<void()>& act) { return GuardedFiles::FileAction(act); }
  // With all folders above it. 0, or -1 after a failure.
  static int32_t CreateDirectory(Path path) { return GuardedFiles::CreateDirectory(path); }
  // Replaces the file by the text and a line end. 0, or -1 after a failure.
  static int32_t SaveFile(Path file_name, Text content) { return GuardedFiles::SaveFile(file_name, content); }
  // Adds the text and a line end to the file. 0, or -1 after a failure.
  static int32_t AppendFile(Path file_name, Text content) { return GuardedFiles::AppendFile(file_name, content); }
  // Adds the text to the file, without a line end. 0, or -1 after a failure.
  static int32_t AppendFileSameLine(Path file_name, Text content) {
    return GuardedFiles::AppendFileSameLine(file_name, content);
  }
  // A missing file is no failure.
  static void DeleteFile(Path file_name) { GuardedFiles::DeleteFile(file_name); }
  // "" when the file is missing or cannot be read.
  static std::string LoadFile(Path file_name) { return GuardedFiles::LoadFile(file_name); }
  // nil when the file is missing or cannot be read.
  static std::optional<Bytes> LoadFileBytes(Path file_name) { return GuardedFiles::LoadFileBytes(file_name); }
  // Also takes the address of a file in the app's archive, "jar:file://...". nil after a failure.
  static std::optional<Bytes> LoadObject(Path path) { return GuardedFiles::LoadObject(path); }
  // Reads plain text, whatever the name says. "" after a failure.
  static std::string LoadDecryptString(Path path) { return GuardedFiles::LoadDecryptString(path); }
  // Writes plain text and a line end. False after a failure.
  static bool SaveDecryptString(Text content, Path path) { return SaveFile(path, content) == 0; }
  // Reports an error, to try that out.
  static void TestFileAction();

  // Replaces the file; nil deletes it. False after a failure, of which the player is told when the disk is full.
  static bool SaveObject(const std::optional<Bytes>& bytes, Path path);
  static bool SaveObject(const Bytes& bytes, int32_t len, Path path);

  // Replaces the file, or throws an error.
  static void WriteBinary(Path path, Path filename, const Bytes& info);
  static void WriteBinary(Path path, const Bytes& info);
  // Writes the lines, each with a line end. Throws an error without any line.
  static void WriteByteFile(const std::vector<std::string>& str_list, Path path, Path file_name);
  // An empty text writes nothing. Throws an error after a failure.
  static void WriteStringFile(Path path, Path file_name, Text val);
  // Throws an error when the file is missing or cannot be read.
  static Bytes ReadBinary(Path path, Path filename = {});
  // As ReadBinary, and also reads from the app's archive, "jar:file://...", where a failure gives nil.
  static std::optional<Bytes> OReadBinary(Path path, Path filename = {});
  // Reads a file in the app's archive, "jar:file://..."; nil for another path and after a failure.
  static std::optional<Bytes> ReadJarBytes(Path path);
  // Adds each line to the table, as key and value, and logs those that were there already.
  static void ReadFileInLine(Path FILE_NAME, Engine::Dictionary<std::string, std::string>& exist_label);

  // Scrambles a script with the length of its file's name; a second call gives it back.
  static Bytes EncryptLua(Bytes inputByteArray, Text file_name);
  // Reads a script that EncryptLua has scrambled. "" after a failure.
  static std::string LoadEncryptString(Path path);
  // Reads a script that SaveEncryptLua has saved. nil after a failure.
  static std::optional<Bytes> LoadEncryptBytes(Path path);
  // Scrambles a script, zips it and saves that. Gives the zipped bytes, even when they could not be saved.
  static Bytes SaveEncryptLua(Bytes content, Path path);
  // Scrambles the first 50 bytes of a content bundle; a second call gives them back.
  static void EncryptAssetBundle(Bytes& inputByteArray);

  // A zip archive with one file.
  static Bytes CompressBytes(const Bytes& bytes);
  // A zip archive with the files of the table, by their names.
  static Bytes CompressBytesList(const Entries& bytes_dic);
  // The first file of a zip archive; nil when it is damaged. With a path it is saved there, and the result is whether
  // that worked.
  static std::optional<Bytes> UnCompressBytes(const Bytes& in_bytes);
  static bool UnCompressBytes(const Bytes& in_bytes, Path full_name);
  // Writes the first file of the zip archive to `dest_path`. False after a failure.
  static bool UnCompressFile(Path raw_path, Path dest_path);
  // Every file into the package's folder of the store, under its asset name + ".cdel".
  static bool UnCompressForceZip(Path raw_path, Text pkg_name, std::vector<std::string>& file_list);
  // All files of a zip archive, by their names. False after a failure.
  static bool UnCompressBytesList(const Bytes& in_bytes, Entries& out_bytes);

  // Zips all files below a folder, but for those whose path contains `exceptType`. With `isFlat` they have their bare
  // names in the archive.
  static void CompressDirectory(Path sourceFilePath, Path destinationZipFilePath, Text exceptType = {},
                                bool isFlat = false);
  // Copies all files below a folder into another, but for those whose path ends with `exceptType`. False when that
  // folder or one of its subfolders is missing. With `isFlatMode` all files land in the folder itself.
  static bool CopyDirectory(Path sourceFilePath, Path destinationPath, Text exceptType = {}, bool isFlatMode = false);

  // The cipher of the game's text files.
  static std::string Encrypt(const Bytes& inputByteArray);
  // The reverse of Encrypt.
  static Bytes Decrypt(Text pToDecrypt);
  // What follows the first character of the last `split` in the path; the whole path when it has none.
  static std::string GetSubPath(Text path, Text split);
  static std::string SkipLastSymble(Text str);  // without the characters behind its last ASCII letter

  static void Describe(Engine::TypeInfo<CFileUtil>& type);
};
