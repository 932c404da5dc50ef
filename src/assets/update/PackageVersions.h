#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "assets/update/ContentRecords.h"
#include "core/json/JSONObject.h"

namespace Assets {

// Which version of each package the device has: the record "asset_info_pkg.json", with the entry of the meta that
// announced it, and the digests of the lists of files that the device has.
//
// An "op_md5" is a name that any server can give to any content, so the list itself proves the version: its digest is
// the announced "op_md5", as our publisher computes it. Other publishers may compute that in their own way. Only for
// them the record is believed, which scripts can write: the entry must name the very archive that is announced.
class PackageVersions {
 public:
  PackageVersions() = default;
  PackageVersions(const JSONObject& record, const SvrFilePkgDict& lists);  // a valid record

  enum class Publisher { Ours, Unknown };
  bool IsUpToDate(const JSONObject& announced, std::string_view package,
                  Publisher publisher = Publisher::Unknown) const;
  // The packages of which the device has a list, and the version of all of them together.
  std::vector<std::string> Packages() const;
  std::string OfAll() const { return m_lists.empty() ? std::string() : VersionOfContent(m_lists); }

  void SetList(std::string_view package, const SvrFilePkg& files);
  // Notes that the present list belongs to this entry of a meta. False when that is noted already.
  bool SetEntry(std::string_view package, const JSONObject& entry);
  void RemoveEntry(std::string_view package);  // the next loading takes the package anew
  void Remove(std::string_view package);

  // Writes the record. It comes first without the versions whose lists are still to be written, because a record beside
  // another version's list could pass for a pair.
  bool WriteUnsure() const;
  bool Write() const;
  const std::set<std::string, std::less<>>& Changed() const { return m_changed; }  // packages with another list

 private:
  JSONObject EntryOf(std::string_view package) const;

  JSONObject m_record{JSONObject::Type::OBJECT};
  ListDigests m_lists;
  std::set<std::string, std::less<>> m_changed;
};

}  // namespace Assets
