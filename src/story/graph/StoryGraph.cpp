#include "story/graph/StoryGraph.h"

#include <algorithm>
#include <utility>

#include "core/json/JSONObject.h"
#include "engine/content/Template.h"
#include "engine/device/Clock.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Guarded.h"
#include "engine/media/VideoPlayer.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "framework/runtime/bridge/UtilFGNotifyLua.h"
#include "story/graph/FlowNodes.h"
#include "story/graph/MediaNodes.h"
#include "story/player/StoryGameMgr.h"

namespace {

// Shared by all graphs, because a circle may lead through several.
struct EntryCount {
  int32_t frame = -1, entries = 0;
};

// Not inlined: the strings would stay on the stack through a chain of a thousand nodes.
[[gnu::noinline]] void LogFinished(const StoryBaseNode& node) {
  Engine::Log::Info("节点播放完毕:" + node.ToString());
}

}  // namespace

// ---- The run ----

void StoryGraph::StartPlay() {
  EndRun();
  ClearUI();
  instantiateObjects.clear();
  isStart = true;
  const uint32_t run = ++m_run;
  for (Engine::GraphNode* node : Nodes()) {
    if (auto* start = dynamic_cast<StartNode*>(node)) AddPlayNode(*start);
    if (m_run != run) return;
  }
}

void StoryGraph::UpdateNode(float deltaTime) {
  const uint32_t run = m_run;
  for (size_t index = 0; m_run == run && index < runningNodeList.size(); ++index) {
    if (StoryBaseNode* node = runningNodeList[index]) Engine::Guarded([&] { node->UpdateNode(deltaTime); });
  }
}

void StoryGraph::AddPlayNode(StoryBaseNode& node) {
  if (!isStart || !CountEntry()) return;
  const uint32_t run = m_run;
  if (dynamic_cast<AVProVideoNode*>(&node)) FinishVideos();
  if (m_run != run || IsRunning(node)) return;  // branches that meet in a running node have one run of it
  runningNodeList.emplace_back(&node);
  Engine::Guarded([&] { node.OnEnter(); });
}

[[gnu::noinline]] bool StoryGraph::CountEntry() {
  EntryCount& count = Engine::FreshState<EntryCount>();
  if (count.frame != Engine::Clock::FrameNumber()) count = {Engine::Clock::FrameNumber(), 0};
  if (++count.entries <= kMaxEntriesPerFrame) return true;
  Engine::ReportMistake("The story graph \"" + Path() + "\" runs in a circle of nodes that finish at once.");
  StopPlay();
  return false;
}

void StoryGraph::FinishVideos() {
  const uint32_t run = m_run;
  for (size_t index = runningNodeList.size(); m_run == run && index-- > 0;) {
    if (index >= runningNodeList.size()) continue;  // the successors of a video have finished other nodes
    if (auto* video = dynamic_cast<AVProVideoNode*>(runningNodeList[index].Get())) video->OnFinish();
  }
}

void StoryGraph::OnNodePlayFinish(StoryBaseNode& node, const StoryBaseNode::NodeList* addNodes) {
  const auto entry = std::ranges::find(runningNodeList, &node, &Engine::Ref<StoryBaseNode>::Get);
  if (entry == runningNodeList.end()) return;
  *entry = runningNodeList.back();
  runningNodeList.pop_back();

  const uint32_t run = m_run;
  LogFinished(node);
  for (StoryBaseNode* next : addNodes ? *addNodes : node.Successors()) {
    if (next && m_run == run) AddPlayNode(*next);
  }
}

bool StoryGraph::IsRunning(const StoryBaseNode& node) const {
  return std::ranges::any_of(runningNodeList, [&](const StoryBaseNode* running) { return running == &node; });
}

// ---- The end ----

void StoryGraph::EndRun() {
  if (!std::exchange(isStart, false)) return;
  ++m_run;
  for (StoryBaseNode* node : std::exchange(runningNodeList, {})) {
    if (node) node->Abandon();
  }
}

void StoryGraph::StopPlay() {
  if (!isStart) return;
  EndRun();
  const JSONObject message(JSONObject::Type::OBJECT);
  message.AddField("path", param);
  MavoGame::UtilFGNotifyLua::NotifyLua(MavoGame::EnumFGNotifyLuaKey::user,
                                       MavoGame::EnumFGNotifyLuaAction::action_play_story_graph_complete,
                                       message.ToString());
  // The scripts may have answered by starting this graph or another one, which then plays on.
  if (isStart) return;
  StoryGameMgr* player = StoryGameMgr::instance;
  if (player && player->curGraph.Get() == this) return player->StopStory();
  ClearUI();
}

void StoryGraph::OnExit() {
  EndRun();
  if (StoryGameMgr::instance) StoryGameMgr::instance->StopBGM();
  ClearUI();
  if (StoryGameMgr::instance) StoryGameMgr::instance->StopVideo(true);
}

void StoryGraph::ClearUI() {
  // By index, because the objects' last hooks may reach this graph.
  for (size_t index = 0; index < instantiateObjects.size(); ++index) Engine::DestroyNow(instantiateObjects[index]);
}

void StoryGraph::AtDestruction() {
  StoryGameMgr* player = StoryGameMgr::instance;
  if (player && player->curGraph.Get() == this) player->StopStory();
  EndRun();
  ClearUI();
  Graph::AtDestruction();
}

// ---- What comes from the player ----

StoryGameMgr* StoryGraph::Player() const {
  return isStart ? StoryGameMgr::instance.Get() : nullptr;
}

Engine::Node* StoryGraph::Record(Engine::Node* object) {
  if (!object) return nullptr;
  instantiateObjects.emplace_back(object);
  return object;
}

Engine::Node* StoryGraph::LoadUIPrefab(Engine::Template& prefab) {
  Engine::Log::Info("LoadUIPrefab:" + Engine::Value(&prefab).Text());
  return Player() ? Record(Player()->LoadUIPrefab(prefab)) : nullptr;
}

Engine::Node* StoryGraph::LoadGamePrefab(Engine::Template& prefab) {
  return Player() ? Record(Player()->LoadGamePrefab(prefab)) : nullptr;
}

Engine::Node* StoryGraph::LoadTimelinePrefab(Engine::Template& prefab) {
  return Player() ? Record(Player()->LoadTimelinePrefab(prefab)) : nullptr;
}

void StoryGraph::PlayAVProVideo(std::string_view path, bool loop) const {
  if (Player()) Player()->PlayAVProVideo(path, loop);
}

void StoryGraph::HideVideo() const {
  if (Player()) Player()->ShowAVProVideo(false);
}

bool StoryGraph::HasVideo() const {
  return Player() && Player()->videoPlayer && Player()->videoPlayer->IsEnabled();
}

float StoryGraph::VideoTime() const {
  return Player() ? Player()->GetAVProVideoTime() : 0;
}

void StoryGraph::SetVideoLoop(bool loop) const {
  if (Player()) Player()->SetVideoLoop(loop);
}

void StoryGraph::SetPlayBackSpeed(float speed) const {
  if (Player()) Player()->SetPlaybackSpeed(speed);
}

void StoryGraph::PlaySoundEffect(Engine::AudioClip* clip) const {
  if (Player()) Player()->PlaySoundEffect(clip);
}

void StoryGraph::PlayBGM(Engine::AudioClip* clip) const {
  if (Player()) Player()->PlayBGM(clip);
}

void StoryGraph::StopBGM() const {
  if (Player()) Player()->StopBGM();
}
