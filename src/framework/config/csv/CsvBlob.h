#pragma once

#include "framework/config/csv/CsvMgr.h"

namespace MavoGame {

// The "allcsvinfo" blob in which all tables travel: a count, then for each table its id, the length of its text and the
// text. Numbers are 32 bits, lowest byte first.
//
//   CsvBlob::Read(CsvBlob::FromFolder("content/fight/tables"), CsvMgr::Instance()->m_mapCSV);
class CsvBlob {
 public:
  struct Entry {
    int32_t id;
    std::string text;
  };

  // Loads each text into the table of its id; unknown ids are skipped, and a text that does not parse is logged. False
  // for an empty or damaged blob, whose tables before the damage stay. A strict cell or a refused key throws.
  static bool Read(std::span<const uint8_t> blob, const CsvMgr::Tables& tables);

  static Engine::Bytes Write(std::span<const Entry> entries);
  // The blob of the registered tables that have a file "<class name>.csv" in the folder.
  static Engine::Bytes FromFolder(const std::string& folder);
};

}  // namespace MavoGame
