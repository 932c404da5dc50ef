#pragma once

namespace MavoGame {

// What happens in a fight. Sender and listeners agree on the parameter of each.
enum class FG_GameEvent {
  StartGame,
  ShowTips,
  CameraEvent,
  GameOver,
  PlayTimeline,
  TimelineEnd,
  MiniMapInfo,
  MapAreaGuard,
  EventID,
  CanShowWeakGuide,
  TimelineEvent,
  CreateBoss,
  BossDead,
  BossHPChanged,
  BossShowCast,
  BossCastInterrupt,
  PauseGame,
  PlayerDead,
  PlayerAIReScan,
  ExitFightGame,
  AssetBundle_Unload,
  StartArchive,
  EditClient_GameStart,
  EditClient_OnMapLoaded
};

}  // namespace MavoGame
