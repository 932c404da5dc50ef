#pragma once

#include "fightgame/sim/stage/CurrentStage.h"
#include "framework/runtime/bridge/FightSession.h"

namespace MavoGame {

// The fight client as the framework sees it. Before the client has loaded, what needs its managers does nothing.
class ClientSession : public FightSession {
 public:
  bool isFightScene() const override;
  void SetNeedPlayStartTimeline(bool needPlayStartTimeline) override;
  bool OpenRealtimeShadow() const override;
  bool UseLocalAB() const override;
  void ClearLuaFG_Config_Cache() override;
  bool HasEditClient() const override;

  void StatisticResId(int32_t resId) override;
  void SwitchGameScene(bool isSLG, int32_t lastMapId) override;

  void PlayTimeLine(int32_t id, bool isSLG) override;
  void PlayTimeLineByLua(int32_t id, Engine::Vector3 position, Engine::Vector3 rotation) override;
  void CloseTimelineByLua(int32_t id) override;
  void ContinueTimeline() override;
  void OnGuideInfo(int32_t guideId) override;

  void SetArchiveNode(GameArchiveNode node) override;
  GameArchiveNode TargetLoadGameArchiveNode() const override;
  void Play_JiuGuanJiaoTan() override;
};

// Gives the scripts' `GameShotMgr.Instance` and its like the stage of GameServerManager.
class ClientCurrentStage : public CurrentStage {
 public:
  FightStage* Get() override;
};

}  // namespace MavoGame
