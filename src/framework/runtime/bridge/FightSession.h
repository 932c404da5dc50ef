#pragma once

#include <cstdint>

#include "engine/values/PluggedIn.h"
#include "engine/values/Vectors.h"
#include "framework/runtime/bridge/GameArchiveNode.h"

namespace MavoGame {

// What the framework asks of the fight game's client. The plain form is a program without one.
class FightSession : public Engine::PluggedIn<FightSession> {
 public:
  virtual ~FightSession() = default;

  // Client and EditClient.
  virtual bool isFightScene() const { return false; }
  virtual void SetNeedPlayStartTimeline(bool /*needPlayStartTimeline*/) {}
  virtual bool OpenRealtimeShadow() const { return false; }
  virtual bool UseLocalAB() const { return false; }
  virtual void ClearLuaFG_Config_Cache() {}
  virtual bool HasEditClient() const { return false; }

  // ResPreloadChecker: a resource that was not preloaded starts to load in a scene that is complete.
  virtual void StatisticResId(int32_t /*resId*/) {}
  // CGlobalCommonMgr.
  virtual void SwitchGameScene(bool /*isSLG*/, int32_t /*lastMapId*/) {}

  // TimelineManager. The framework never waits for a timeline's end.
  virtual void PlayTimeLine(int32_t /*id*/, bool /*isSLG*/) {}
  virtual void PlayTimeLineByLua(int32_t /*id*/, Engine::Vector3 /*position*/, Engine::Vector3 /*rotation*/) {}
  virtual void CloseTimelineByLua(int32_t /*id*/) {}
  virtual void ContinueTimeline() {}
  virtual void OnGuideInfo(int32_t /*guideId*/) {}

  // GameArchiveMgr.
  virtual void SetArchiveNode(GameArchiveNode) {}
  virtual GameArchiveNode TargetLoadGameArchiveNode() const { return GameArchiveNode::None; }
  virtual void Play_JiuGuanJiaoTan() {}
};

}  // namespace MavoGame
