#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "cardbattle/view/effects/HeldEffect.h"

// The effects of one cast. It finds the place that an effect's record names, and remembers what it has shown, so that
// the cast can take its effects away early.
class RPGBattleAttackDisplayer {
 public:
  using Effect = CardView::HeldEffect;
  using Info = RPGBattleEffectInfo;

  explicit RPGBattleAttackDisplayer(const LogicCharacter& attacker) : m_attacker(attacker) {}

  // Gives nothing back for the locations that show one effect on each target.
  Effect DisplayEffect(const Info& info, const CharacterList& target_list, bool is_bullet);
  Effect PlayEffectOnCharacter(const LogicCharacter* unit, const Info* effect_info, bool is_bullet);
  Effect PlayEffectOnWorld(Engine::Vector3 position, const Info* effect_info, bool is_bullet);
  void DisplayLaser(const Info* info, const CharacterList& target_list);

  // One for each target; they are the caller's.
  static std::vector<Effect> StaticDisplayLaser(const LogicCharacter* attacker, const Info* info,
                                                const CharacterList& target_list, bool include_unactive = false);

  Effect GetLoadedEffect(std::string_view name) const;  // the latest one of that pool key

  void DestroyEffect(const Info& effectInfo);  // every copy of its file
  void DestroyEffectsWhichNeedToDelete();
  void DestroyAllEffects();

 private:
  struct Tracked {
    Effect effect;
    std::string fileName;
    bool needsDeleting;
  };

  Effect Track(Effect effect, const Info* info, bool is_bullet);
  Engine::Vector3 GetLoadedEffectRootPosition(const Info& info) const;

  const LogicCharacter& m_attacker;
  std::vector<Tracked> m_tracked;
};
