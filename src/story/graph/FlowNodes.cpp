#include "story/graph/FlowNodes.h"

#include "base/runtime/FG_EventSystemMgr.h"
#include "framework/runtime/bridge/FGLua.h"
#include "story/graph/StoryGraph.h"
#include "story/player/StoryGameMgr.h"

void StartNode::OnEnter() {
  StoryBaseNode::OnEnter();
  MoveNext();
}

void EndNode::OnEnter() {
  StoryBaseNode::OnEnter();
  curGraph->StopPlay();
  MoveNext();
}

void ChangeGraphNode::OnEnter() {
  StoryBaseNode::OnEnter();
  if (StoryGameMgr::instance) StoryGameMgr::instance->ChangeGraph(GraphPrefab);
  OnFinish();
}

void WaitNode::OnEnter() {
  StoryBaseNode::OnEnter();
  m_countdown.Start();
}

void WaitNode::UpdateNode(float deltaTime) {
  if (!data || !m_countdown.isPlaying) return;
  if (m_countdown.Advance(deltaTime, data->waitTime)) return OnFinish();
  data->progress = m_countdown.Percent(data->waitTime);
}

void WaitNode::Reset() {
  m_countdown.Stop();
  if (data) data->progress = 0;
}

void WaitNode::OnFinish() {
  Reset();
  StoryBaseNode::OnFinish();
}

void FightGameNode::OnEnter() {
  StoryBaseNode::OnEnter();
  curGraph->HideVideo();
  m_listeners.Add(MavoGame::FG_GameEvent::GameOver, {this, &FightGameNode::OnGameOver});
  MavoGame::FG_EventSystemMgr::Instance()->DispatchEvent(MavoGame::FG_GameEvent::StartGame, mapId);
}

void FightGameNode::OnGameOver(const Engine::Value&) {
  m_listeners.Clear();
  OnFinish();
}

// The event also reaches scripts that still wait for the fight mode to load, before they can start the stage.
void FightGameNode::OnAbandoned() {
  MavoGame::FG_EventSystemMgr::Instance()->DispatchEvent(MavoGame::FG_GameEvent::ExitFightGame, {});
  MavoGame::FGLua::ForceLeaveMapDestroy(true, false);
}
