#pragma once

#include "fightgame/sim/stage/StageHost.h"

namespace MavoGame {

// What the stage of GameServerManager, and the messages of the battle connection, do in the running program. It has no
// state of its own and never ends, so a stage that a script keeps cannot outlive it.
class ClientStageHost final : public StageHost {
 public:
  static ClientStageHost& Instance();
  // The stage does not listen to the event bus. From now on, until the bus is reset, it is handed what scripts raise.
  static void Listen();

  void SendMessage(std::shared_ptr<NetMessage> message) override;
  void RaiseEvent(FG_GameEvent event, const Engine::Value& parameter) override;
  void LoadScene(const SceneRequest& request) override;
  void ReleaseScene() override;
  void SetTimeScale(float scale) override;
  void PlaySlowMotion(float scale, float seconds, float delay) override;

  void OnStartRecord(const FspPlayerData& message) override;
  void OnRoomCreated(int32_t roomId) override;
  int32_t GetLocalActorId() override;
  void OnLoadingProgress(float progress) override;
  void OnControlStart() override;
  void OnGameEnd() override;
  void OnGameResult() override;
  bool IsEndedByServer() const;  // the present stage, by either of the two

  void OnFrameDone(int32_t frameIndex) override;
  void OnMonsterDied(const CMonster& monster) override;
  void OnSkillReleased(const CCreature& caster, int32_t skillId) override;
  void OnEnergyFilled() override;
};

}  // namespace MavoGame
