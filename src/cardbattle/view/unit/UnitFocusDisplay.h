#pragma once

#include <vector>

#include "cardbattle/view/effects/HeldEffect.h"
#include "engine/scene/Routine.h"

class ParticleSystemUnscaledTime;
class RPGBattleCharacter;

namespace CardView {

// The close-up of a unit's ultimate: game time stands still and the scene dims, while the unit and its effects go on in
// real time.
class UnitFocusDisplay {
 public:
  explicit UnitFocusDisplay(RPGBattleCharacter& view) : m_view(view) {}

  void FocusBegin(const RPGBattleSkill& skill);
  void UltimateSkillBeforeScaleHero(bool need_focus);
  void FocusAfterScaleHero();
  void FocusEnd();
  void FocusSkillEnd();
  void StopFocusEffect();
  void Pause() { SetRunning(false); }
  void Restart() { SetRunning(true); }
  void ShakeCameraFor(const RPGBattleSkill& skill);  // if the configuration lists it
  void End() { m_shake.Kill(true); }

  void ProcessParticleWhenInFocus(Node& particles);
  ParticleSystemUnscaledTime& ProcessParticleWhenInForeSwing(Node& particles);

 private:
  void SetRunning(bool running);
  Engine::Routine HideFocusMaskSoon();

  RPGBattleCharacter& m_view;
  HeldEffect m_focusEffect;
  std::vector<Ref<ParticleSystemUnscaledTime>> m_particlesInFocus;
  OwnedTweens m_shake;
};

}  // namespace CardView
