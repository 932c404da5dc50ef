/*
 * Keeps the table of effect ids and makes buffs from it. The constructor lets each folder of kinds
 * add its makers, AddMaker checks them against kBuffTypes, and GetBuffByEffectId looks one up and
 * runs it in the battle's arena.
 */
#include "cardbattle/buffs/core/BuffRegistry.h"

#include <string>

#include "cardbattle/buffs/calculator/ShieldKinds.h"
#include "cardbattle/buffs/modifiers/ModifierKinds.h"
#include "cardbattle/buffs/reactions/ReactionKinds.h"
#include "cardbattle/buffs/timed/TimedKinds.h"
#include "engine/values/Error.h"

namespace {

struct BuffType {
  int32_t id;
  std::string_view name, class_name;
};
constexpr BuffType kBuffTypes[] = {
#define BUFF(id, name, class_name) {id, #name, #class_name},
#include "cardbattle/buffs/core/BuffTypes.inc"
#undef BUFF
};

}  // namespace

BuffRegistry& BuffRegistry::Instance() {
  static BuffRegistry registry;
  return registry;
}

BuffRegistry::BuffRegistry() {
  // The registry is passed along because Instance() must not be called again while its static
  // object is still being built.
  AddShieldKinds(*this);
  AddModifierKinds(*this);
  AddReactionKinds(*this);
  AddTimedKinds(*this);
}

bool BuffRegistry::IsKnown(int32_t effect_id) {
  return std::ranges::find(kBuffTypes, effect_id, &BuffType::id) != std::end(kBuffTypes);
}

void BuffRegistry::AddMaker(int32_t effect_id, std::function<Buff*(BattleArena&)> make, uint32_t hooks) {
  const auto type = std::ranges::find(kBuffTypes, effect_id, &BuffType::id);
  // An id listed without a class is known to IsKnown but may not have a maker.
  if (type == std::end(kBuffTypes) || type->class_name.empty()) {
    throw Engine::ArgumentError("There are no buffs of type " + std::to_string(effect_id));
  }
  m_kinds[effect_id] = {type->name, type->class_name, std::move(make), hooks};
}

Buff* BSMBuffFactory::GetBuffByEffectId(int32_t effect_id, LogicBattleManager* manager) {
  const BuffKind* kind = BuffRegistry::Instance().Find(effect_id);
  if (!kind) return nullptr;
  Buff* buff = kind->make(manager->m_arena);
  buff->hooks = kind->hooks;
  buff->mLogicBattleManager = manager;
  return buff;
}

Buff* BSMBuffFactory::GetFakeBuff(Buff*& slot, int32_t type, LogicBattleManager* manager) {
  // Once the slot is filled, the type is ignored. A first call needs a type that has a maker.
  if (slot) return slot;
  slot = GetBuffByEffectId(type, manager);
  slot->effect_id = type;
  slot->duration_type = BSMEffectDurationType::Persistent;
  slot->show_icon = true;
  return slot;
}
