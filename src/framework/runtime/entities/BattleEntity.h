#pragma once

#include "framework/runtime/entities/BoneEntity.h"

namespace Engine {
class Tween;
}  // namespace Engine

namespace MavoGame {

struct AnimatorParaCSV;

// The entity of a fighting unit. Its animations are named by their ids in CsvAnimatorParaCfg and are refused while
// m_dead is set; the animator's own parameters can always be set. Without an animator nothing happens.
class BattleEntity : public BoneEntity {
 public:
  using PlayerEnd = Engine::Callback<void()>;

  using BoneEntity::BoneEntity;
  void Revive(int32_t handleId, EntityCallback initEnd, std::shared_ptr<EntityBaseInfo> baseInfo) override;
  void UpdateBaseInfo(Resource& res) override;
  void SetBaseInfo() override;

  // On the upper body's layer while that is mixed in and has all of the animation's states, else on layer 0.
  void PlayAnima(int32_t animaId, PlayerEnd playerEnd = nullptr);
  using BoneEntity::PlayAnimatorBool;
  using BoneEntity::PlayAnimatorTrigger;
  void PlayAnimatorBool(int32_t animaId, bool active, int32_t layer, PlayerEnd playerEnd = nullptr);
  void PlayAnimatorTrigger(int32_t animaId, int32_t layer, PlayerEnd playerEnd = nullptr);

  // Sets a number of the animator, over so many seconds. It first ends the state "pickup".
  void SetFloat(std::string_view para, float Value, float dur);
  // Sets a switch of the animator. It first ends the state "pickup".
  void SetBool(std::string_view para, bool active);
  // Fires a trigger of the animator. It first ends the state "pickup".
  void SetTrigger(std::string_view para);
  // Sets a whole number of the animator. It first ends the state "pickup".
  void SetInt(std::string_view para, int32_t value);
  // Whether the upper body plays animations of its own.
  void EnableMix(bool active) { SetBool("upperbody", active); }
  // Plays the revival.
  void Reborn();
  // Plays animations at their usual speed again.
  void ResetIdle() { SetSpeed(1); }

  // Shows or hides the round shadow below the feet.
  void SetFixedShadowActive(bool active);
  void ReplaceSkillAnimId(int32_t skillId, int32_t animId);  // one skill at a time
  // The animation that ReplaceSkillAnimId has set for the skill, else `animId`.
  int32_t GetReplacedAnimId(int32_t skillId, int32_t animId) const;
  // The animations for when it is hit. Only kept for the scripts.
  void SetSupportedHitAnims(std::vector<int32_t> animIds) { _supportedHitAnimList = std::move(animIds); }
  std::vector<int32_t>& GetSupportedHitAnims() { return _supportedHitAnimList; }

  static void Describe(Engine::TypeInfo<BattleEntity>& type);

  bool masterNeedCache = false;  // the hero began to run before it was loaded

 private:
  std::shared_ptr<AnimatorParaCSV> PlayableRow(int32_t animaId) const;

  std::vector<int32_t> _supportedHitAnimList;
  Engine::Dictionary<std::string, std::shared_ptr<Engine::Tween>> doTweenDic;
  int32_t _replacedSkillId = 0, _replacedAnimid = 0;
  Engine::Ref<Engine::Node> _fixedShadow;
};

}  // namespace MavoGame
