/*
 * Plays a story as a list of running nodes: StartPlay enters the start nodes, UpdateNode updates
 * the list in each frame, and a finishing node is replaced by its successors within the same call.
 * Any call into a node may therefore stop or restart the graph, which the run number reveals.
 * Checks in the update end waits that have become vain and report a standstill. StopPlay tells the
 * scripts that the story is complete, while EndRun only abandons the nodes. Requests for screens,
 * videos and sounds go to the story player, but only while a run is on.
 */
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
#include "engine/values/Format.h"
#include "framework/runtime/bridge/UtilFGNotifyLua.h"
#include "story/graph/ComingEvents.h"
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
  // A run that is still on is dropped without a completion message, because EndRun sends none.
  EndRun();
  ClearUI();
  instantiateObjects.clear();
  EventManager::GetInstance()->ForgetEvents();
  m_lastFinished = nullptr;
  m_sinceCheck = m_standsFor = 0;
  isStart = true;
  // Both a start and the end of a run raise the number: first start 1, stop 2, next start 3.
  // Whoever compares it before and after a call into a node notices even a stop followed by a
  // restart.
  const uint32_t run = ++m_run;
  for (Engine::GraphNode* node : Nodes()) {
    if (auto* start = dynamic_cast<StartNode*>(node)) AddPlayNode(*start);
    if (m_run != run) return;
  }
}

void StoryGraph::UpdateNode(float deltaTime) {
  const uint32_t run = m_run;
  // Goes by index and reads the size anew, because updates remove and append nodes. A successor
  // appended now is updated in this same frame. If the first of A, B and C finishes, C moves into
  // its slot, which the loop has passed, and is updated in the next frame.
  for (size_t index = 0; m_run == run && index < runningNodeList.size(); ++index) {
    if (StoryBaseNode* node = runningNodeList[index]) Engine::Guarded([&] { node->UpdateNode(deltaTime); });
  }
  if (m_run != run || !isStart) return;
  if (runningNodeList.empty()) return EndWithoutEndNode();
  UncoverScene();
  WarnOfStandstill(deltaTime);
  constexpr float kCheckInterval = 0.2f;
  m_sinceCheck += deltaTime;
  // With frames of 0.15 seconds the second one reaches 0.3 and checks. The time then starts again
  // at 0 without the surplus.
  if (m_sinceCheck < kCheckInterval) return;
  m_sinceCheck = 0;
  EndVainWaits();
}

// The picture would also take the player's taps.
void StoryGraph::UncoverScene() const {
  const auto needsScene = [](const StoryBaseNode* node) { return node && node->NeedsScene(); };
  if (Player() && Player()->ShowsEndedVideo() && std::ranges::any_of(runningNodeList, needsScene)) HideVideo();
}

void StoryGraph::AddPlayNode(StoryBaseNode& node) {
  if (!isStart || !CountEntry()) return;
  const uint32_t run = m_run;
  // Done before the test for running, so that a video node that is entered again while it plays is
  // finished first and then starts anew.
  if (dynamic_cast<AVProVideoNode*>(&node)) FinishVideos();
  if (m_run != run || IsRunning(node)) return;  // branches that meet in a running node have one run of it
  // Listed before its entry, because a node that finishes there must be found by OnNodePlayFinish.
  runningNodeList.emplace_back(&node);
  Engine::Guarded([&] { node.OnEnter(); });
}

// Successors are entered inside the finish of their predecessor, so a circle of nodes that finish
// at once would never return. The entry that exceeds the limit stops the graph, and the count
// begins again with the next frame.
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
  // Runs backwards, because a removed entry is replaced by the last one, which has then been
  // visited already.
  for (size_t index = runningNodeList.size(); m_run == run && index-- > 0;) {
    if (index >= runningNodeList.size()) continue;  // the successors of a video have finished other nodes
    if (auto* video = dynamic_cast<AVProVideoNode*>(runningNodeList[index].Get())) video->OnFinish();
  }
}

void StoryGraph::OnNodePlayFinish(StoryBaseNode& node, const StoryBaseNode::NodeList* addNodes) {
  // A node that isn't listed, such as one already abandoned, enters nothing. Otherwise the last
  // entry takes its slot: when A leaves A, B, C, the list is C, B. It leaves before its successors
  // are entered, so that they may lead back to it.
  const auto entry = std::ranges::find(runningNodeList, &node, &Engine::Ref<StoryBaseNode>::Get);
  if (entry == runningNodeList.end()) return;
  *entry = runningNodeList.back();
  runningNodeList.pop_back();

  const uint32_t run = m_run;
  m_lastFinished = &node;
  LogFinished(node);
  // Goes depth first: a successor that finishes at once enters its own successors before the next
  // one here has its turn. A change of the run skips the rest.
  for (StoryBaseNode* next : addNodes ? *addNodes : node.Successors()) {
    if (next && m_run == run) AddPlayNode(*next);
  }
}

bool StoryGraph::IsRunning(const StoryBaseNode& node) const {
  return std::ranges::any_of(runningNodeList, [&](const StoryBaseNode* running) { return running == &node; });
}

// ---- Waits that would not end ----

void StoryGraph::EndWithoutEndNode() {
  // The node that finished last is where the story ran out. If none has finished since the start,
  // there was nothing to begin with.
  if (m_lastFinished) {
    m_lastFinished->LogError("ends the story, because it leads to no further node. An EndNode is missing");
  } else {
    Engine::ReportMistake("The story graph \"" + Path() + "\" has no StartNode.");
  }
  StopPlay();
}

// One at a time, because the node that goes on may send what others wait for. So those that have missed their event
// come first. The others may belong to a branch that the player hasn't chosen. So they only go on when the story needs
// them, and those on the way to its end before the rest.
void StoryGraph::EndVainWaits() {
  const auto awaits = [](const StoryBaseNode* node) { return node && !node->AwaitedEvents().empty(); };
  // Spares the search for coming events when nobody waits for one.
  if (std::ranges::none_of(runningNodeList, awaits)) return;
  const Story::ComingEvents coming(*this);
  if (!EndVainWait(coming, true) && !coming.LeadToEnd()) EndVainWait(coming, false);
}

bool StoryGraph::EndVainWait(const Story::ComingEvents& coming, bool wasMissed) {
  // A copy, because it is reordered here and the event handed over below may change the running
  // list. The partition is stable, so each group keeps its order.
  StoryBaseNode::NodeList waiting = runningNodeList;
  std::ranges::stable_partition(waiting, [](const StoryBaseNode* node) { return node && Story::IsOnWayToEnd(*node); });
  for (StoryBaseNode* node : waiting) {
    const std::vector<std::string> awaited = node ? node->AwaitedEvents() : std::vector<std::string>();
    // A null node has an empty list of events, so the condition is never tried with one.
    const auto event = std::ranges::find_if(
        awaited, [&](const std::string& name) { return !coming.MayCome(name) && node->HasMissed(name) == wasMissed; });
    if (event == awaited.end()) continue;
    if (!wasMissed) node->LogError("goes on without the event \"" + *event + "\", which the story can't send any more");
    // Given to this node alone and not sent on the bus, so others that wait for the same event
    // have to come up in a later check.
    Engine::Guarded([&] { node->OnGlobalEvent(*event); });
    return true;
  }
  return false;
}

void StoryGraph::WarnOfStandstill(float deltaTime) {
  constexpr float kPatience = 10;
  const auto waits = [](const StoryBaseNode* node) { return !node || !node->WaitsForScripts().empty(); };
  // A single node that the player or time can end is enough to start the patience anew. Null
  // entries count as waiting.
  if (!std::ranges::all_of(runningNodeList, waits)) {
    m_standsFor = 0;
    return;
  }
  const float before = std::exchange(m_standsFor, m_standsFor + deltaTime);
  // Only the frame that crosses the limit warns: from 9.98 to 10.01 it does, and in the next frame
  // the time before is already past 10.
  if (before >= kPatience || m_standsFor < kPatience) return;
  for (const StoryBaseNode* node : runningNodeList) {
    if (!node) continue;
    Engine::WarnOfMistake(Engine::Format(
        "The story graph \"{0}\" stands still until a script or an animation helps: its node \"{1}\" waits "
        "for {2}.",
        Path(), node->Name(), node->WaitsForScripts()));
  }
}

// ---- The end ----

void StoryGraph::EndRun() {
  // Cleared first, so that a nested call returns at once and the nodes being abandoned can neither
  // enter others nor reach the player through this graph.
  if (!std::exchange(isStart, false)) return;
  ++m_run;
  // The list is emptied before the first node is abandoned, so IsRunning is already false for all
  // of them in their last hooks.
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
  // If the player has this graph as its current one, the rest of the ending is left to it.
  // Otherwise the graph destroys its own objects.
  if (player && player->curGraph.Get() == this) return player->StopStory();
  ClearUI();
}

void StoryGraph::OnExit() {
  EndRun();
  // Uses the instance directly, because Player() returns null once the run has ended.
  if (StoryGameMgr::instance) StoryGameMgr::instance->StopBGM();
  ClearUI();
  if (StoryGameMgr::instance) StoryGameMgr::instance->StopVideo(true);
}

// Destroys what the run has loaded. The entries stay in the list until the next StartPlay, and
// objects recorded during the loop are reached as well.
void StoryGraph::ClearUI() {
  // By index, because the objects' last hooks may reach this graph.
  for (size_t index = 0; index < instantiateObjects.size(); ++index) Engine::DestroyNow(instantiateObjects[index]);
}

void StoryGraph::AtDestruction() {
  StoryGameMgr* player = StoryGameMgr::instance;
  if (player && player->curGraph.Get() == this) player->StopStory();
  // Does nothing if the player's stop has already ended the run.
  EndRun();
  ClearUI();
  Graph::AtDestruction();
}

// ---- What comes from the player ----

StoryGameMgr* StoryGraph::Player() const {
  // Gate for the calls below: without a run or a player they do nothing, or return null, false or
  // 0. So a node that goes on after the graph has stopped can't put anything on the screen.
  return isStart ? StoryGameMgr::instance.Get() : nullptr;
}

Engine::Node* StoryGraph::Record(Engine::Node* object) {
  if (!object) return nullptr;
  // Remembered so that ClearUI can destroy it, even if the node that asked for it has long
  // finished.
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
  return Player() && Player()->HasVideo();
}

bool StoryGraph::HasVideoFailed() const {
  return Player() && Player()->HasVideoFailed();
}

bool StoryGraph::IsVideoEndless() const {
  const Engine::VideoPlayer* video = HasVideo() ? Player()->videoPlayer.Get() : nullptr;
  // A video that loops, or whose speed is 0 or less, doesn't reach an end by itself.
  return video && (video->loop || video->speed <= 0);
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

int32_t StoryGraph::PlayBGM(Engine::AudioClip* clip) const {
  if (!Player()) return 0;
  Player()->PlayBGM(clip);
  // Read right after the start, so that it belongs to this music. The caller hands it back to
  // EndBGM, and 0 stands for no music.
  return Player()->MusicNumber();
}

void StoryGraph::EndBGM(int32_t number) const {
  if (Player()) Player()->EndMusic(number);
}
