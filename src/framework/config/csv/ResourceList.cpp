/*
 * Reads the binary resource list into one table, writes such a list, and answers lookups by id or
 * name. Read parses every record before it touches the table, so a list that breaks off halfway
 * changes nothing. The lookups search the same table that Read fills, held in the engine's fresh
 * state.
 */
#include "framework/config/csv/ResourceList.h"

#include <optional>

#include "base/containers/JGameStream.h"
#include "engine/device/ContentMistakes.h"
#include "engine/scene/FreshState.h"

namespace MavoGame {
namespace {

struct ResourceListState {
  std::shared_ptr<AllResInfoCsv> table = AllResInfoCsv::CreateCSV();
};

std::optional<RecordList<ResInfo>> ReadResourceRecords(JGameStream stream) {
  int32_t count = 0;
  // An empty record is the yardstick for the count. If it took 20 bytes and 100 were left, a count
  // of 6 would be refused before memory is set aside for the records.
  if (stream.ReadInt(count) != sizeof(count) || count < 0 || count > stream.GetRest() / ResInfo().SavedSize()) {
    return std::nullopt;
  }
  RecordList<ResInfo> records(count);
  for (std::shared_ptr<ResInfo>& record : records) {
    record = std::make_shared<ResInfo>();
    if (!record->Load(stream)) return std::nullopt;
  }
  return records;
}

}  // namespace

bool ResourceList::Read(std::span<const uint8_t> bytes) {
  if (bytes.empty()) return false;
  const auto records = ReadResourceRecords(JGameStream(Engine::Bytes(bytes.begin(), bytes.end())));
  if (!records) {
    Engine::ReportMistake("The fight game's resource list is damaged: a count or a length reaches past its end");
    return false;
  }
  AllResInfoCsv& table = *Table();
  // Both maps are emptied by hand, since the table's own Clear would keep the ids. A valid list
  // with a count of 0 gets this far too: it empties the maps and Read gives false.
  table.m_mapIDResInfo.Clear();
  table.m_mapNameResInfo.Clear();
  for (const std::shared_ptr<ResInfo>& record : *records) {
    // A repeated id drops the whole record, its name included: after 7 "a", a record 7 "b" cannot
    // be found as "b". A repeated name under a new id stays reachable by that id only.
    if (table.m_mapIDResInfo.Contains(record->nResID)) {
      Engine::ReportMistake("重复的资源ID---" + std::to_string(record->nResID));
      continue;
    }
    table.m_mapIDResInfo.Add(record->nResID, record);
    if (!record->strName.empty() && !table.m_mapNameResInfo.Contains(record->strName)) {
      table.m_mapNameResInfo.Add(record->strName, record);
    }
  }
  return !table.m_mapIDResInfo.IsEmpty();
}

Engine::Bytes ResourceList::Write(const RecordList<ResInfo>& resources) {
  // The size is summed beforehand so that the stream is made once for all records. Entries must
  // not be null, and repeated ids are written as they come.
  int32_t size = sizeof(int32_t);
  for (const auto& resource : resources) size += resource->SavedSize();
  JGameStream stream(size);
  stream.WriteInt(static_cast<int32_t>(resources.size()));
  for (const auto& resource : resources) resource->Save(stream);
  return std::move(*stream.GetBuffer());
}

std::shared_ptr<ResInfo> ResourceList::GetResInfo(int32_t nResID) {
  std::shared_ptr<ResInfo> info = FindRecord(&Table()->m_mapIDResInfo, nResID);
  if (!info) Engine::ReportMistake("无法获取资源:" + std::to_string(nResID));
  return info;
}

std::shared_ptr<ResInfo> ResourceList::GetResInfo(std::string_view strResName) {
  std::shared_ptr<ResInfo> info = FindRecord(&Table()->m_mapNameResInfo, strResName);
  if (!info) Engine::ReportMistake("无法获取资源:" + std::string(strResName));
  return info;
}

const std::shared_ptr<AllResInfoCsv>& ResourceList::Table() {
  return Engine::FreshState<ResourceListState>().table;
}

}  // namespace MavoGame
