#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/runtime/FG_GameEvent.h"
#include "engine/values/Value.h"

namespace MavoGame {

class CCreature;
class CMonster;
class FspPlayerData;
class NetMessage;

// The scene of a stage, and whose resources to load with it.
struct SceneRequest {
  int32_t sceneId = 0;
  std::vector<int32_t> heroIds, monsterIds;
};

// The port from a stage and from the frame-sync messages to the program that runs them. The plain form does nothing:
// whoever uses it calls FightStage::MapLoaded himself.
class StageHost {
 public:
  virtual ~StageHost() = default;

  // To the frame server.
  virtual void SendMessage(std::shared_ptr<NetMessage> /*message*/) {}
  // To the fight game's event bus. The stage has acted on the event already, so it must not be handed back to it.
  // Things come as shared records: Engine::Conversion<std::shared_ptr<CMonster>>::From(parameter).
  virtual void RaiseEvent(FG_GameEvent /*event*/, const Engine::Value& /*parameter*/) {}

  // To be answered by FightStage::MapLoaded, inside the call or later.
  virtual void LoadScene(const SceneRequest& /*request*/) {}
  virtual void ReleaseScene() {}

  virtual void SetTimeScale(float /*scale*/) {}  // the engine's own: 0 in a forced pause, else 1
  // TimeScaleMgr: slowed at once, and linearly back to 1 after the delay.
  virtual void PlaySlowMotion(float /*scale*/, float /*seconds*/, float /*delay*/) {}

  // What messages do outside the stage.
  virtual void OnStartRecord(const FspPlayerData& /*message*/) {}
  virtual void OnRoomCreated(int32_t /*roomId*/) {}
  virtual int32_t GetLocalActorId() { return 0; }  // for the answer to a joined room
  virtual void OnLoadingProgress(float /*progress*/) {}
  virtual void OnControlStart() {}  // the combat is set up: screens, mask, music, the editor
  virtual void OnGameEnd() {}
  virtual void OnGameResult() {}  // the stage is paused already

  // News.
  virtual void OnFrameDone(int32_t /*frameIndex*/) {}
  virtual void OnMonsterDied(const CMonster& /*monster*/) {}
  virtual void OnSkillReleased(const CCreature& /*caster*/, int32_t /*skillId*/) {}
  virtual void OnEnergyFilled() {}  // by the script of the first stage
};

}  // namespace MavoGame
