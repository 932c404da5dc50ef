#pragma once

#include "cardbattle/view/OwnedTweens.h"
#include "cardbattle/view/ShownThing.h"

class RPGBattleCharacter;
class RPGBattleHudTextCtl;
enum class DocBattleLabelId : int32_t;

namespace CardView {

// Which numbers and words float up from a unit, and where they start. RPGBattleHudTextCtl shows them.
class UnitTexts {
 public:
  explicit UnitTexts(RPGBattleCharacter& view) : m_view(view) {}

  void InitHud(Node* hudRoot);
  void UnInitHud();
  RPGBattleHudTextCtl* DamageHUDText() const;

  void ShowHpChange(int32_t amount, EnumRPGBattleHudType kind);
  void ShowEnergyChange(int32_t change, EnumEnergyChangeType type);
  void ChangeKillNum(int32_t kills);
  void ShowEffectText(DocBattleLabelId label, bool isGood);
  void ShowShieldHud(std::string_view text);
  void ShowDecreaseShieldHud(std::string_view text);

  // These two stop and resume the texts of all units.
  void PauseHud();
  void RestartHud();
  void FadeIn(bool realTime);
  void FadeOut(bool realTime);

 private:
  void Show(EnumRPGBattleHudType kind, std::string_view text, bool isGood = true);
  void ShowAt(EnumRPGBattleHudType placeOf, EnumRPGBattleHudType kind, std::string_view text, bool isGood);
  Node* HudNode() const;

  RPGBattleCharacter& m_view;
  Ref<RPGBattleHudTextCtl> m_control;
  OwnedTweens m_fade;
};

}  // namespace CardView
