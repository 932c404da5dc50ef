#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "assets/update/AssetInfo.h"
#include "assets/update/StoredFiles.h"
#include "base/containers/Serialization.h"
#include "engine/values/TypeInfoFwd.h"

class JSONObject;

// The records of the store and of the shipped folder, as the client and the publisher write them. Maps go from package
// name to asset key to item.

struct SvrFileItem {
  int32_t size = 0;
  int64_t ts = 0;
  std::string md5;

  static void Describe(Engine::TypeInfo<SvrFileItem>& type);
};
using SvrFilePkg = Serialization<std::string, SvrFileItem>;
using SvrFilePkgDict = Serialization<std::string, SvrFilePkg>;

// What the server holds, and the base URLs of single files.
struct SvrFileDict {
  std::string url, url_bak;
  SvrFilePkgDict pkg;

  static void Describe(Engine::TypeInfo<SvrFileDict>& type);
};

// What the build ships.
struct LocalFileItem {
  int32_t size = 0;
  std::string md5;

  static void Describe(Engine::TypeInfo<LocalFileItem>& type);
};
using LocalFileDict = Serialization<std::string, LocalFileItem>;
using LocalPkgDict = Serialization<std::string, LocalFileDict>;

namespace Assets {

// The entry "op_<package>.json" of a package's archive: {"url", "url_bak", "file_list": {key: {"md5", "size", "ts"}}}.
struct PackageFileList {
  std::string url, url_bak;
  SvrFilePkg files;
  std::string archive = {};  // the digest of the archive that it came in; only in the lists that the store keeps

  // Throws FormatError for a text of another shape. A key or an item that cannot be used is left out with an error
  // line, and its key is added to `leftOut`.
  static PackageFileList Read(std::string_view text, std::string_view package, std::vector<std::string>& leftOut);
  std::string Write() const;
};

// Identifies what a package lists, wherever its files lie: the digest of its list without the URLs. The publisher
// announces it as the package's "op_md5".
std::string DigestOfList(const SvrFilePkg& files);
// Identifies the content of all packages. The publisher announces it as the "version" of the meta.
using ListDigests = std::map<std::string, std::string, std::less<>>;  // by package
std::string VersionOfContent(const ListDigests& digests);

// False, with an error line, for a key without "---", a name that the store cannot hold, or a size below 0.
bool CheckListedFile(std::string_view package, std::string_view key, const SvrFileItem& item);

// The record of a listed file, with status 0.
AssetInfo ParseAssetInfo(const SvrFileItem& item, std::string_view package, std::string_view key);
// The record of a package's archive, from its entry in the meta. Throws FormatError for a missing or misfit member.
AssetInfo ParseAssetPkgInfo(const JSONObject& entry, std::string_view package, std::string_view archiveName);
int32_t GetAssetInfoPriority(const AssetInfo& asset);
// Whether the game may start without the file, and fetch it when it is asked for.
bool CanWait(const AssetInfo& asset);

// The entries of the packages, in a meta or in a record of packages; no document when there are none.
JSONObject PackagesOf(const JSONObject& meta);
// A member of a JSON object from the server. Throws FormatError when it is missing or no string.
std::string RequireText(const JSONObject& object, std::string_view member);

// The status of a file, by its package's shipped and downloaded records and its path in the store.
int32_t InitAssetInfoStatus(const AssetInfo& asset, const StoredPackage& shipped, const StoredPackage& downloaded,
                            const std::string& storeFile, FileDigests& digests);

}  // namespace Assets
