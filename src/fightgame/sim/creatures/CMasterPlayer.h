#pragma once

#include "fightgame/sim/creatures/CPlayer.h"

namespace MavoGame {

class CMapAreaObj;

// The local player's hero. It adds only what no other peer needs to know: the aim, the guide arrow, the buttons.
class CMasterPlayer : public CPlayer {
 public:
  using CPlayer::CPlayer;

  bool IsMaster() const override { return true; }
  void CheckArea() override;
  void Destory() override;

  // Whom he would aim the skill at: the same as before while that one lives and is in range. nil when there is nobody.
  CCreature* GetTarget(int32_t skillId, float skillDistance) override;
  // His target, while it lives within that distance. Else he takes the best of the things near him that he can use,
  // even one that is farther away; nil when there is nothing.
  CCreature* GetInteractTarget(float skillDistance);
  // Chooses his target; nil is none.
  void SetTarget(CCreature* target) { m_target = target && IsOnSameStage(*target) ? target : nullptr; }
  CCreature* GetCurTarget() const { return m_target; }
  void ForgetAim(bool rescan);  // drops the candidates, and sets needReScan
  // Sends the wish to turn to his target.
  void UpdateFaceToTarget();

  // Has no effect: the buttons show no cooldowns.
  void SetUiCd(int32_t cdId, float seconds);
  bool PlayPassiveSkill();  // when enough bullets were fired
  // Has him load his weapon.
  void PlayReloadBullet() { PlayerUseSkillByIndex(3, nullptr); }
  // Switches `walk` of his animator, for a model that can walk instead of running.
  void PlayWalk(bool active) { TellView(&ThingView::SetBool, "walk", active); }
  // Sets `gunpos` of his animator, for a model that can hold several weapons.
  void ChangeWeapon(int32_t index) { TellView(&ThingView::SetInt, "gunpos", index); }

  // Shows the arrow that points to an area, or hides it.
  void OnMapAreaGuardEvent(bool show, const CThing* area);

  bool needReScan = true;

  static void Describe(Engine::TypeInfo<CMasterPlayer>& type);

 private:
  bool MustChooseAgain(float skillDistance, bool isUnfit);
  void AimArrow(int32_t handle);

  CCreature* m_target = nullptr;
  int32_t guardEffect = 0;
  const CMapAreaObj* curTargetMapArea = nullptr;
};

}  // namespace MavoGame
