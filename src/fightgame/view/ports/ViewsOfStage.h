/*
 * Implements the port StageView, through which the simulation drives what the player sees and
 * hears without including the view classes. The create calls give the stage shared views and
 * integer effect handles; it passes the handles back to aim, shape or destroy an effect. The class
 * has no fields, so what must last between calls lives in the managers and modules behind it.
 */
#pragma once

#include "fightgame/sim/stage/StageView.h"

namespace MavoGame {

// A stage's way to the views, effects, screens and camera. It only forwards; news for a panel without a module is
// dropped. The views that it makes are themselves the port ThingView.
class ViewsOfStage final : public StageView {
 public:
  std::shared_ptr<ThingView> CreateCreatureView(const MtCreatureInfo& info, bool isLocalHero,
                                                Engine::Callback<void()> onLoaded) override;
  std::shared_ptr<ThingView> CreateSkillView(eSkillShowType showType) override;
  void OnLocalHeroShown(const CPlayer& hero) override;

  int32_t CreateEffect(const EffectRequest& request) override;
  void DestroyEffect(int32_t handle) override;
  // An aim sent before the effect has its node is dropped, not kept for later; the same holds for
  // ShapeEffect.
  void AimEffect(int32_t handle, Engine::Vector3 pos, Engine::Vector3 forward) override;
  void ShapeEffect(int32_t handle, Engine::Vector3 localScale, Engine::Vector3 localAngles) override;
  // Returns no handle; the sound is entered with the stage's scene, if there is one.
  void PlaySound(int32_t soundId, std::optional<Engine::Vector3> pos) override;
  void RemoveSound(int32_t handle) override;

  void RefreshPlayerHP(const CPlayer& hero) override;
  void RefreshPlayerEnergy(const CPlayer& hero) override;
  // Has an effect only for the hero whose IsMaster is true.
  void RefreshBulletNum(const CPlayer& hero) override;
  void UpdateSkillCd(int32_t heroId, int32_t cdId, float seconds) override;
  void SetFirstJoyStick() override;
  void SetCrossHairPos(const CCreature* target) override;
  void SetPressShooting(bool isPressed) override;
  void SetShootCollectBtnActive(bool active) override;
  void UpdateMasterBattle(bool isAi) override;
  bool IsInCombat() override;

  void ShowWarning(bool toShow) override;
  void ShowEnemyWarning(bool clickToHide) override;
  void ShowBossWarning(bool stopGame) override;
  void OnClickBossWarning() override;
  void ShowCaption(std::string_view text, int32_t milliseconds) override;

  void PlayEnterShoot(bool atOnce) override;
  void PlayExitShoot(bool atOnce) override;
  void SetPerspective(bool isOn) override;
};

}  // namespace MavoGame
