/*
 * Reads the battle tables that are current at each call and turns a null row into a KeyMissing
 * that names it, so callers get plain references and need no null checks.
 */
#include "cardbattle/sim/data/TableRows.h"

#include <string>

#include "engine/values/Error.h"

namespace {

[[noreturn]] void ThrowMissing(const std::string& name) {
  throw Engine::KeyMissing("no " + name + " in the battle tables");
}

template <class Row>
const Row& Found(const Row* row, const char* name) {
  if (!row) ThrowMissing(name);
  return *row;
}
template <class Row>
const Row& Found(const Row* row, const char* name, int32_t id) {
  // The brackets build a std::string first, as two C strings can't be added: "hero" and 7 give "no
  // hero 7 in the battle tables".
  if (!row) ThrowMissing(name + (" " + std::to_string(id)));
  return *row;
}

}  // namespace

const GameMaxHero& TableRows::Hero(int32_t type_id) {
  return Found(BattleTables::Current().GetMaxHeroByID(type_id), "hero", type_id);
}

const BattleTitan& TableRows::Titan(int32_t type_id) {
  return Found(BattleTables::Current().GetTitanByID(type_id), "titan", type_id);
}

int32_t TableRows::Basic(size_t position) {
  return Found(BattleTables::Current().GetBasicCobra(), "basic list").at(position);
}

const BattleConstCobra& TableRows::Const() {
  return Found(BattleTables::Current().GetBattleConstCobra(), "constants");
}
