#include "cardbattle/sim/data/TableRows.h"

#include <string>

#include "engine/values/Error.h"

namespace {

template <class Row>
const Row& Found(const Row* row, const std::string& name) {
  if (!row) throw Engine::KeyMissing("no " + name + " in the battle tables");
  return *row;
}

}  // namespace

const GameMaxHero& TableRows::Hero(int32_t type_id) {
  return Found(BattleTables::Current().GetMaxHeroByID(type_id), "hero " + std::to_string(type_id));
}

const BattleTitan& TableRows::Titan(int32_t type_id) {
  return Found(BattleTables::Current().GetTitanByID(type_id), "titan " + std::to_string(type_id));
}

int32_t TableRows::Basic(size_t position) {
  return Found(BattleTables::Current().GetBasicCobra(), "basic list").at(position);
}

const BattleConstCobra& TableRows::Const() {
  return Found(BattleTables::Current().GetBattleConstCobra(), "constants");
}
