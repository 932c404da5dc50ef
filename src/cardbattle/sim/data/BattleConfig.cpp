/*
 * Gives access to the one parsed copy of the battle configuration, which Text() holds and the
 * other functions read through it.
 */
#include "cardbattle/sim/data/BattleConfig.h"

#include "cardbattle/sim/data/LoadedText.h"
#include "engine/values/RecordJson.h"
#include "engine/values/TypeInfo.h"

namespace {

// The static is built at the first call, so it does not depend on the order in which globals of
// other source files are set up.
LoadedText<RPGBattleConfigData>& Text() {
  static LoadedText<RPGBattleConfigData> text("rpg_battle_config", &Engine::FromJson<RPGBattleConfigData>,
                                              Engine::TypeOf<RPGBattleConfigData>());
  return text;
}

}  // namespace

const RPGBattleConfigData& RPGBattleConfig::GetConfig() {
  return Text().Get();
}

const RPGBattleConfigData& RPGBattleConfig::ReloadConfig() {
  Text().Load(true, false);
  return Text().Get();
}

std::optional<std::string> RPGBattleConfig::FindFault() {
  return Text().Fault();
}

// Returns a reference into the configuration, not a copy. Types without a case of their own get
// the avatar_skill_none effect.
const std::string& RPGBattleConfig::GetAvatarEffectName(EnumAvatarEffectType type) {
  const RPGBattleMapData& settings = GetMapConfig();
  switch (type) {
    case EnumAvatarEffectType::MoveToNext:
      return settings.avatar_skill_full_to_weak;
    case EnumAvatarEffectType::FinishMove:
      return settings.avatar_skill_weak_to_full;
    case EnumAvatarEffectType::Cast:
      return settings.avatar_skill_cast;
    case EnumAvatarEffectType::NoneToFull:
      return settings.avatar_skill_none_to_full;
    default:
      return settings.avatar_skill_none;
  }
}
