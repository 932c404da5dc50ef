#pragma once

#include <vector>

#include "cardbattle/view/OwnedTweens.h"
#include "cardbattle/view/ShownThing.h"
#include "engine/scene/Routine.h"

class RPGBattleCharacter;

namespace Engine {
class Renderer;
}

namespace CardView {

// What a unit's materials show of its condition, through the properties of its shaders.
class UnitLooks {
 public:
  explicit UnitLooks(RPGBattleCharacter& view) : m_view(view) {}

  // The skinned meshes that light up: the active ones, and those of the body while it waits for its entrance.
  void CollectRenderers();
  void RestoreModel();  // for the model's next battle
  void End();

  void Redden();
  void ShowLight();
  void ShowNormal();
  void Fresnel();  // the rim lights up for a second of real time
  void SetShine(bool on);
  void SetStone(bool on) { Switch(Look::Stone, on); }
  void SetFrozen(bool on) { Switch(Look::Frozen, on); }
  void SetDark(bool on) { Switch(Look::Dark, on); }
  void SetCloak(bool on, bool atOnce);

 private:
  enum class Look : uint8_t { Stone, Frozen, Dark };

  void Switch(Look look, bool on);
  void TweenRim(float intensity);
  Engine::Routine Pulse();

  RPGBattleCharacter& m_view;
  std::vector<Ref<Engine::Renderer>> m_renderers;
  bool m_wasLit = false, m_wasCloaked = false;
  std::vector<Look> m_switchedOn;
  OwnedTweens m_redden, m_light, m_rim, m_cloak;
  Engine::RoutineHandle m_pulse;
};

}  // namespace CardView
