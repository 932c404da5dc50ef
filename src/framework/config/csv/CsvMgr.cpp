/*
 * Builds the registry of tables at the first call of Instance and answers lookups between ids and
 * names. Init hands each registered table to AddCSVCreate, which files the table under its id and
 * links that id with the lower-case name in both directions. After InstanceClear the next call of
 * Instance builds a new registry.
 */
#include "framework/config/csv/CsvMgr.h"

#include "engine/scene/FreshState.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"
#include "framework/config/Registry.h"

namespace MavoGame {
namespace {

struct CsvMgrState {
  std::shared_ptr<CsvMgr> instance;
};

}  // namespace

const std::shared_ptr<CsvMgr>& CsvMgr::Instance() {
  std::shared_ptr<CsvMgr>& instance = Engine::FreshState<CsvMgrState>().instance;
  if (!instance) {
    // The constructor is private, which rules out std::make_shared.
    instance.reset(new CsvMgr());
    instance->Init();
  }
  return instance;
}

void CsvMgr::InstanceClear() {
  Engine::FreshState<CsvMgrState>().instance.reset();
}

void CsvMgr::Init() {
  for (const RegisteredTable& table : RegisteredTables()) AddCSVCreate(table.id, table.name, table.create());
}

void CsvMgr::AddCSVCreate(int32_t id, std::string_view name, std::shared_ptr<CsvExWrapper> table) {
  // Checked before anything is stored, so a refused id leaves all three maps as they were. A
  // second Init without Clear would end here.
  if (m_mapCSV.Contains(id)) throw Engine::DuplicateKey(Engine::Format("a table is already registered as id {0}", id));
  m_mapCSV.Add(id, std::move(table));
  const std::string lowerName = Engine::ToLower(name);
  m_mapCSVString2Type.Set(lowerName, static_cast<eAllCSV>(id));
  m_mapCSVType2String.Set(id, lowerName);
}

void CsvMgr::Clear() {
  m_mapCSV.Clear();
  m_mapCSVString2Type.Clear();
  m_mapCSVType2String.Clear();
}

eAllCSV CsvMgr::GetType(std::string_view name) const {
  const eAllCSV* id = m_mapCSVString2Type.Find(name);
  return id ? *id : eAC_None;
}

std::string CsvMgr::GetName(int32_t id) const {
  const std::string* name = m_mapCSVType2String.Find(id);
  return name ? *name : "";
}

void CsvMgr::ThrowOtherClass(int32_t id, std::string_view wanted) {
  throw Engine::InvalidCast(Engine::Format("the table of id {0} is no {1}", id, wanted));
}

}  // namespace MavoGame
