#pragma once

#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "assets/update/ContentRecords.h"
#include "core/json/JSONObject.h"

namespace Assets {

// Which version of each package the device has: the record "asset_info_pkg.json", with the entry of the meta that
// announced it, and the digests of the lists of files that the device has.
//
// An "op_md5" is a name that any server can give to any content, and a list can be damaged or left over from an older
// program. So the list itself proves the version: its digest is the announced "op_md5", as our publisher computes it.
// Other publishers may compute that in their own way. Then the device must have the unchanged list of the very archive
// that is announced: the entry's "md5" is that of the archive which was unpacked, and "list_md5" is the digest that its
// list had. Only the records of older programs, which lack "list_md5", are believed when both digests of the entry are
// announced. Scripts can write all this, so it doesn't count where the publisher is known to be ours.
class PackageVersions {
 public:
  PackageVersions() = default;
  PackageVersions(const JSONObject& record, const SvrFilePkgDict& lists);  // a valid record

  enum class Publisher { Ours, Unknown };
  bool IsUpToDate(const JSONObject& announced, std::string_view package,
                  Publisher publisher = Publisher::Unknown) const;
  bool HasList(std::string_view package, const SvrFilePkg& files) const;  // this very one
  // Whether the list is known to be the one that came with the version.
  bool IsProven(std::string_view package) const;
  bool IsDamaged(std::string_view package) const;         // the list is known to be another one
  std::string ArchiveOf(std::string_view package) const;  // the digest of the one that the list came in, if proven
  // The packages of which the device has a list, and the version of all of them together.
  std::vector<std::string> Packages() const;
  std::string OfAll() const { return m_lists.empty() ? std::string() : VersionOfContent(m_lists); }

  void SetList(std::string_view package, const SvrFilePkg& files);
  // Notes that the present list belongs to this entry of a meta.
  void SetEntry(std::string_view package, const JSONObject& entry);
  // The same for all entries, which have come with their lists.
  void TakeAllLists();
  // For a version that is up to date: takes over the "op_md5" by which the server calls it now. False when it has it.
  bool Rename(std::string_view package, const JSONObject& announced);
  void RemoveEntry(std::string_view package);  // the next loading takes the package anew
  void Remove(std::string_view package);

  // Writes the record. It comes first without the versions whose lists are still to be written, because older programs
  // take a record beside another version's list for a pair.
  bool WriteUnsure() const;
  bool Write() const;
  std::set<std::string, std::less<>> TakeChanged() { return std::exchange(m_changed, {}); }

 private:
  JSONObject EntryOf(std::string_view package) const;

  JSONObject m_record{JSONObject::Type::OBJECT};
  ListDigests m_lists;
  std::set<std::string, std::less<>> m_changed;  // packages whose lists are not written yet
};

}  // namespace Assets
