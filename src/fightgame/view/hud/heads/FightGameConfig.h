#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace MavoGame {

// How large the number of a hit is written, up to some damage.
struct Damage2ScalePair {
  float DamgePercent = 0;  // the largest damage that it applies to, as a fraction of the maximum HP
  float FontScale = 0;

  static void Describe(Engine::TypeInfo<Damage2ScalePair>& type);
};

// How the size of one kind of damage number grows with the damage. The first pair that applies wins. The fight marks no
// hit as one of a skill, so `isSkill` is only for numbers that scripts show.
struct DamgeFontSizeConfig {
  bool isCritical = false, isSkill = false;
  std::vector<std::shared_ptr<Damage2ScalePair>> PairList;

  static void Describe(Engine::TypeInfo<DamgeFontSizeConfig>& type);
};

// The HUD's settings in the scene. The one that was created last is in force.
class FightGameConfig final : public Engine::Component {
 public:
  // These also hold while the scene has no such component.
  static constexpr int32_t kDefaultFontSize = 96, kDefaultDelayFrames = 30;

  static inline Engine::Ref<FightGameConfig> instance;

  std::shared_ptr<DamgeFontSizeConfig> GetFontSizeConfig(bool isCritical, bool isSkill);  // null without a rule
  int32_t FontSizeOfHit(bool isCritical, bool isSkill, float damagePercent);

  void OnCreated() override { instance = this; }
  static void Describe(Engine::TypeInfo<FightGameConfig>& type);

  int32_t HPDelayFrame = kDefaultDelayFrames;  // by which the boss's delayed bar trails
  int32_t NormalFontSize = kDefaultFontSize, CriticalFontSize = kDefaultFontSize;
  std::vector<std::shared_ptr<DamgeFontSizeConfig>> FontSizeConfigs;

 private:
  std::array<int32_t, 4> FontConfigIndexList{-1, -1, -1, -1};  // the cached index of each pair of flags' rule
};

}  // namespace MavoGame
