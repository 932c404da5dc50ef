#pragma once

#include "framework/config/csv/ResourceTables.h"

namespace MavoGame {

// The "allresinfo" list of all resources: a count and the records of ResInfo::Save. The list that was read last answers
// the lookups of the whole program.
class ResourceList {
 public:
  // The first record of an id or a name wins. False when no record results; no bytes, or damaged ones, leave the old
  // list.
  static bool Read(std::span<const uint8_t> bytes);
  static Engine::Bytes Write(const RecordList<ResInfo>& resources);

  // A miss is logged and gives null.
  static std::shared_ptr<ResInfo> GetResInfo(int32_t nResID);
  static std::shared_ptr<ResInfo> GetResInfo(std::string_view strResName);
  // Its maps by id and by name hold the list.
  static const std::shared_ptr<AllResInfoCsv>& Table();
};

}  // namespace MavoGame
