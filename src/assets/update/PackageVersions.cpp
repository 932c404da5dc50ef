#include "assets/update/PackageVersions.h"

#include "assets/files/AssetNames.h"
#include "assets/update/StorePaths.h"

namespace Assets {
namespace {

constexpr const char* kListDigest = "list_md5";

bool HasText(const JSONObject& entry, std::string_view member, std::string_view text) {
  const JSONObject value = entry.GetField(member);
  return value.IsString() && value.str() == text;
}

bool Agree(const JSONObject& entry, const JSONObject& announced, std::string_view member) {
  return HasText(entry, member, RequireText(announced, member));
}

}  // namespace

PackageVersions::PackageVersions(const JSONObject& record, const SvrFilePkgDict& lists) : m_record(record) {
  for (const auto& [package, files] : lists._Dict()) SetList(package, files);
}

JSONObject PackageVersions::EntryOf(std::string_view package) const {
  const JSONObject packages = PackagesOf(m_record);
  const JSONObject entry = JSONObject::IsObject(packages) ? packages.GetField(package) : nullptr;
  return JSONObject::IsObject(entry) ? entry : nullptr;
}

bool PackageVersions::IsUpToDate(const JSONObject& announced, std::string_view package, Publisher publisher) const {
  const JSONObject entry = EntryOf(package);
  const auto list = m_lists.find(package);
  if (!entry || list == m_lists.end()) return false;
  if (list->second == RequireText(announced, "op_md5")) return true;
  if (publisher == Publisher::Ours || !Agree(entry, announced, "md5")) return false;
  return entry.HasField(kListDigest) ? HasText(entry, kListDigest, list->second) : Agree(entry, announced, "op_md5");
}

bool PackageVersions::HasList(std::string_view package, const SvrFilePkg& files) const {
  const auto list = m_lists.find(package);
  return list != m_lists.end() && list->second == DigestOfList(files);
}

bool PackageVersions::IsProven(std::string_view package) const {
  const JSONObject entry = EntryOf(package);
  const auto list = m_lists.find(package);
  return entry && list != m_lists.end() &&
         (HasText(entry, kListDigest, list->second) || HasText(entry, "op_md5", list->second));
}

bool PackageVersions::IsDamaged(std::string_view package) const {
  const JSONObject entry = EntryOf(package);
  return entry && entry.HasField(kListDigest) && !IsProven(package);
}

std::string PackageVersions::ArchiveOf(std::string_view package) const {
  return IsProven(package) ? RequireText(EntryOf(package), "md5") : std::string();
}

std::vector<std::string> PackageVersions::Packages() const {
  std::vector<std::string> packages;
  for (const auto& [package, digest] : m_lists) packages.push_back(package);
  return packages;
}

void PackageVersions::SetList(std::string_view package, const SvrFilePkg& files) {
  m_lists.insert_or_assign(std::string(package), DigestOfList(files));
}

void PackageVersions::SetEntry(std::string_view package, const JSONObject& entry) {
  const JSONObject taken(entry.print());
  const auto list = m_lists.find(package);
  if (list != m_lists.end()) taken.SetField(kListDigest, JSONObject::StringJson(list->second));
  if (!JSONObject::IsObject(m_record.GetField("pkg"))) m_record.SetField("pkg", JSONObject(JSONObject::Type::OBJECT));
  m_record.GetField("pkg").SetField(package, taken);
  m_changed.insert(std::string(package));
}

void PackageVersions::TakeAllLists() {
  for (const auto& [package, digest] : m_lists) {
    if (const JSONObject entry = EntryOf(package)) entry.SetField(kListDigest, JSONObject::StringJson(digest));
  }
}

bool PackageVersions::Rename(std::string_view package, const JSONObject& announced) {
  const JSONObject entry = EntryOf(package);
  if (!entry || Agree(entry, announced, "op_md5")) return false;
  entry.SetField("op_md5", JSONObject::StringJson(RequireText(announced, "op_md5")));
  return true;
}

void PackageVersions::RemoveEntry(std::string_view package) {
  if (EntryOf(package)) m_record.GetField("pkg").RemoveField(package);
}

void PackageVersions::Remove(std::string_view package) {
  RemoveEntry(package);
  m_lists.erase(std::string(package));
}

bool PackageVersions::WriteUnsure() const {
  if (m_changed.empty()) return true;
  PackageVersions unsure;
  unsure.m_record = JSONObject(m_record.print());
  for (const std::string& package : m_changed) {
    if (const JSONObject entry = unsure.EntryOf(package)) entry.RemoveField("op_md5");
  }
  return unsure.Write();
}

bool PackageVersions::Write() const {
  return SaveRecord(StoreRoot() + ASSET_PKG_NAME, m_record.print());
}

}  // namespace Assets
