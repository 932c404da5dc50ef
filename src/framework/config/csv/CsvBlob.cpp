/*
 * Packs the texts of many tables into one run of bytes and loads them from it. The bytes hold a
 * count and then, for each table, its id, the length of its text and the text. Read and Write have
 * to agree on this layout.
 */
#include "framework/config/csv/CsvBlob.h"

#include <cstring>

#include "base/containers/JGameStream.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Files.h"
#include "framework/config/Registry.h"

namespace MavoGame {
namespace {

constexpr size_t kBlobEntryHeadSize = 2 * sizeof(int32_t);

// Takes a number off the bytes; -1 when they end inside it.
int32_t TakeBlobNumber(std::span<const uint8_t>& bytes) {
  // Too few bytes are left where they are, so the next call gives -1 too, and the checks for
  // negative counts and lengths catch a blob that is cut off. The copy also avoids an unaligned
  // read.
  int32_t number = -1;
  if (bytes.size() < sizeof(number)) return number;
  std::memcpy(&number, bytes.data(), sizeof(number));
  bytes = bytes.subspan(sizeof(number));
  return number;
}

bool RefuseBlob(const std::string& reason) {
  Engine::ReportMistake("The blob of the fight game's tables is damaged: " + reason);
  return false;
}

}  // namespace

bool CsvBlob::Read(std::span<const uint8_t> blob, const CsvMgr::Tables& tables) {
  if (blob.empty()) return false;
  const int32_t count = TakeBlobNumber(blob);
  // Each entry needs at least its 8-byte head, so 20 remaining bytes can hold 2 entries at most.
  if (count < 0 || static_cast<size_t>(count) > blob.size() / kBlobEntryHeadSize) {
    return RefuseBlob("it cannot hold " + std::to_string(count) + " tables");
  }
  for (int32_t entry = 0; entry < count; ++entry) {
    const int32_t id = TakeBlobNumber(blob);
    const int32_t length = TakeBlobNumber(blob);
    // Tables from earlier entries stay loaded when this gives false.
    if (length < 0 || length > std::ssize(blob)) return RefuseBlob("it ends inside entry " + std::to_string(entry));
    const std::shared_ptr<CsvExWrapper> table = FindRecord(&tables, id);
    if (table && !table->Load(blob.first(length))) {
      Engine::ReportMistake("策划请注意**************************加载csv错误:" + CsvMgr::Instance()->GetName(id));
    }
    // Moves on even if the id is unknown or the table failed to load, so later entries are still
    // read.
    blob = blob.subspan(length);
  }
  return true;
}

Engine::Bytes CsvBlob::Write(std::span<const Entry> entries) {
  // Adds up the whole size first: one text of 10 bytes needs 4 + 8 + 10 = 22.
  size_t size = sizeof(int32_t);
  for (const Entry& entry : entries) size += kBlobEntryHeadSize + entry.text.size();
  JGameStream stream{Engine::Bytes(size)};
  stream.WriteInt(static_cast<int32_t>(entries.size()));
  for (const Entry& entry : entries) {
    stream.WriteInt(entry.id);
    stream.WriteString(entry.text);
  }
  return std::move(*stream.GetBuffer());
}

Engine::Bytes CsvBlob::FromFolder(const std::string& folder) {
  std::vector<Entry> entries;
  for (const RegisteredTable& table : RegisteredTables()) {
    const std::string path = folder + '/' + std::string(table.className) + ".csv";
    // A table without a file gets no entry.
    if (Engine::Files::Exists(path)) entries.push_back({table.id, Engine::Files::ReadText(path)});
  }
  return Write(entries);
}

}  // namespace MavoGame
