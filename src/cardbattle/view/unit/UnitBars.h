#pragma once

#include <array>
#include <vector>

#include "cardbattle/view/OwnedTweens.h"
#include "cardbattle/view/ShownThing.h"
#include "engine/scene/Routine.h"

class RPGBattleCharacter;

namespace CardView {

// The bars over a unit, in one item of the screen's pool. The health bar appears at each change and fades after a
// while; a second bar behind it catches up with what was lost. Each step that lacks its bar is left out.
//
// A unit can be struck a thousand times in a frame, so the bars only note the changes and move once a frame.
class UnitBars {
 public:
  explicit UnitBars(RPGBattleCharacter& view) : m_view(view) {}

  void InitUIBarRoot(Node& root);  // and all bars in it
  void InitBossHPBar(Node* bar);   // in place of the unit's own health bar
  void InitBossFootHalo();
  void UnInitStatusBar();  // the item goes back to the pool, without its routines and tweens
  bool HasBarRoot() const { return m_root; }
  void SetUIBarRootActive(bool active);

  void NoteChange(int32_t hp, EnumShieldType shield);
  void ShowChanges();  // also those of which nobody has told
  void UpdateStatusBarHP(bool catchUp);
  void UpdateEnergyBar();
  void UpdateShieldBar(EnumShieldType type);
  void UpdateIndependentBar(float fill);

  void CoroutineDelayShowShieldBar(EnumShieldType type, bool fade = false, bool realTime = false,
                                   bool autoHide = false);
  void CoroutineDelayHideShieldBar(EnumShieldType type, bool fade = false, bool realTime = false);

  void FadeIn(bool realTime);  // a bar that has gone off stays off until the next change
  void FadeOut(bool realTime);

  void Place();
  Vector3 Anchor() const;                                     // the point over the model
  static void SetBarPosition(Node& bar, Vector3 worldPoint);  // on the battle screen

 private:
  Node* BackBar() const;
  float ShareOfHP() const;
  Node* ShieldBar(EnumShieldType type) const;
  Engine::Routine CatchUp(float value);
  Engine::Routine FadeOutLater(std::vector<EnumShieldType> shields);
  void FadeOutStatusBar(bool realTime);
  void CancelFadeOutStatusBar();
  void RunForShields(Engine::Routine routine);
  Engine::Routine ShowShieldBar(EnumShieldType type, bool fade, bool realTime, bool autoHide);
  Engine::Routine HideShieldBar(EnumShieldType type, bool fade, bool realTime);
  void CancelShieldBarFade();

  RPGBattleCharacter& m_view;
  Ref<Node> m_root, m_status, m_bossBar;
  std::array<Ref<Node>, 4> m_shields;            // by EnumShieldType, from 1
  float m_lostShare = 0;                         // of the maximum HP, since the last catch-up set out
  float m_shownShare = 0;                        // of the maximum HP
  bool m_hasChanged = false, m_hasLost = false;  // since the last frame
  std::vector<EnumShieldType> m_changedShields;
  Engine::RoutineHandle m_pendingCatchUp, m_pendingFadeOut;
  std::vector<Engine::RoutineHandle> m_shieldRoutines;
  OwnedTweens m_catchUp, m_statusFade, m_shieldFades;
};

// The fades of all that floats over a unit. They give no tween for a null node.
Engine::TweenHandle FadeHudOut(Node* node, fp seconds, std::string_view ease, bool realTime);
void FadeHudIn(Node* node, bool realTime, OwnedTweens& owner);

}  // namespace CardView
