#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cardbattle/view/effects/HeldEffect.h"
#include "engine/scene/Routine.h"

class RPGBattleCharacter;

namespace Engine {
class Animator;
}

namespace CardView {

// A unit's model: where it stands and looks, its animations and their speed, its twin form, and its entrances. The
// model's child "Revise" is the body. Without an animator the animations do nothing.
class UnitBody {
 public:
  explicit UnitBody(RPGBattleCharacter& view) : m_view(view) {}

  void FindAnimator();
  void SetTwinTrans(Node& twin);  // a second model below the root, which is this view's own
  void RestoreModel();            // for the model's next battle
  void End();

  // An immediate turn ends the running one.
  void Place();  // where the simulation has it, at the card's angle
  void SetEulerAngles(int32_t degrees);
  void SetRotation(const Engine::Quaternion& rotation);
  void Rotate(Vector3 direction);

  // States are named for the unit's present form; triggers are not.
  std::string GetAnimationName(std::string_view state) const;
  void Play(std::string_view state, int32_t layer = -1, float normalizedTime = -1);
  void PlayIdleAction(bool restart);
  void PlayWalkAction(EnumWalkActionType type);
  void PlayShowActionTwice();
  void PlaySkillAction(std::string_view trigger);
  void ResetSkillTrigger();
  void StopAllTrigger();

  // The animator runs at a base speed times the acceleration of the running skill, and stands while the battle is
  // paused.
  void SetAnimatorSpeed(float speed);
  void UpdateAnimatorSpeed();
  void SetPlaySpeed(float speed);  // only on real time, where the engine's time scale doesn't reach it
  void SetOnRealTime(bool onRealTime);
  float GetAnimatorSpeed() const { return m_baseSpeed; }
  float LastAnimatorSpeed() const { return m_lastSpeed; }  // without the pause

  void SetBodyActive(bool active);
  void SetRoleHide();  // all children of the root
  void SetRoleShow();  // each as it was
  void TeleportBefore();
  void TeleportAfter();
  void ChangeTwin();

  void PlayBossComeEffect();  // after the configured wait
  void PlayBossComeAnimationAndEffect();
  void ReleaseBossEffect();
  void Revive();

 private:
  Node& Root() const;
  void ReceiveEventsOf(Engine::Animator* animator);
  void SetSkinActive(bool active);
  Engine::Routine ShowTwice();
  Engine::Routine ComeAsBoss(float wait);
  Engine::Routine RiseAndLand();

  RPGBattleCharacter& m_view;
  Ref<Engine::Animator> m_animator;
  Ref<Node> m_twin;
  float m_baseSpeed = 1, m_lastSpeed = 1, m_shownSpeed = 1;
  std::optional<float> m_speedBeforeTeleport;
  std::string m_skillTrigger;
  std::vector<Ref<Node>> m_hiddenChildren;
  HeldEffect m_bossEffect, m_bossShadowEffect;
  OwnedTweens m_turn, m_reviveTweens;
};

}  // namespace CardView
