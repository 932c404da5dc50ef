#pragma once

#include "cardbattle/view/unit/UnitAvatar.h"
#include "cardbattle/view/unit/UnitBars.h"
#include "cardbattle/view/unit/UnitBody.h"
#include "cardbattle/view/unit/UnitBuffDisplay.h"
#include "cardbattle/view/unit/UnitFocusDisplay.h"
#include "cardbattle/view/unit/UnitLooks.h"
#include "cardbattle/view/unit/UnitTexts.h"
#include "engine/scene/Component.h"

// Shows one unit of the card battle, on the root of its model. It decides nothing: the simulation tells it what
// happens.
//
// Each thing that is shown has a small class of its own; here stands only what concerns several of them. All their
// routines and tweens end with this component, and the component ends before its battle does.
class RPGBattleCharacter : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<RPGBattleCharacter>& type);

  // Binds unit and view to each other. One that was never bound shows nothing.
  void SetLogicCharacter(LogicCharacter& unit);
  LogicCharacter& GetLogicCharacter() const { return *m_logic_character; }
  const RPGBattleCard& CardData() const;
  void SetEntityHandleId(int32_t handle) { m_entityHandleId = handle; }  // 0 is none
  void OwnModel() { m_ownsModel = true; }                                // which no script has loaded
  Engine::Node& ChestTrans() const;                                      // the root of a model without "hit"

  void Play(UnitCue cue);
  void ChangeHP(int32_t shown, EnumRPGBattleHudType kind, int32_t actual, EnumShieldType shield);
  void ChangeEnergy(int32_t change, int32_t before, bool show_text, EnumEnergyChangeType type);
  void DisplayForepartAttackEnd(const RPGBattleSkill& skill);
  void FadeInHudAndStatusBar(bool real_time);
  void FadeOutHudAndStatusBar(bool real_time);
  virtual void Die();
  void FallUnseen();   // after a death in a hidden battle
  void DestroySelf();  // gives back all that it has borrowed, the model's entity too

  // For the parts: a routine that goes on while the model is hidden.
  Engine::RoutineHandle Run(Engine::Routine routine);

  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override;

  CardView::UnitBody body{*this};
  CardView::UnitLooks looks{*this};
  CardView::UnitFocusDisplay focus{*this};
  CardView::UnitBars bars{*this};
  CardView::UnitTexts texts{*this};
  CardView::UnitAvatar avatar{*this};
  CardView::UnitBuffDisplay buffs{*this};

 protected:
  void AtDestruction() override;
  void BeginToDie();

 private:
  LogicCharacter* m_logic_character = nullptr;
  int32_t m_entityHandleId = 0;
  bool m_ownsModel = false;
  bool m_isStruck = false, m_hasNewEnergy = false;  // since the last frame
  Engine::Ref<Engine::Node> m_chest;
};

// Something that stands on the field like a unit. It dies without an animation.
class RPGBattleCharacterObject : public RPGBattleCharacter {
 public:
  static void Describe(Engine::TypeInfo<RPGBattleCharacterObject>& type);
  void Die() override { BeginToDie(); }
};

// A bomb that a boss has put on the field. It is gone at its death.
class RPGBattleBossBomb final : public RPGBattleCharacterObject {
 public:
  static void Describe(Engine::TypeInfo<RPGBattleBossBomb>& type);
  void Die() override;
};

namespace CardView {

// A unit's view in the hands of the simulation.
class ShownUnit final : public ShownThing {
 public:
  explicit ShownUnit(RPGBattleCharacter& view) : view(&view) {}
  void SetPosition(Vector3 position) override;

  const Ref<RPGBattleCharacter> view;
};

}  // namespace CardView
