#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "framework/config/csv/CsvMgr.h"
#include "framework/config/csv/ResourceTables.h"

// The rows of "AssetBundleList" and "Res2AB"; null when there is none. A reload replaces the tables, so the registry is
// asked each time.
namespace Assets {

inline std::shared_ptr<MavoGame::ABDependentData> BundleRow(int32_t abId) {
  const auto table =
      MavoGame::CsvMgr::Instance()->GetCsv<MavoGame::CsvAssetBundleList>(MavoGame::eAC_CsvAssetBundleList);
  return MavoGame::FindRecord(table ? &table->m_map : nullptr, abId);
}

inline std::shared_ptr<MavoGame::Res2ABData> ResourceRow(std::string_view resPath) {
  const auto table = MavoGame::CsvMgr::Instance()->GetCsv<MavoGame::CsvRes2AB>(MavoGame::eAC_CsvRes2AB);
  return MavoGame::FindRecord(table ? &table->m_Map : nullptr, resPath);
}

}  // namespace Assets
