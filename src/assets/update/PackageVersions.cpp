/*
 * Joins two sources about each package: the entry in the JSON record, under "pkg", and the digest
 * of its file list, which is computed from the list and never read from the record. The setters
 * work in memory only; the two write methods put the record on the disk.
 */
#include "assets/update/PackageVersions.h"

#include "assets/files/AssetNames.h"
#include "assets/update/StorePaths.h"

namespace Assets {

PackageVersions::PackageVersions(const JSONObject& record, const SvrFilePkgDict& lists) : m_record(record) {
  for (const auto& [package, files] : lists._Dict()) m_lists[package] = DigestOfList(files);
}

// Null when "pkg" or the entry is missing or is no object, so callers test only for null.
JSONObject PackageVersions::EntryOf(std::string_view package) const {
  const JSONObject packages = PackagesOf(m_record);
  const JSONObject entry = JSONObject::IsObject(packages) ? packages.GetField(package) : nullptr;
  return JSONObject::IsObject(entry) ? entry : nullptr;
}

bool PackageVersions::IsUpToDate(const JSONObject& announced, std::string_view package, Publisher publisher) const {
  const JSONObject entry = EntryOf(package);
  const auto list = m_lists.find(package);
  if (!entry || list == m_lists.end()) return false;
  // This match suffices for either publisher. Otherwise, with a list digest "c", an announced
  // "op_md5" of "b" and the same "md5" on both sides, Unknown passes if the entry has an "op_md5",
  // and Ours doesn't.
  if (list->second == RequireText(announced, "op_md5")) return true;
  // Without an "op_md5" an older program has left it beside another version's list.
  return publisher == Publisher::Unknown && entry.HasField("op_md5") &&
         entry.GetField("md5").print() == announced.GetField("md5").print();
}

std::vector<std::string> PackageVersions::Packages() const {
  std::vector<std::string> packages;
  for (const auto& [package, digest] : m_lists) packages.push_back(package);
  return packages;
}

void PackageVersions::SetList(std::string_view package, const SvrFilePkg& files) {
  m_lists.insert_or_assign(std::string(package), DigestOfList(files));
  // Marked even when the new digest equals the old one.
  m_changed.insert(std::string(package));
}

bool PackageVersions::SetEntry(std::string_view package, const JSONObject& entry) {
  // Parsed anew from its text, so the record keeps a copy of its own and both sides are compared
  // in the same printed form.
  const JSONObject taken(entry.print()), known = EntryOf(package);
  if (known && known.print() == taken.print()) return false;
  if (!JSONObject::IsObject(m_record.GetField("pkg"))) m_record.SetField("pkg", JSONObject(JSONObject::Type::OBJECT));
  m_record.GetField("pkg").SetField(package, taken);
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
  // A separate tree, so the removals below don't touch m_record.
  unsure.m_record = JSONObject(m_record.print());
  for (const std::string& package : m_changed) unsure.RemoveEntry(package);
  return unsure.Write();
}

bool PackageVersions::Write() const {
  return SaveRecord(StoreRoot() + ASSET_PKG_NAME, m_record.print());
}

}  // namespace Assets
