/*
 * Runs the steps that show nothing themselves: the story's begin and end, the change to another
 * graph, a timed wait and a fight. Each entry first calls the base entry, which marks and resets
 * the node, and leaving goes through OnFinish, where the graph enters the successors. The wait is
 * moved on by the graph's update in each frame, the fight by the GameOver event on the fight
 * game's bus.
 */
#include "story/graph/FlowNodes.h"

#include "base/runtime/FG_EventSystemMgr.h"
#include "engine/values/Numbers.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "framework/config/stage/MapTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/bridge/FGLua.h"
#include "story/graph/StoryGraph.h"
#include "story/player/StoryGameMgr.h"

void StartNode::OnEnter() {
  StoryBaseNode::OnEnter();
  MoveNext();
}

void EndNode::OnEnter() {
  StoryBaseNode::OnEnter();
  // Stopping abandons this node and empties the running list, so the finish that follows normally
  // finds no entry in the graph and enters nothing.
  curGraph->StopPlay();
  MoveNext();
}

void ChangeGraphNode::OnEnter() {
  StoryBaseNode::OnEnter();
  if (!Require(GraphPrefab, "GraphPrefab")) {
    curGraph->StopPlay();
  } else if (StoryGameMgr::instance) {
    StoryGameMgr::instance->ChangeGraph(GraphPrefab);
  }
  OnFinish();
}

void WaitNode::OnEnter() {
  StoryBaseNode::OnEnter();
  if (data) return m_countdown.Start();
  LogError("has no data");
  OnFinish();
}

void WaitNode::UpdateNode(float deltaTime) {
  if (!data || !m_countdown.isPlaying) return;
  // Returns before the progress is written, because the finish has just reset it and may have led
  // back into this node.
  if (m_countdown.Advance(deltaTime, data->waitTime)) return OnFinish();
  data->progress = m_countdown.Percent(data->waitTime);
}

void WaitNode::Reset() {
  m_countdown.Stop();
  if (data) data->progress = 0;
}

void WaitNode::OnFinish() {
  // Comes before the base call, which enters the successors. If they lead back here, a later reset
  // would stop the new countdown.
  Reset();
  StoryBaseNode::OnFinish();
}

void FightGameNode::OnEnter() {
  StoryBaseNode::OnEnter();
  if (mapId == 0) {
    LogError("has no mapId");
    return OnFinish();
  }
  curGraph->HideVideo();
  MavoGame::FG_EventSystemMgr& bus = *MavoGame::FG_EventSystemMgr::Instance();
  if (!bus.HasListeners(MavoGame::FG_GameEvent::StartGame)) {
    LogError("has no script that starts its stage");
    return OnFinish();
  }
  // Registered before the dispatch, since GameOver may arrive while StartGame is still being sent.
  // OnGameOver then only sets m_isOver.
  m_listeners.Add(MavoGame::FG_GameEvent::GameOver, {this, &FightGameNode::OnGameOver});
  m_isStarting = true;
  bus.DispatchEvent(MavoGame::FG_GameEvent::StartGame, mapId);
  m_isStarting = false;
  if (m_isOver) OnFinish();  // not before, because the next fight would start inside the scripts of this one
}

std::string FightGameNode::WaitsForScripts() const {
  return MavoGame::GameServerManager::Instance()->IsRunning() ? "" : "its stage, which no script has started";
}

void FightGameNode::OnGameOver(const Engine::Value& isWon) {
  m_listeners.Clear();
  // Not before, because the first stage loads the tables.
  const auto maps = MavoGame::FightTable<MavoGame::CsvMapCfg>(MavoGame::eAC_CsvMapCfg);
  if (isWon == Engine::Value(false) && !maps->GetMapInfoCSV(mapId)) {
    LogError("has the mapId " + Engine::ToText(mapId) + ", and there is no such map");
  }
  m_isOver = true;
  if (!m_isStarting) OnFinish();
}

// The event also reaches scripts that still wait for the fight mode to load, before they can start the stage.
void FightGameNode::OnAbandoned() {
  MavoGame::FG_EventSystemMgr::Instance()->DispatchEvent(MavoGame::FG_GameEvent::ExitFightGame, {});
  MavoGame::FGLua::ForceLeaveMapDestroy(true, false);
}
