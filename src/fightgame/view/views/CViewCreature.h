#pragma once

#include <memory>
#include <string_view>

#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "fightgame/sim/stage/Commands.h"
#include "fightgame/sim/stage/StageView.h"
#include "fightgame/view/views/CViewObject.h"

namespace MavoGame {

class BattleEntity;
class CThingHead;

// Shows a hero or a monster: its model, head bar, buff effects and footsteps. The logic's commands start animations and
// effects; each frame the view places and turns the model and takes the head bar and the sounds along.
class CViewCreature : public CViewObject {
 public:
  enum MoveState : int32_t { kIdle = 0, kMoving = 1, kShadowMove = 4 };  // a shadow move is interpolated, not predicted

  // The callback runs once, when the entity is there: inside this call for an adopted one, else later or never.
  void Create(std::shared_ptr<MtCreatureInfo> mtInfo, Engine::Callback<void()> onEntityLoad = nullptr);
  // Makes the bar above its head.
  void CreateHead(std::shared_ptr<MtCreatureInfo> mtInfo);
  // Tells whoever waits for its model. The program calls it.
  virtual void OnEntityLoaded();
  // It is the player's hero.
  void SetMaster(bool bMaster) { m_bMaster = bMaster; }

  using CViewBase::GetEnt;
  std::shared_ptr<BattleEntity> GetEnt() const;  // the main entity, when it is a battle entity
  // Its model's node; nil until that has loaded.
  Engine::Node* GetObject() const;
  int32_t GetResId() const;  // 0 without a resource

  // ---- Moving and turning ----

  // Starts the animation for a move.
  virtual void PlayMove(MoveEnum moveEnum, bool isInCombat, bool isSprint, bool plyaAni);
  // Ends the animation for a move.
  virtual void PlayMoveStop(bool isInCombat);
  // Ends the sound of its steps, and lets its animations run at the usual speed. It starts no animation.
  void PlayIdle();
  // Starts the sound of its steps.
  void PlayMoveSound();
  // Ends the sound of its steps.
  void ClearMoveSound();
  // Turns it at once.
  void DirectRotate(Engine::Vector3 dir);
  // Turns it within so many seconds.
  void StartRotate(Engine::Vector3 dir, float time);
  // Turns it by one frame's part. The program calls it.
  void _UpdateRotate(float fTime, float fDTime);

  // ---- Looks ----

  // Shows its death or its revival.
  virtual void DoCmdFspLife(const CmdFspLife& life);
  void SetShowState(eMTShowState type, bool bSet);  // only the bit
  // Whether the state's bit is set. That of Show isn't at first, and that of OnHit stays set.
  bool CheckState(eMTShowState type) const;
  // Whether the state AlphaToHide doesn't hide it. The state Show is not asked.
  bool IsVisible() const { return !CheckState(eMTShowState::AlphaToHide); }
  // Its size, 1 as in the model.
  void SetScale(Engine::Vector3 scale);
  // How fast its animations run; 1 is usual.
  void SetAccelerate(float speed) override;
  // Gives its model the place, direction and size of a barrier. While that loads they are kept for SetBarrierCollider.
  void SetBarrierData(Engine::Vector3 pos, float dir, Engine::Vector3 scale) override;
  // Gives the entity the place and size that SetBarrierData has set.
  void SetBarrierCollider(NewEntity& entity) const;

  void PlayAnima(int32_t animaId) override;
  void SetTrigger(std::string_view name) override;
  void SetBool(std::string_view name, bool value) override;
  void SetInt(std::string_view name, int32_t value) override;
  void ReplaceSkillAnimId(int32_t skillId, int32_t animId) override;

  // ---- The head bar ----

  void SetHpAndCamp();
  void SetCamp(bool bTeam);
  // Shows a speech bubble for so many seconds.
  void ShowChatStr(std::string_view text, float duration);
  // Ends the speech bubble.
  void HideChat();

  static void Describe(Engine::TypeInfo<CViewCreature>& type);

  std::shared_ptr<CThingHead> m_head;
  std::shared_ptr<MtCreatureInfo> m_mtInfo;  // null before Create
  bool m_bDead = false;
  bool m_bShowCmap = false;  // it has been told its camp
  bool m_bTeam = false;      // it is on the local player's side
  int32_t m_state = kIdle;
  bool m_stateFly = false;
  int32_t m_iShowState = 0;  // a bit for each eMTShowState

 protected:
  void OnCommand(const IFspCmdType& cmd) override;
  bool OnUpdate(float fTime, float fDTime) override;
  void OnDestroy() override;

 private:
  void SetUpEntity(NewEntity& entity);
  void SetUpLocalHero(NewEntity& entity) const;
  void PlaceEntity(NewEntity& entity, float fTime, float fDTime);

  void OnMove(const CmdFspMove& move);
  void OnStopMove();
  void OnBuff(const CmdFspBuff& buff);
  void OnShowState(const CmdFspState& state);
  void ShowHalfAlpha(NewEntity& entity, bool isOn);
  void ShowHidden(NewEntity& entity, bool isOn);
  void OnHeadUpdate(const CmdFspUIHead& update);
  void ShowHeadEffect(const CmdFspUIHead& update);
  void ShowChatLine(const CmdFspUIHead& update);

  float m_headPosOffset = 0;
  int32_t m_deadEffectHid = 0, m_moveSoundHid = 0;
  Engine::Dictionary<int32_t, int32_t> m_dicBuff;  // the effect's handle by its id
  int32_t ShadowMoveStopFrame = -2;                // the logic frame in which its last shadow move has ended
  bool mShowChat = false;                          // the battle controls have shown a bubble for it
  bool m_isDeactivated = false;                    // the state Show was taken away; its bit also starts as 0
  Engine::Callback<void()> entityLoadCb;

  Engine::Vector3 _barrierPos, _barrierScale;
  float _barrierDir = 0;
  bool _isBarrier = false;

  Engine::Quaternion m_rotateCurQua, m_rotateDestQua;
  float m_rotateTime = 0, m_rotateCurTime = 0;
  bool m_bRotateing = false;
};

}  // namespace MavoGame
