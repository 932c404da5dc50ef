#pragma once

#include <functional>
#include <string_view>

#include "cardbattle/buffs/core/Buff.h"
#include "cardbattle/buffs/core/BuffHooks.h"
#include "cardbattle/buffs/core/BuffTypes.h"
#include "engine/values/Dictionary.h"

// What is known of one effect id.
struct BuffKind {
  std::string_view name;        // the member of EnumBSMBuffType
  std::string_view class_name;  // for logs and tests; several ids may share one
  std::function<Buff*(BattleArena&)> make;
  uint32_t hooks = 0;
};

// Makes buffs by their effect ids. Each folder of kinds says once, in one function, which ids it serves:
//
//   void AddTimedKinds(BuffRegistry& kinds) {
//     kinds.Add<BSMBuffEvil>(EnumBSMBuffType::Evil);
//     for (const PeriodicRow& row : kPeriodicRows) kinds.Add<PeriodicBuff>(row.effect_id, &row);
//   }
class BuffRegistry {
 public:
  // All kinds, gathered at the first call. Battles on several threads read them, so only tests add any later.
  static BuffRegistry& Instance();

  // Buffs of this id are objects of this class, made with these arguments. An id has one class: the last that is added.
  template <class Kind, class... Args>
  void Add(int32_t effect_id, Args... args) {
    AddMaker(
        effect_id, [args...](BattleArena& arena) { return arena.New<Kind>(args...); }, Buffs::HooksOf<Kind>());
  }

  static bool IsKnown(int32_t effect_id);                                            // though it may give no buff
  const BuffKind* Find(int32_t effect_id) const { return m_kinds.Find(effect_id); }  // null: the id gives no buff

 private:
  BuffRegistry();
  void AddMaker(int32_t effect_id, std::function<Buff*(BattleArena&)> make, uint32_t hooks);

  Engine::Dictionary<int32_t, BuffKind> m_kinds;
};

namespace BSMBuffFactory {

// A new buff that knows its battle and nothing else yet. Null for an id that gives none.
Buff* GetBuffByEffectId(int32_t effect_id, LogicBattleManager* manager);
// A dummy buff that only lends its icon to the view, made at the first call and kept in the slot.
Buff* GetFakeBuff(Buff*& slot, int32_t type, LogicBattleManager* manager);

}  // namespace BSMBuffFactory
