#include "assets/module.h"

#include "assets/files/CFileUtil.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfo.h"

using Engine::Bytes;
using Engine::Pick;

namespace {

using Path = CFileUtil::Path;

// Scripts get what these fill behind the result, and a new string for what is scrambled in place.
bool UnCompressForceZipForScripts(Path raw_path, std::string_view pkg_name, Engine::Value& file_list) {
  std::vector<std::string> names;
  const bool isDone = CFileUtil::UnCompressForceZip(raw_path, pkg_name, names);
  file_list = Engine::Conversion<std::vector<std::string>>::To(names);
  return isDone;
}

bool UnCompressBytesListForScripts(const Bytes& in_bytes, Engine::Value& out_bytes) {
  CFileUtil::Entries entries;
  const bool isDone = CFileUtil::UnCompressBytesList(in_bytes, entries);
  out_bytes = Engine::Conversion<CFileUtil::Entries>::To(entries);
  return isDone;
}

std::optional<Bytes> EncryptAssetBundleForScripts(std::optional<Bytes> bytes) {
  if (bytes) CFileUtil::EncryptAssetBundle(*bytes);
  return bytes;
}

int32_t FileActionForScripts(Engine::Callback<void()> act) {
  return CFileUtil::FileAction(act);
}

}  // namespace

void CFileUtil::Describe(Engine::TypeInfo<CFileUtil>& type) {
  type.Method<&CFileUtil::CreateDirectory>("CreateDirectory");
  type.Method<&CFileUtil::SaveFile>("SaveFile");
  type.Method<&CFileUtil::AppendFile>("AppendFile");
  type.Method<&CFileUtil::AppendFileSameLine>("AppendFileSameLine");
  type.Method<&CFileUtil::DeleteFile>("DeleteFile");
  type.Method<&CFileUtil::LoadFile>("LoadFile");
  type.Method<&CFileUtil::LoadFileBytes>("LoadFileBytes");
  type.Method<&CFileUtil::LoadObject>("LoadObject");
  type.Method<&CFileUtil::LoadDecryptString>("LoadDecryptString");
  type.Method<&CFileUtil::SaveDecryptString>("SaveDecryptString");
  type.Method<&CFileUtil::TestFileAction>("TestFileAction");
  type.Method<&CFileUtil::WriteByteFile>("WriteByteFile");
  type.Method<&CFileUtil::WriteStringFile>("WriteStringFile");
  type.Method<&CFileUtil::ReadBinary>("ReadBinary").Defaults("");
  type.Method<&CFileUtil::OReadBinary>("OReadBinary").Defaults("");
  type.Method<&CFileUtil::ReadJarBytes>("ReadJarBytes");
  type.Method<&CFileUtil::ReadFileInLine>("ReadFileInLine");
  type.Method<&CFileUtil::EncryptLua>("EncryptLua");
  type.Method<&CFileUtil::LoadEncryptString>("LoadEncryptString");
  type.Method<&CFileUtil::LoadEncryptBytes>("LoadEncryptBytes");
  type.Method<&CFileUtil::SaveEncryptLua>("SaveEncryptLua");
  type.Method<&CFileUtil::CompressBytes>("CompressBytes");
  type.Method<&CFileUtil::CompressBytesList>("CompressBytesList");
  type.Method<&CFileUtil::UnCompressFile>("UnCompressFile");
  type.Method<&CFileUtil::CompressDirectory>("CompressDirectory").Defaults("", false);
  type.Method<&CFileUtil::CopyDirectory>("CopyDirectory").Defaults("", false);
  type.Method<&CFileUtil::Encrypt>("Encrypt");
  type.Method<&CFileUtil::Decrypt>("Decrypt");
  type.Method<&CFileUtil::GetSubPath>("GetSubPath");
  type.Method<&CFileUtil::SkipLastSymble>("SkipLastSymble");
  // Calls the function. 0, or -1 when it throws an error, which is reported.
  type.Method<&FileActionForScripts>("FileAction")
      .Method<Pick<bool(const std::optional<Bytes>&, Path)>(&SaveObject)>("SaveObject")
      .Method<Pick<bool(const Bytes&, int32_t, Path)>(&SaveObject)>("SaveObject")
      .Method<Pick<void(Path, Path, const Bytes&)>(&WriteBinary)>("WriteBinary")
      .Method<Pick<void(Path, const Bytes&)>(&WriteBinary)>("WriteBinary")
      .Method<Pick<std::optional<Bytes>(const Bytes&)>(&UnCompressBytes)>("UnCompressBytes")
      .Method<Pick<bool(const Bytes&, Path)>(&UnCompressBytes)>("UnCompressBytes")
      // Unpacks every file into the package's folder of the store, with ".cdel" behind its name, and also gives the
      // keys (index from 0).
      .Method<&UnCompressForceZipForScripts>("UnCompressForceZip")
      // Unpacks a zip archive, and also gives its files.
      .Method<&UnCompressBytesListForScripts>("UnCompressBytesList")
      // The bytes with the first 50 scrambled; done twice they are as before. Throws an error for fewer.
      .Method<&EncryptAssetBundleForScripts>("EncryptAssetBundle");
}

void DescribeAssetFiles(Engine::ClassRegistry& registry) {
  registry.Add<CFileUtil>();
}
