/*
 * Turns the server's meta into addresses, archive records and downloads. Load first reads and
 * checks the members, then sets the shared state of Catalogue and StoredRecords, and only then
 * compares the announced packages with those on the device. What is outdated is either queued in
 * UpdateFlow or, in a running game that is told to reload, only reported to the scripts. The
 * entries of each loaded meta stay in m_entries, so that an archive can be matched with its own
 * entry later.
 */
#include "assets/update/ServerMeta.h"

#include "assets/files/AssetNames.h"
#include "assets/update/AssetUpdateManager.h"
#include "assets/update/Catalogue.h"
#include "assets/update/StorePaths.h"
#include "assets/update/StoredRecords.h"
#include "assets/update/UpdateFlow.h"
#include "core/account/UrlReplaceModel.h"
#include "core/bus/MsgHelper.h"
#include "core/bus/MsgManager.h"
#include "data/servertables/BinDatabase.h"
#include "engine/scene/FreshState.h"

namespace Assets {
namespace {

constexpr std::string_view m_base_pkg_name = "base";

// Outside of "online" a back end's packages lie in a folder that is named after it. The versions on the device say
// nothing about those of another one.
bool IsUrlOfEnvironment(std::string_view url) {
  const std::string environment = UrlReplaceModel::GetEnvName();
  // For "dev" the address must contain "_dev/", for "num" it must contain "_op/". The closing
  // slash keeps a longer folder name that merely begins alike from matching.
  return environment == "online" || url.find("_" + (environment == "num" ? "op" : environment) + "/") != url.npos;
}

std::vector<AssetInfo> ArchivesOf(const JSONObject& packages, const std::string& baseVersion) {
  std::vector<AssetInfo> archives;
  for (const std::string& package : packages.keys()) {
    const JSONObject entry = packages.GetField(package);
    archives.push_back(ParseAssetPkgInfo(entry, package, ArchiveName(package, baseVersion)));
  }
  // The base version is checked with each package name. A bad package name costs only its own
  // archive, but a bad base version leaves the list empty.
  std::erase_if(archives, [&](const AssetInfo& archive) { return !CheckStoreNames(archive.m_pkg_name, baseVersion); });
  return archives;
}

ListDigests DigestsOf(const JSONObject& packages) {
  ListDigests digests;
  // Packages whose names ArchivesOf refuses are included, because the version is computed from all
  // that the meta lists.
  for (const std::string& package : packages.keys()) {
    digests[package] = RequireText(packages.GetField(package), "op_md5");
  }
  return digests;
}

std::string OptionalText(const JSONObject& object, std::string_view member) {
  const JSONObject text = object.GetField(member);
  return text.IsString() ? text.str() : std::string();
}

std::string EntryKey(const AssetInfo& archive) {
  // The digest keeps the entries of different versions of a package apart: package "lua" with
  // digest "ab" gives "lua/ab".
  return archive.m_pkg_name + "/" + archive.m_md5;
}

// The catalogue's records of the archives that the device needs. It may still have those of an earlier meta under their
// names. Our publisher is known by the meta's version, which others compute in their own way.
std::vector<AssetInfoPtr> OutdatedOf(const std::vector<AssetInfo>& archives, const JSONObject& packages,
                                     bool isOurPublisher) {
  using Publisher = PackageVersions::Publisher;
  const Publisher publisher = isOurPublisher ? Publisher::Ours : Publisher::Unknown;
  // Load must have set the new addresses by now, or the test would judge those of the former meta.
  const bool isOwnEnvironment = IsUrlOfEnvironment(Catalogue::Current().packageUrls.primary);
  std::vector<AssetInfoPtr> outdated;
  for (const AssetInfo& archive : archives) {
    AssetInfoPtr record = Catalogue::Current().Add(archive);
    if (record->m_md5 != archive.m_md5 || record->m_timestamp != archive.m_timestamp) {
      // The catalogue's record is left as it is, and the copy with the new digest and timestamp
      // goes into the result instead.
      record = std::make_shared<AssetInfo>(archive);
    }
    const JSONObject entry = packages.GetField(archive.m_pkg_name);
    // With an address of another environment the stored versions aren't asked, and every archive
    // counts as outdated.
    if (!isOwnEnvironment || !StoredRecords::Current().HasVersion(entry, archive.m_pkg_name, publisher))
      outdated.push_back(std::move(record));
  }
  return outdated;
}

}  // namespace

ServerMeta& ServerMeta::Current() {
  struct Instance : ServerMeta {};
  return Engine::FreshState<Instance>();
}

bool ServerMeta::IsAnother(const JSONObject& meta) const {
  // The comparison is of printed text. After a meta without packages m_text is empty, so any meta
  // with packages counts as another one.
  return JSONObject::IsObject(PackagesOf(meta)) && meta.print() != m_text;
}

void ServerMeta::OfferReload(const std::string& content) {
  // The content's version is the key, so a meta that is sent again with the same packages brings
  // no second message. Load empties the set while the login isn't over.
  if (!m_offered.insert(content).second) return;
  MsgManager::BroadcastToLua(MsgHelper::Action("user", "action_system_reload"), "nothing");
}

void ServerMeta::Load(const JSONObject& meta) {
  UpdateFlow& flow = UpdateFlow::Current();
  const JSONObject packages = PackagesOf(meta);
  // Without packages there is nothing to update: version and text are cleared, while addresses and
  // entries of earlier metas stay.
  if (!JSONObject::IsObject(packages)) {
    m_pkg_version.clear();
    m_text.clear();
    return flow.InitDownLoadSize();
  }

  const Catalogue::BaseUrls urls{RequireText(meta, "url"), RequireText(meta, "url_bak")};
  const std::string version = RequireText(meta, "version");
  const JSONObject reloadFlag = meta.GetField("reload_flag");
  if (!reloadFlag.IsInt()) throw Engine::FormatError("The content server's \"reload_flag\" is missing or no integer.");
  const std::vector<AssetInfo> archives = ArchivesOf(packages, RequireText(meta, "base_version"));
  // Comparing this with the announced version below tells whether the meta comes from our
  // publisher.
  const std::string content = VersionOfContent(DigestsOf(packages));
  const Catalogue::BaseUrls fileUrls{OptionalText(meta, "file_url"), OptionalText(meta, "file_url_bak")};

  // From here on shared state changes, so whatever can reject the meta for its format has to stand
  // above.
  flow.InitDownLoadSize();
  flow.EndPauses();
  Catalogue::Current().packageUrls = urls;
  StoredRecords::Current().SetAnnounced(packages.keys(), fileUrls.primary, fileUrls.backup);
  m_pkg_version = version;
  m_text = meta.print();
  for (const AssetInfo& archive : archives) {
    // The entries are stored before anything is queued, so EntryOf can answer for each queued
    // archive.
    m_entries.Set(EntryKey(archive), packages.GetField(archive.m_pkg_name).print());
  }
  const std::vector<AssetInfoPtr> outdated = OutdatedOf(archives, packages, version == content);
  // Before the login is over the archives are simply queued, and forgetting the offers lets the
  // same content be offered again in a later session. After it, a flag of 1 together with outdated
  // or withdrawn packages leads to an offer alone: nothing is queued and the file addresses stay.
  // With any other flag, or nothing to change, the code below runs as before the login.
  if (!BinDatabase::LoginOver()) {
    m_offered.clear();
  } else if (reloadFlag.AsInt() == 1 && (!outdated.empty() || StoredRecords::Current().HasWithdrawn())) {
    return OfferReload(content);
  }
  for (const AssetInfoPtr& archive : outdated) {
    if (archive->m_pkg_name == m_base_pkg_name) AssetUpdateManager::NeedReloadBase = true;
    flow.TryDownLoadAsset(archive, archive->m_priority, false, true);
  }
  // A running game that has to reload goes on with its own version, which may not lie at the new address.
  if (!fileUrls.primary.empty()) Catalogue::Current().fileUrls = fileUrls;
}

bool ServerMeta::DoubtPackage(std::string_view package) {
  // Without a loaded version nothing is doubted or remembered. With version "7", package "lua"
  // gives true once, then false until another version is loaded.
  return !m_pkg_version.empty() && m_doubted.insert(m_pkg_version + "/" + std::string(package)).second;
}

JSONObject ServerMeta::EntryOf(const AssetInfo& archive) const {
  const std::string* entry = m_entries.Find(EntryKey(archive));
  return entry ? JSONObject(*entry) : nullptr;
}

}  // namespace Assets
