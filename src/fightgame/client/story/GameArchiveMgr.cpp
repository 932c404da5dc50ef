/*
 * Keeps the story's progress as a node in the preferences beside the id of its user, and plays the
 * cutscenes whose end callbacks move that node on. Each step of the opening chain stores its node
 * before it starts its timeline, so the kept node names the cutscene that was under way. The talk
 * in the bar stores its node only at the end. Load announces a target through StartArchive, and
 * OnLoaded clears it.
 */
#include "fightgame/client/story/GameArchiveMgr.h"

#include "base/runtime/FG_EventSystemMgr.h"
#include "core/account/UtilUserData.h"
#include "core/device/DeviceManager.h"
#include "engine/device/Preferences.h"
#include "engine/render/SceneSettings.h"
#include "engine/values/Conversion.h"
#include "fightgame/client/entry/CGlobalCommonMgr.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/Stat.h"
#include "fightgame/client/story/TimelineManager.h"

namespace MavoGame {

GameArchiveLoadInfo GameArchiveLoadInfo::From(const Engine::Value& parameter) {
  return Engine::Conversion<GameArchiveLoadInfo>::From(parameter);
}

// Nodes run from 1 up to and including FightWithABTEnd, so 0 is not offered. The three groups get
// separate copies of the list.
Engine::Dictionary<int32_t, Engine::Array<int32_t>> GameArchiveMgr::VersionNodes = [] {
  Engine::Array<int32_t> all;
  for (int32_t node = 1; node <= static_cast<int32_t>(GameArchiveNode::FightWithABTEnd); ++node) all.push_back(node);
  return Engine::Dictionary<int32_t, Engine::Array<int32_t>>{{-1, all}, {0, all}, {1, all}};
}();

void GameArchiveMgr::Init() {
  LoadCount = 0;
  EnableArchive(EnableGameArchive);
}

void GameArchiveMgr::EnableArchive(bool flag) {
  EnableGameArchive = flag;
  // SetTarget also resets m_isTargetKept, so the flag has to be set after it.
  SetTarget(GameArchiveNode::None);
  m_isTargetKept = flag;
}

void GameArchiveMgr::SetTarget(GameArchiveNode node) {
  m_target = node;
  m_isTargetKept = false;
}

GameArchiveNode GameArchiveMgr::ReadGameArchiveNodeFromCache() const {
  if (UtilUserData::GetUserId() != Engine::Preferences::GetInt(GameUID)) return GameArchiveNode::None;
  return static_cast<GameArchiveNode>(Engine::Preferences::GetInt(GameArchiveNodeName));
}

void GameArchiveMgr::SetArchiveNode(GameArchiveNode node) {
  CurGameArchiveNode = node;
  SetTarget(node);
  // Later loads in this run take m_target, since SetTarget has turned off reading the preferences.
  // The stored copy serves a run that begins with EnableArchive(true).
  if (!EnableGameArchive) return;
  Engine::Preferences::SetInt(GameArchiveNodeName, static_cast<int32_t>(node));
  SetUID();
}

void GameArchiveMgr::SetUID() {
  Engine::Preferences::SetInt(GameUID, UtilUserData::GetUserId());
}

// Changes the preferences alone: CurGameArchiveNode and m_target stay as they are.
void GameArchiveMgr::ClearGameArchive() {
  Engine::Preferences::SetInt(GameArchiveNodeName, 0);
  Engine::Preferences::SetInt(GameUID, -1);
}

void GameArchiveMgr::Load(GameArchiveNode targetNode) {
  SetTarget(targetNode);
  // The comparison goes by the enum's numeric order: Stage3_Timeline4 itself still counts as
  // containing the fight, the next higher node does not.
  const GameArchiveLoadInfo info =
      NewGameArchiveInfo(Client::Required().m_DefaultStageId, targetNode <= GameArchiveNode::Stage3_Timeline4);
  FG_EventSystemMgr::Instance()->DispatchEvent(FG_GameEvent::StartArchive,
                                               Engine::Conversion<GameArchiveLoadInfo>::To(info));
}

void GameArchiveMgr::OnLoaded() {
  SetTarget(GameArchiveNode::None);
  AddLoadCount();
}

void GameArchiveMgr::PlayStage3_Timeline2() {
  SetArchiveNode(GameArchiveNode::Stage3_Timeline2);
  TimelineManager::Required().PlayTimeLine(1003, {this, &GameArchiveMgr::PlayDriveHome});
  Client::Required().StatVideo2Event();
}

void GameArchiveMgr::PlayDriveHome() {
  Stat::TrackFacebookEvent(StatEvent::VIDEO2_PLAY_END);
  SetArchiveNode(GameArchiveNode::Stage3_Timeline3);
  TimelineManager::Required().PlayTimeLine(1008, {this, &GameArchiveMgr::PlayArrival});
  // Linear fog starts at a distance of 10 and is full at 450, so it is half as dense at 230.
  if (DeviceManager::IsHighLevel()) {
    Engine::SceneSettings& scene = Engine::SceneSettings::current;
    scene.fog = true;
    scene.fogMode = Engine::FogMode::Linear;
    scene.fogColour = {0.73f, 0.76f, 0.84f, 1};
    scene.fogStart = 10;
    scene.fogEnd = 450;
  }
  Client& client = Client::Required();
  client.StatTimeline3Event();
  Stat::IsBTest() ? client.StatBMoveToTable() : client.StatAMoveToTable();
}

void GameArchiveMgr::PlayArrival() {
  SetArchiveNode(GameArchiveNode::Stage3_Timeline4);
  TimelineManager::Required().PlayTimeLine(TimelineManager::kArrivalTimeline, [this] {
    CGlobalCommonMgr::SwitchGameScene(true);
    SetArchiveNode(GameArchiveNode::EnterSLG1);
  });
}

void GameArchiveMgr::Play_JiuGuanJiaoTan() {
  TimelineManager::Required().PlayTimeLine(1018, [this] {
    SetArchiveNode(GameArchiveNode::CangKuJiaoTan_End);
    CGlobalCommonMgr::SwitchGameScene(true);
    ReportGuideToScripts("172");
  });
}

}  // namespace MavoGame
