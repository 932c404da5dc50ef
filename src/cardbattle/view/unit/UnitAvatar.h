#pragma once

#include "cardbattle/view/effects/HeldEffect.h"

class RPGBattleCharacter;

namespace CardView {

// A hero's button on the battle screen: icon, gauges, the glow of a ready ultimate and the guide's highlight. Without
// an item, as for enemies, nothing is shown.
class UnitAvatar {
 public:
  explicit UnitAvatar(RPGBattleCharacter& view) : m_view(view) {}

  void InitAvatar(Node& item);
  void SetHeroIconBtn(bool enabled);
  void SetAvatarGray() { Paint({0.5f, 0.5f, 0.5f}); }
  void ResetAvatarGray() { Paint({1, 1, 1}); }
  void UpdateAvatarHP();
  void UpdateAvatarEnergy();

  void ShowReady(bool isReady);
  void ReleaseAvatarEffect();

  void LoadGuideAvatarEffect();  // once for each unit
  void ReleaseGuideAvatarEffect() { m_guideEffect.Return(); }
  void TellGuideOfFullEnergy() const;
  static void LoadWeakGuideHand(Node& parent);  // there is one hand for all units

 private:
  void Paint(Engine::Colour colour);

  RPGBattleCharacter& m_view;
  Ref<Node> m_item;
  HeldEffect m_readyEffect, m_guideEffect;
  bool m_isReady = false;
  float m_shownHP = -1;  // as a share
};

}  // namespace CardView
