#pragma once

#include <cstdint>
#include <memory>
#include <utility>

#include "engine/values/Callback.h"
#include "engine/values/Vectors.h"
#include "fightgame/view/hud/FightListeners.h"
#include "fightgame/view/panels/Widget.h"

class EntityData;
enum class eDragEvent : int32_t;

namespace MavoGame {

class BattleEntity;
class CCreature;
class MoveJoyStick;
class UIPanelBattleControl;
enum class eJoyStickEvent;

// The module of the battle controls, and the scripts' way to them. It passes each input of the screen to a handler that
// the scripts have set, since what the hero does about it is their business, and passes the stage's news to the screen.
// An empty handler is skipped and a failing one logged. News that comes before the screen has loaded is dropped.
class BattleControlModule final : public Widget {
 public:
  using Action = Engine::Callback<void()>;
  using ButtonHandler = Engine::Callback<void(eDragEvent, Engine::Vector2)>;
  using OnMoveEventDelegate = Engine::Callback<void(eJoyStickEvent jsEvent, Engine::Vector2 delta)>;
  using OnSkillEventDelegate =
      Engine::Callback<void(int32_t index, eJoyStickEvent jsEvent, Engine::Vector2 m_delta, bool bCancel)>;

  static constexpr int32_t m_skillChoseResID = 3;
  static inline int32_t m_curMoveJoyStick = 0;       // for the scripts
  static inline bool isPressShooting = false;        // set by the stage; the camera cannot be dragged meanwhile
  static inline bool isPressShootAndCollet = false;  // set by the scripts while that button is held

  BattleControlModule() : Widget(eLM_PanelJoyStick) {}
  // Makes a module, for LayoutMgr.Register.
  static std::shared_ptr<Widget> CreateLogicModule() { return std::make_shared<BattleControlModule>(); }
  // LayoutMgr's module and its screen, or null.
  static BattleControlModule* Registered();
  static UIPanelBattleControl* RegisteredScreen();

  void Init() override;
  void InitData() override { UpdateSkill(); }
  void UnInit() override;
  void SetVisible(bool toShow) override;
  void UpdateUI(float fTime, float fDTime) override;
  // Has the scripts build the skill buttons anew: tells `UpdateSkillHandler`.
  void UpdateSkill();
  void UpdateMasterBattle(bool flag);  // tells `UpdateMasterBattleHandler`; true when the local hero's AI asks
  // Notes the entity of another hero, and has the scripts build the skill buttons anew.
  void ChangeMaster(const CCreature& master);
  // Notes the entity of the player's hero, for the scripts.
  void SetMaster(std::shared_ptr<BattleEntity> ent) { m_battleEnt = std::move(ent); }

  // The player has moved the stick for walking: tells `OnMoveEventHanlder`.
  void OnMoveEvent(eJoyStickEvent jsEvent, MoveJoyStick& move);
  // Tells `OnShootEventHandler`, as the stick for shooting does without this.
  void OnShootEvent(eJoyStickEvent jsEvent, MoveJoyStick& move);
  // Tells `OnSkillEventHandler`. Only scripts call it: the screen has no skill buttons.
  void OnSkillEvent(int32_t index, eJoyStickEvent jsEvent, Engine::Vector2 m_delta, bool bCancel);
  // The player has used the button for shooting: tells `OnClickShootHandler`.
  void OnClickShoot(eDragEvent eventName, Engine::Vector2 offset);
  // The player has used the button for using things: tells `OnClickOperationHandler`.
  void OnClickOperation(eDragEvent eventName, Engine::Vector2 offset);
  // The player has used the small button that shoots and collects: tells `OnClickShootCollectBtnHandler`.
  void OnClickShootCollectBtn(eDragEvent eventName, Engine::Vector2 offset);
  // The player has used the button of the bag: tells `OnClickBagHandler`.
  void OnClickBag(eDragEvent eventName, Engine::Vector2 offset);
  // The player has released the button for standing and squatting: tells `OnClickMoveModeHandler`.
  void OnClickMoveMode(eDragEvent eventName, Engine::Vector2 offset);
  // The player has released the button of the pocket: tells `OnClickPocketHandler`.
  void OnClickPocket(eDragEvent eventName, Engine::Vector2 offset);
  // The player has dragged on the free area at the right: tells `OnDragCameraHandler`.
  void OnDragCamera(eDragEvent eventName, Engine::Vector2 offset);
  void OnEventStopOperation(const Engine::Value& obj);  // releases the shoot button

  // Has no effect: the heads that stand for the skills show no cooldowns.
  void UpdateSkillCd(int32_t occ, int32_t skillId, float cd);
  // Has no effect: the heads that stand for the skills have no icons of their own.
  void UpdateSkillIcon(int32_t occ, int32_t skillId, int32_t resid);
  // Has no effect.
  void SetSlience(int32_t index, bool bTrue);
  // Shows the hero's HP.
  void RefreshPlayerHP(const CCreature* player);
  // Shows so many of so many HP.
  void RefreshPlayerHP(int64_t playerId, int32_t curHP, int32_t maxHP);
  // Shows the hero's energy.
  void RefreshPlayerEnergy(const CCreature* player);
  // Shows so much of so much energy.
  void RefreshPlayerEnergy(int64_t playerId, int32_t curEnergy, int32_t maxEnergy);
  // Shows how many bullets the hero has left.
  void RefreshBulletNum(const CCreature* player);
  // Shows so many bullets. The maximum has no effect.
  void RefreshBulletNum(int32_t curBulletNum, int32_t maxBulletNum);
  // Moves, adds or removes a point of the mini map. `curPos` is in map units.
  void OnMipMapInfo(int32_t eventType, int32_t objectType, int64_t uid, Engine::Vector2 curPos);

  int32_t GetSceneId() const;                                            // -1 without a handler
  void GetMasterInfo(Engine::Vector2& pos, Engine::Vector2& rot) const;  // zero for scripts without a handler
  int64_t GetIdByShootRay() const;                                       // the monster under the cross-hair, or -1
  // The data of the entity to which a node belongs; nil when it belongs to none.
  EntityData* FindEntityDataFromParent(Engine::Node& trans) const;

  static void Describe(Engine::TypeInfo<BattleControlModule>& type);

  Engine::Ref<UIPanelBattleControl> m_ui;
  std::shared_ptr<BattleEntity> m_battleEnt;  // the local hero's
  int32_t m_curSkillIndex = 0;                // for the scripts
  bool m_isFirstJoyStick = true;              // the stage sets it when the local hero starts a skill or is hit

  Action UnInitHandler, UpdateSkillHandler, SetVisibleHandler;
  Action OnClickMoveModeHandler, OnClickPocketHandler, OnBlankForceGuideClicked;
  ButtonHandler OnClickShootHandler, OnClickOperationHandler, OnClickBagHandler, OnClickShootCollectBtnHandler;
  OnMoveEventDelegate OnMoveEventHanlder;
  Engine::Callback<void(eJoyStickEvent, MoveJoyStick*)> OnShootEventHandler;  // the stick takes it when the panel loads
  OnSkillEventDelegate OnSkillEventHandler;
  Engine::Callback<void(bool)> UpdateMasterBattleHandler;  // each frame of manual play with false
  Engine::Callback<void(int64_t playerId)> OnClickHeroHead;
  Engine::Callback<void(Engine::Vector2)> OnDragCameraHandler;  // in screen heights
  Engine::Callback<int32_t()> GetSceneIdHandler;
  Engine::Callback<Engine::Vector4()> GetMasterInfoHandler;  // position and direction, in map units

 private:
  // A callback that runs the method while the module lives.
  template <class... Args>
  Engine::Callback<void(Args...)> Relay(void (BattleControlModule::*method)(Args...));
  void OnMoveStick(eJoyStickEvent jsEvent, MoveJoyStick* move) { OnMoveEvent(jsEvent, *move); }
  void OnTimelineStarts(const Engine::Value& obj);

  FightListeners m_listeners;
};

}  // namespace MavoGame
