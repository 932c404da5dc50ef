#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

#include "cardbattle/view/effects/RPGBattleAttackDisplayer.h"
#include "engine/scene/Component.h"

// How an effect is played on a unit.
struct EffectPlayInfo {
  bool use_character_scale = true;   // a mirrored unit mirrors the effect
  bool ignore_close_effect = false;  // shown in full even when effects are switched off
  Engine::Node* giver_trans = nullptr;
};

// Places the battle's effects: chooses the asset, takes it from the pool, puts it on a unit or into the world, and
// schedules its return. It also keeps the displayers of the running casts. A record without an id shows nothing.
class RPGBattleAttackDisplayerMgr final : public Engine::Component {
 public:
  using Effect = CardView::HeldEffect;

  static void Describe(Engine::TypeInfo<RPGBattleAttackDisplayerMgr>& type);
  static RPGBattleAttackDisplayerMgr* Instance();

  Engine::Ref<Engine::Node> GlobalEffectRoot;  // without one, its own node

  // These show nothing without an instance, or without the unit's node.
  static Effect PlayEffectOnCharacter(Engine::Node* trans, const RPGBattleEffectInfo* effect_info,
                                      const EffectPlayInfo& play_info = {});
  static Effect PlayEffectOnWorld(Engine::Vector3 position, const RPGBattleEffectInfo* effect_info);

  static std::string GetEffectFileName(const RPGBattleEffectInfo& effect_info, bool ignore_close_effect);
  // The unit itself for an empty name, and for an unknown one with an error.
  static Engine::Node& FindMountPoint(Engine::Node& trans, std::string_view mount_point, bool include_unactive = false);

  // Made at a cast's first effect. The bullets of a cast that has ended get one that nobody keeps.
  static std::shared_ptr<RPGBattleAttackDisplayer> DisplayerOf(LogicSkillPlayer& cast);
  static void EndCast(const LogicSkillPlayer* cast, bool isBroken);
  static void ForgetCasts();

  void OnCreated() override;

 private:
  static Engine::Node* EffectRoot();

  std::unordered_map<const LogicSkillPlayer*, std::shared_ptr<RPGBattleAttackDisplayer>> m_displayers;
};
