#pragma once

#include <string_view>
#include <vector>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/data/BattleConfig.h"
#include "cardbattle/sim/data/RPGBattleCard.h"
#include "cardbattle/sim/unit/LogicCharacter.h"
#include "cardbattle/view/ShownThing.h"
#include "core/scene/TemplateParts.h"
#include "engine/motion/Ease.h"
#include "engine/scene/Node.h"

class RPGBattleCharacter;

// How the picture reads the battle on the screen and its configuration.
namespace CardView {

inline LogicBattleManager* Battle() {
  return LogicBattleManager::__Instance();
}
inline const RPGBattleAttackConfig& AttackConfig() {
  return RPGBattleConfig::GetAttackConfig();
}
inline const RPGBattleMapData& MapConfig() {
  return RPGBattleConfig::GetMapConfig();
}
inline bool IsOnHook() {
  return Battle() && Battle()->IsOnHookBattle();
}
inline bool IsAnybodyInFocus() {
  return Battle() && Battle()->m_time.HasFocusCharacter();
}

// Any unit may be without a view; then these are null.
RPGBattleCharacter* ViewOf(const LogicCharacter* unit);
Node* NodeOf(const LogicCharacter* unit);

// The left side, then every wave of enemies.
CharacterList UnitsOfAllWaves(const LogicBattleManager& battle);

// Entries count from 1. One that the list lacks is 0.
template <class T>
T EntryOf(const std::vector<T>& list, int32_t number) {
  return number >= 1 && number <= std::ssize(list) ? list[number - 1] : T();
}
Vector3 OffsetOf(const std::vector<fp>& numbers);
Engine::Ease EaseNamed(std::string_view name);  // an unknown one is linear

void SetFill(Node* bar, float value);  // of a progress bar; a missing one is passed over, as in TemplateParts.h

}  // namespace CardView
