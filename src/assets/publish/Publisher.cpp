#include "assets/publish/Publisher.h"

#include <limits>
#include <map>

#include "assets/files/AssetNames.h"
#include "assets/files/CFileUtil.h"
#include "assets/publish/FightBundles.h"
#include "assets/update/ContentRecords.h"
#include "core/cipher/Digests.h"
#include "core/json/JSONObject.h"
#include "engine/content/Packer.h"
#include "engine/content/ZipWriter.h"
#include "engine/device/Files.h"
#include "engine/values/RecordJson.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"

using Engine::Bytes;
using Engine::Files;

namespace Assets {
namespace {

struct PublishedFile {
  std::string key;
  Bytes bytes;  // as served
  SvrFileItem item;
};
using PublishedPackage = std::map<std::string, PublishedFile>;  // by name
using PublishedContent = std::map<std::string, PublishedPackage>;

SvrFileItem ItemOf(const Bytes& bytes, const std::string& name) {
  // The client takes an empty file for a missing one.
  if (bytes.empty() || bytes.size() > std::numeric_limits<int32_t>::max()) {
    throw Engine::FormatError("\"" + name + "\" is empty or larger than 2 GB.");
  }
  const std::string md5 = GetMd5(bytes);
  return {static_cast<int32_t>(bytes.size()), std::stoll(md5.substr(0, 8), nullptr, 16), md5};
}

// `path` is that of the source inside its package, with its features.
void AddAsset(PublishedPackage& package, const std::string& folder, const std::string& path) {
  const std::string prefix = path.substr(0, path.rfind('/') + 1), source = folder + "/" + path;
  const std::string_view fileName = AfterLast(path, '/'), param = ParamOfKey(fileName);
  const std::string name = Engine::ToLower(NameOfPath(prefix + std::string(NameOfKey(fileName))));
  if (!IsSafeName(name) || name.find(SPLIT) != name.npos || name.ends_with('-') || package.contains(name)) {
    throw Engine::FormatError("\"" + source + "\" cannot have the name \"" + name + "\", or another asset has it.");
  }
  Bytes bytes = Files::FolderExists(source) ? Engine::Packer::BundleOf(source, prefix, BeforeLast(name, '.'))
                                            : Files::ReadBytes(source);
  if (name.ends_with(".lua")) bytes = CFileUtil::CompressBytes(CFileUtil::EncryptLua(std::move(bytes), name));
  if (HasFeature(param, FEATURE_ZIP)) bytes = CFileUtil::CompressBytes(bytes);
  const SvrFileItem item = ItemOf(bytes, source);
  package[name] = {(name + SPLIT).append(param), std::move(bytes), item};
}

void AddAssetsBelow(PublishedPackage& package, const std::string& folder, const std::string& prefix) {
  for (const std::string& file : Files::ListFiles(folder + "/" + prefix)) AddAsset(package, folder, prefix + file);
  for (const std::string& inner : Files::ListFolders(folder + "/" + prefix)) {
    if (NameOfKey(inner).ends_with(kBundleExtension)) {
      AddAsset(package, folder, prefix + inner);
    } else {
      AddAssetsBelow(package, folder, prefix + inner + "/");
    }
  }
}

void AddFightBundles(PublishedContent& content, const std::string& folder) {
  const auto isPublished = [&](std::string_view package, std::string_view name) {
    const auto found = content.find(std::string(package));
    return found != content.end() && found->second.contains(std::string(name));
  };
  for (auto& [package, name, bytes] : MakeFightBundles(folder, isPublished)) {
    const SvrFileItem item = ItemOf(bytes, name);
    content[package][name] = {name + SPLIT, std::move(bytes), item};
  }
}

PublishedContent ReadSources(const Publisher& publisher) {
  PublishedContent content;
  for (const std::string& source : publisher.sources) {
    for (const std::string& name : Files::ListFolders(source)) {
      PublishedPackage package;
      AddAssetsBelow(package, source + "/" + name, "");
      package.merge(content[name]);  // which takes only the names that it lacks
      content[name] = std::move(package);
    }
  }
  if (!publisher.fightFolder.empty()) AddFightBundles(content, publisher.fightFolder);
  return content;
}

SvrFilePkg ListOf(const PublishedPackage& package) {
  SvrFilePkg list;
  for (const auto& [name, file] : package) list._Dict().Add(file.key, file.item);
  return list;
}

struct PublishedArchive {
  Bytes bytes;
  SvrFileItem item;
  JSONObject entry{JSONObject::Type::OBJECT};  // in the meta and in the package record
};

PublishedArchive ArchiveOf(const Publisher& publisher, const std::string& name, const PublishedPackage& package) {
  const std::string list = PackageFileList{publisher.url, publisher.url_bak, ListOf(package)}.Write();
  std::vector<Engine::ZipEntry> entries = {{FileListName(name), {list.begin(), list.end()}}};
  for (const auto& [assetName, file] : package) {
    if (!HasFeature(ParamOfKey(file.key), FEATURE_OPTION)) entries.push_back({file.key, file.bytes});
  }
  PublishedArchive archive;
  archive.bytes = Engine::WriteZip(entries, {.level = 6});
  archive.item = ItemOf(archive.bytes, name);
  archive.entry.AddField("md5", JSONObject::StringJson(archive.item.md5));
  archive.entry.AddField("size", archive.item.size);
  archive.entry.AddField("ts", JSONObject::StringJson(std::to_string(archive.item.ts)));
  // Without the URLs: a package that has only moved is not fetched again.
  archive.entry.AddField("op_md5", JSONObject::StringJson(GetMd5(PackageFileList{"", "", ListOf(package)}.Write())));
  return archive;
}

}  // namespace

void Publisher::Ship(const std::string& target) const {
  const JSONObject packageRecord(JSONObject::Type::OBJECT), entries(JSONObject::Type::OBJECT);
  SvrFileDict list{url, url_bak, {}};
  LocalPkgDict shipped;
  Files::CreateFolder(target);
  for (const auto& [name, package] : ReadSources(*this)) {
    Files::CreateFolder(target + "/" + name);
    for (const auto& [assetName, file] : package) {
      const bool isZipped = HasFeature(ParamOfKey(file.key), FEATURE_ZIP);
      Files::Write(target + "/" + name + "/" + ShippedName(assetName) + (isZipped ? FEATURE_ZIP : ""), file.bytes);
      shipped._Dict()[name]._Dict().Add(isZipped ? ZippedKey(assetName, ParamOfKey(file.key)) : file.key,
                                        {file.item.size, file.item.md5});
    }
    entries.AddField(name, ArchiveOf(*this, name, package).entry);
    list.pkg._Dict().Add(name, ListOf(package));
  }
  packageRecord.AddField("pkg", entries);
  Files::Write(target + "/" + ASSET_FILE_NAME, Engine::ToJson(shipped));
  Files::Write(target + "/" + SVR_FILE_LIST_UTILITY_NAME, Engine::ToJson(list));
  Files::Write(target + "/" + ASSET_PKG_NAME, packageRecord.print());
}

void Publisher::Serve(const std::string& target) const {
  const JSONObject meta(JSONObject::Type::OBJECT), entries(JSONObject::Type::OBJECT);
  Files::CreateFolder(target);
  for (const auto& [name, package] : ReadSources(*this)) {
    const std::string folder = target + "/" + name + "/";
    Files::CreateFolder(folder);
    for (const auto& [assetName, file] : package)
      Files::Write(folder + file.key + "." + std::to_string(file.item.ts), file.bytes);
    const PublishedArchive archive = ArchiveOf(*this, name, package);
    Files::Write(folder + ArchiveName(name, baseVersion) + "." + std::to_string(archive.item.ts), archive.bytes);
    entries.AddField(name, archive.entry);
  }
  meta.AddField("pkg", entries);
  meta.AddField("url", JSONObject::StringJson(url));
  meta.AddField("url_bak", JSONObject::StringJson(url_bak));
  meta.AddField("version", JSONObject::StringJson(GetMd5(entries.print()).substr(0, 8)));
  meta.AddField("base_version", JSONObject::StringJson(baseVersion));
  meta.AddField("reload_flag", reloadsClients ? 1 : 0);
  // Last, so that it never announces what is not there yet.
  Files::Write(target + "/meta.json", meta.print());
}

}  // namespace Assets
