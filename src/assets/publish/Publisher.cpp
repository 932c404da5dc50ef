#include "assets/publish/Publisher.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <limits>
#include <map>
#include <set>

#include "assets/files/AssetNames.h"
#include "assets/files/CFileUtil.h"
#include "assets/publish/FightBundles.h"
#include "assets/update/ContentRecords.h"
#include "core/cipher/Coder.h"
#include "core/cipher/Digests.h"
#include "core/json/JSONObject.h"
#include "engine/content/Packer.h"
#include "engine/content/ZipWriter.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/values/Characters.h"
#include "engine/values/RecordJson.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"

using Engine::Bytes;
using Engine::Files;

namespace Assets {
namespace {

// For the files that scripts read with MVUtil.GetStaticFile: gzipped, then enciphered. The client needs no such mark.
constexpr const char* kFeatureCoded = ".coded";

// All files are prepared in a folder beside the target, one at a time, and moved over when nothing can be refused any
// more. Whoever publishes into the same target meanwhile waits for the end of that.
class Staging {
 public:
  explicit Staging(const std::string& target)
      : m_folder((std::filesystem::weakly_canonical(std::filesystem::absolute(target)) / "").parent_path().string() +
                 ".publishing") {
    while (!Lock()) close(m_lock);
    for (const std::string& file : Files::ListFiles(m_folder)) Files::Delete(m_folder + "/" + file);  // of a killed run
  }
  ~Staging() {
    try {
      Files::Delete(m_folder);
    } catch (const Engine::Error& error) {
      Engine::Log::Warning(error.Message());
    }
    close(m_lock);
  }
  Staging(const Staging&) = delete;
  Staging& operator=(const Staging&) = delete;

  std::string NewPath() { return m_folder + "/" + std::to_string(m_count++); }
  std::string Write(const Bytes& bytes) {
    const std::string path = NewPath();
    Files::Write(path, bytes);
    return path;
  }

 private:
  // Waits until no other process has the folder. False when that one has deleted it, and another may be there by now.
  bool Lock() {
    Files::CreateFolder(m_folder);
    m_lock = open(m_folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (m_lock < 0) return errno != ENOENT;
    flock(m_lock, LOCK_EX);  // some file systems know no locks: one process can publish there all the same
    struct stat locked, present;
    return fstat(m_lock, &locked) != 0 || (stat(m_folder.c_str(), &present) == 0 && present.st_ino == locked.st_ino);
  }

  std::string m_folder;
  int m_lock = -1;
  int32_t m_count = 0;
};

struct PublishedFile {
  std::string key;
  std::string path;  // of the staged file, as it is served
  SvrFileItem item;
};
using PublishedPackage = std::map<std::string, PublishedFile>;  // by name
using PublishedContent = std::map<std::string, PublishedPackage>;

SvrFileItem ItemOf(const std::string& path, const std::string& name) {
  const int64_t size = Files::Size(path);
  // The client takes an empty file for a missing one.
  if (size == 0 || size > std::numeric_limits<int32_t>::max()) {
    throw Engine::FormatError("\"" + name + "\" is empty or larger than 2 GB.");
  }
  const std::string md5 = GetFileMd5(path);
  return {static_cast<int32_t>(size), std::stoll(md5.substr(0, 8), nullptr, 16), md5};
}

// `path` is that of the source inside its package, with its features.
void AddAsset(Staging& staging, PublishedPackage& package, const std::string& folder, const std::string& path) {
  const std::string prefix = path.substr(0, path.rfind('/') + 1), source = folder + "/" + path;
  const std::string_view fileName = AfterLast(path, '/'), param = ParamOfKey(fileName);
  const std::string name = Engine::ToLower(NameOfPath(prefix + std::string(NameOfKey(fileName))));
  if (!IsSafeName(name) || name.find(SPLIT) != name.npos || name.ends_with('-') || package.contains(name)) {
    throw Engine::FormatError("\"" + source + "\" cannot have the name \"" + name + "\", or another asset has it.");
  }
  Bytes bytes = Files::FolderExists(source) ? Engine::Packer::BundleOf(source, prefix, BeforeLast(name, '.'))
                                            : Files::ReadBytes(source);
  if (name.ends_with(".lua")) bytes = CFileUtil::CompressBytes(CFileUtil::EncryptLua(std::move(bytes), name));
  if (HasFeature(param, kFeatureCoded)) bytes = Coder::SetBytes(Coder::Compress(bytes));
  if (HasFeature(param, FEATURE_ZIP)) bytes = CFileUtil::CompressBytes(bytes);
  const std::string staged = staging.Write(bytes);
  package[name] = {(name + SPLIT).append(param), staged, ItemOf(staged, source)};
}

void AddAssetsBelow(Staging& staging, PublishedPackage& package, const std::string& folder, const std::string& prefix) {
  for (const std::string& file : Files::ListFiles(folder + "/" + prefix))
    AddAsset(staging, package, folder, prefix + file);
  for (const std::string& inner : Files::ListFolders(folder + "/" + prefix)) {
    if (NameOfKey(inner).ends_with(kBundleExtension)) {
      AddAsset(staging, package, folder, prefix + inner);
    } else {
      AddAssetsBelow(staging, package, folder, prefix + inner + "/");
    }
  }
}

void AddFightBundles(Staging& staging, PublishedContent& content, const std::string& folder) {
  const auto isPublished = [&](std::string_view package, std::string_view name) {
    const auto found = content.find(std::string(package));
    return found != content.end() && found->second.contains(std::string(name));
  };
  for (auto& [package, name, bytes] : MakeFightBundles(folder, isPublished)) {
    const std::string staged = staging.Write(bytes);
    content[package][name] = {name + SPLIT, staged, ItemOf(staged, name)};
  }
}

// A player could never fetch or keep an asset of such a name, and would wait for it in the loading screen for ever.
void CheckNames(const PublishedContent& content, const std::string& baseVersion) {
  for (const auto& [package, assets] : content) {
    for (const auto& [name, file] : assets) {
      const std::string words = package + file.key;
      const bool fitsUrl = words.find_first_of("#?") == words.npos && Engine::RepairText(words) == words;
      if (!fitsUrl || name.ends_with(PERSIST_EXP) || name == FileListName(package) ||
          name == ArchiveName(package, baseVersion)) {
        throw Engine::FormatError("\"" + file.key + "\" of package \"" + package +
                                  "\" cannot be published under that name.");
      }
    }
  }
}

// Without a word such a file, a font of the system for instance, would be withdrawn from all players.
void WarnOfDeadLinks(const std::string& source) {
  constexpr auto kOptions = std::filesystem::directory_options::follow_directory_symlink;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(source, kOptions)) {
    if (entry.exists()) continue;
    Engine::Log::Warning("\"" + entry.path().string() + "\" is left out: it links to a file that is missing.");
  }
}

PublishedContent ReadSources(const Publisher& publisher, Staging& staging) {
  PublishedContent content;
  for (const std::string& source : publisher.sources) {
    const std::vector<std::string> names = Files::ListFolders(source);
    WarnOfDeadLinks(source);
    for (const std::string& name : names) {
      PublishedPackage package;
      AddAssetsBelow(staging, package, source + "/" + name, "");
      package.merge(content[name]);  // which takes only the names that it lacks
      content[name] = std::move(package);
    }
  }
  if (!publisher.fightFolder.empty()) AddFightBundles(staging, content, publisher.fightFolder);
  CheckNames(content, publisher.baseVersion);
  return content;
}

std::string ShippedFileOf(const std::string& name, const PublishedFile& file) {
  return ShippedName(name) + (HasFeature(ParamOfKey(file.key), FEATURE_ZIP) ? FEATURE_ZIP : "");
}

// One of "a@b.txt" and "a/b.txt" would replace the other.
void CheckShippedNames(const PublishedContent& content) {
  for (const auto& [package, assets] : content) {
    std::set<std::string> names;
    for (const auto& [name, file] : assets) {
      if (names.insert(ShippedFileOf(name, file)).second) continue;
      throw Engine::FormatError("\"" + file.key + "\" of package \"" + package +
                                "\" cannot be shipped beside another file of nearly the same name.");
    }
  }
}

SvrFilePkg ListOf(const PublishedPackage& package) {
  SvrFilePkg list;
  for (const auto& [name, file] : package) list._Dict().Add(file.key, file.item);
  return list;
}

struct PublishedArchive {
  std::string path;  // of the staged file
  SvrFileItem item;
  JSONObject entry{JSONObject::Type::OBJECT};  // in the meta and in the package record
};

PublishedArchive ArchiveOf(const Publisher& publisher, Staging& staging, const std::string& name,
                           const PublishedPackage& package) {
  const std::string list = PackageFileList{publisher.url, publisher.url_bak, ListOf(package)}.Write();
  std::vector<Engine::ZipFileEntry> entries = {{FileListName(name), staging.Write({list.begin(), list.end()})}};
  for (const auto& [assetName, file] : package) {
    if (!HasFeature(ParamOfKey(file.key), FEATURE_OPTION)) entries.push_back({file.key, file.path});
  }
  PublishedArchive archive;
  archive.path = staging.NewPath();
  Engine::WriteZipFile(archive.path, entries, {.level = 6});
  archive.item = ItemOf(archive.path, name);
  archive.entry.AddField("md5", JSONObject::StringJson(archive.item.md5));
  archive.entry.AddField("size", archive.item.size);
  archive.entry.AddField("ts", JSONObject::StringJson(std::to_string(archive.item.ts)));
  // It leaves out the URLs: a package that has only moved is not fetched again.
  archive.entry.AddField("op_md5", JSONObject::StringJson(DigestOfList(ListOf(package))));
  return archive;
}

// Names carry a stamp of the content, so most files of an update are served already. They stay as they are: replacing
// thousands keeps a busy disk waiting, and caches and mirrors would take them for new.
void PutInto(const std::string& folder, const std::string& key, const std::string& staged, const SvrFileItem& item) {
  const std::string path = folder + key + "." + std::to_string(item.ts);
  const bool isServed = Files::FindSize(path) == item.size && GetFileMd5(path) == item.md5;
  if (!isServed) Files::Move(staged, path);
}

}  // namespace

void Publisher::Ship(const std::string& target) const {
  const JSONObject packageRecord(JSONObject::Type::OBJECT), entries(JSONObject::Type::OBJECT);
  SvrFileDict list{url, url_bak, {}};
  LocalPkgDict shipped;
  Staging staging(target);
  const PublishedContent content = ReadSources(*this, staging);
  CheckShippedNames(content);
  for (const auto& [name, package] : content) {
    const PublishedArchive archive = ArchiveOf(*this, staging, name, package);
    entries.AddField(name, archive.entry);
    Files::Delete(archive.path);  // only the record is shipped
    list.pkg._Dict().Add(name, ListOf(package));
  }
  Files::CreateFolder(target);
  for (const auto& [name, package] : content) {
    Files::CreateFolder(target + "/" + name);
    for (const auto& [assetName, file] : package) {
      const bool isZipped = HasFeature(ParamOfKey(file.key), FEATURE_ZIP);
      Files::Move(file.path, target + "/" + name + "/" + ShippedFileOf(assetName, file));
      shipped._Dict()[name]._Dict().Add(isZipped ? ZippedKey(assetName, ParamOfKey(file.key)) : file.key,
                                        {file.item.size, file.item.md5});
    }
  }
  packageRecord.AddField("pkg", entries);
  Files::WriteSafely(target + "/" + ASSET_FILE_NAME, Engine::ToJson(shipped));
  Files::WriteSafely(target + "/" + SVR_FILE_LIST_UTILITY_NAME, Engine::ToJson(list));
  Files::WriteSafely(target + "/" + ASSET_PKG_NAME, packageRecord.print());
}

void Publisher::Serve(const std::string& target) const {
  const JSONObject meta(JSONObject::Type::OBJECT), entries(JSONObject::Type::OBJECT);
  Staging staging(target);
  const PublishedContent content = ReadSources(*this, staging);
  std::map<std::string, PublishedArchive> archives;
  ListDigests lists;
  for (const auto& [name, package] : content) {
    archives[name] = ArchiveOf(*this, staging, name, package);
    lists[name] = DigestOfList(ListOf(package));
  }
  Files::CreateFolder(target);
  for (const auto& [name, package] : content) {
    const std::string folder = target + "/" + name + "/";
    Files::CreateFolder(folder);
    for (const auto& [assetName, file] : package) PutInto(folder, file.key, file.path, file.item);
    const PublishedArchive& archive = archives[name];
    PutInto(folder, ArchiveName(name, baseVersion), archive.path, archive.item);
    entries.AddField(name, archive.entry);
  }
  meta.AddField("pkg", entries);
  meta.AddField("url", JSONObject::StringJson(url));
  meta.AddField("url_bak", JSONObject::StringJson(url_bak));
  meta.AddField("file_url", JSONObject::StringJson(url));
  meta.AddField("file_url_bak", JSONObject::StringJson(url_bak));
  meta.AddField("version", JSONObject::StringJson(VersionOfContent(lists)));
  meta.AddField("base_version", JSONObject::StringJson(baseVersion));
  meta.AddField("reload_flag", reloadsClients ? 1 : 0);
  // Last, so that it never announces what is not there yet; and at once, because clients read it while it is replaced.
  Files::WriteSafely(target + "/meta.json", meta.print());
}

}  // namespace Assets
