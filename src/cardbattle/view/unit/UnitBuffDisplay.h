#pragma once

#include <map>
#include <vector>

#include "cardbattle/view/effects/HeldEffect.h"

class RPGBattleCharacter;

namespace CardView {

// What a unit shows of its buffs: their effects, a row of icons, and the gauge of its weakness marks. An icon that
// several buffs share shows once, until the last of them goes.
class UnitBuffDisplay {
 public:
  explicit UnitBuffDisplay(RPGBattleCharacter& view) : m_view(view) {}

  void InitBuffIconList(Node* row);
  void End();

  void AddBuff(const BSMBuffBase& buff);
  void RemoveBuff(const BSMBuffBase& buff);
  void RemoveBuffEffect(const BSMBuffBase& buff);  // the icons stay
  void AddShowIconBuff(const BSMBuffBase& buff) { CountIcons(buff, 1); }
  void RemoveShowIconBuff(const BSMBuffBase& buff) { CountIcons(buff, -1); }
  void SetWeaknessEffectActive(bool active) { m_weaknessGauge.SetShow(active); }

  void PlaceIcons();
  void FadeIconsIn(bool realTime);
  void FadeIconsOut(bool realTime);

 private:
  struct Icon {
    int32_t id, buffs;
  };

  void PlayEffects(const BSMBuffBase& buff);
  void CountIcons(const BSMBuffBase& buff, int32_t change);
  void UpdateBuffIconList();
  void UpdateWeaknessGauge(const BSMBuffBase* leaving);

  RPGBattleCharacter& m_view;
  std::multimap<int32_t, HeldEffect> m_effects;  // by buff id
  HeldEffect m_weaknessGauge;
  Ref<Node> m_row;
  std::vector<Icon> m_icons;  // in the order of their first appearance
  OwnedTweens m_fade;
};

}  // namespace CardView
