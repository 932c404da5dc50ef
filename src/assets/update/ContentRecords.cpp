#include "assets/update/ContentRecords.h"

#include <limits>
#include <optional>

#include "assets/files/AssetNames.h"
#include "assets/update/StorePaths.h"
#include "core/cipher/Digests.h"
#include "core/json/JSONObject.h"
#include "engine/device/Log.h"
#include "engine/values/Characters.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"

namespace Assets {
namespace {

std::optional<int32_t> ListedSize(const JSONObject& size) {
  if (!size.IsNumber() || !(size.n() >= 0 && size.n() <= std::numeric_limits<int32_t>::max())) return std::nullopt;
  return static_cast<int32_t>(size.n());
}

std::optional<SvrFileItem> ListedItem(const JSONObject& entry) {
  if (!JSONObject::IsObject(entry)) return std::nullopt;
  const std::optional<int32_t> size = ListedSize(entry.GetField("size"));
  const JSONObject md5 = entry.GetField("md5"), stamp = entry.GetField("ts");
  if (!size || !md5.IsString() || !stamp.IsNumber()) return std::nullopt;
  return SvrFileItem{*size, stamp.l(), md5.str()};
}

bool LeaveOut(std::string_view package, std::string_view key, const char* reason) {
  Engine::Log::Error("[Download]\"" + std::string(key) + "\" of package \"" + std::string(package) +
                     "\" is left out: " + reason);
  return false;
}

}  // namespace

PackageFileList PackageFileList::Read(std::string_view text, std::string_view package,
                                      std::vector<std::string>& leftOut) {
  const JSONObject json(Engine::BytesOf(Engine::WithoutByteOrderMark(text)), false);
  if (!JSONObject::IsObject(json) || !JSONObject::IsObject(json.GetField("file_list"))) {
    throw Engine::FormatError(FileListName(package) + " is no JSON object with a \"file_list\".");
  }
  PackageFileList list{RequireText(json, "url"), RequireText(json, "url_bak"), {}};
  const JSONObject files = json.GetField("file_list"), archive = json.GetField("archive");
  if (archive.IsString()) list.archive = archive.str();
  for (const std::string& key : files.keys()) {
    const std::optional<SvrFileItem> item = ListedItem(files.GetField(key));
    if (item ? CheckListedFile(package, key, *item) : LeaveOut(package, key, "its md5, size or ts is unusable.")) {
      list.files._Dict().Set(key, *item);
    } else {
      leftOut.push_back(key);
    }
  }
  return list;
}

std::string PackageFileList::Write() const {
  const JSONObject json(JSONObject::Type::OBJECT), entries(JSONObject::Type::OBJECT);
  for (const auto& [key, item] : files._Dict()) {
    const JSONObject entry(JSONObject::Type::OBJECT);
    entry.AddField("md5", JSONObject::StringJson(item.md5));
    entry.AddField("size", item.size);
    entry.AddField("ts", item.ts);
    entries.AddField(key, entry);
  }
  json.AddField("url", JSONObject::StringJson(url));
  json.AddField("url_bak", JSONObject::StringJson(url_bak));
  json.AddField("file_list", entries);
  if (!archive.empty()) json.AddField("archive", JSONObject::StringJson(archive));
  return json.print();
}

std::string DigestOfList(const SvrFilePkg& files) {
  return GetMd5(PackageFileList{"", "", files}.Write());
}

std::string VersionOfContent(const ListDigests& digests) {
  std::string text;
  for (const auto& [package, digest] : digests) text += package + "/" + digest + "\n";
  return GetMd5(text).substr(0, 8);
}

bool CheckListedFile(std::string_view package, std::string_view key, const SvrFileItem& item) {
  const std::string_view name = NameOfKey(key);
  if (name.size() == key.size()) return LeaveOut(package, key, "its key has no \"---\".");
  if (item.size < 0) return LeaveOut(package, key, "its size is below 0.");
  return CheckStoreNames(package, IsSafeName(key) ? name : key);
}

AssetInfo ParseAssetInfo(const SvrFileItem& item, std::string_view package, std::string_view key) {
  AssetInfo asset;
  asset.m_asset_key = key;
  asset.m_asset_name = NameOfKey(key);
  asset.m_param = ParamOfKey(key);
  asset.m_pkg_name = package;
  asset.m_md5 = item.md5;
  asset.m_size = item.size;
  asset.m_timestamp = item.ts;
  asset.m_priority = GetAssetInfoPriority(asset);
  return asset;
}

AssetInfo ParseAssetPkgInfo(const JSONObject& entry, std::string_view package, std::string_view archiveName) {
  AssetInfo asset;
  asset.m_md5 = RequireText(entry, "md5");
  const std::optional<int32_t> size = ListedSize(entry.GetField("size"));
  const std::optional<int64_t> stamp = Engine::ReadInt64(RequireText(entry, "ts"));
  if (!size || !stamp) {
    throw Engine::FormatError("The \"size\" or \"ts\" of package \"" + std::string(package) + "\" is unusable.");
  }
  asset.m_asset_name = archiveName;
  asset.m_asset_type = ASSET_TYPE::PKG;
  asset.m_param = FEATURE_ZIP;
  asset.m_pkg_name = package;
  asset.m_priority = 1;
  asset.m_size = *size;
  asset.m_timestamp = *stamp;
  return asset;
}

int32_t GetAssetInfoPriority(const AssetInfo& asset) {
  return HasFeature(asset.m_param, FEATURE_FORCE) ? 10 : 0;
}

bool CanWait(const AssetInfo& asset) {
  return HasFeature(asset.m_param, FEATURE_OPTION) && !HasFeature(asset.m_param, FEATURE_FORCE);
}

JSONObject PackagesOf(const JSONObject& meta) {
  return JSONObject::IsObject(meta) ? meta.GetField("pkg") : nullptr;
}

std::string RequireText(const JSONObject& object, std::string_view member) {
  if (!JSONObject::IsObject(object) || !object.GetField(member).IsString()) {
    throw Engine::FormatError("The content server's \"" + std::string(member) + "\" is missing or no string.");
  }
  return object.GetField(member).str();
}

int32_t InitAssetInfoStatus(const AssetInfo& asset, const StoredPackage& shipped, const StoredPackage& downloaded,
                            const std::string& storeFile, FileDigests& digests) {
  if (asset.IsPackage()) return AssetInfo::kMissing;
  if (shipped.Records(asset, 0)) return AssetInfo::kShipped;
  if (downloaded.Holds(asset, storeFile, digests)) return AssetInfo::kDownloaded;
  return shipped.RecordsZipped(asset) ? AssetInfo::kShippedZipped : AssetInfo::kMissing;
}

}  // namespace Assets
