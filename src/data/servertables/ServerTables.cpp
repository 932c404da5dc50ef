/*
 * Answers the core's questions by forwarding them to BinDatabase, Database and SvrMetaManager, and
 * stores nothing itself.
 */
#include "data/servertables/ServerTables.h"

#include "data/servertables/Database.h"
#include "data/tables/SvrMetaManager.h"

bool ServerTables::LoginOver() {
  return BinDatabase::LoginOver();
}

int32_t ServerTables::UserId() {
  return BinDatabase::UserId();
}

// Returns a copy. The shared item keeps its bytes, so a second call gives them again unless a
// reader has released them.
std::optional<std::vector<uint8_t>> ServerTables::TakeTable(std::string_view name) {
  const TableBytes data = Database::GetTable(name, true)->m_data;
  return data ? std::optional(*data) : std::nullopt;
}

std::string ServerTables::MetaVersion() {
  return SvrMetaManager::MetaVersion();
}
