/*
 * Plays one story graph at a time and lends its nodes a screen root, video, sound and a skip
 * button. A request only stores a path in shared state; the player takes it in its start or a
 * frame, ends the present graph, loads the new one with the graphs it leads to, and starts it. In
 * other frames the video fetch moves on first and the graph second. A video is fetched, opened,
 * prepared and then shown, and its end goes out through EventManager, as a timeline's does.
 */
#include "story/player/StoryGameMgr.h"

#include <algorithm>
#include <utility>

#include "engine/animation/TimelinePlayer.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/controls/Button.h"
#include "engine/device/Clock.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Log.h"
#include "engine/media/AudioClip.h"
#include "engine/media/AudioSource.h"
#include "engine/media/VideoPlayer.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/values/Text.h"
#include "framework/runtime/bridge/FGDocmData.h"
#include "story/graph/EventManager.h"
#include "story/graph/FlowNodes.h"
#include "story/graph/StoryGraph.h"
#include "ui/root/paths/Children.h"
#include "ui/root/windows/MVUIManager.h"

namespace {

constexpr std::string_view kPlayerTemplate = "Story/StoryGameMgr", kDefaultStory = "Story/StoryGraph";
constexpr Engine::RenderTextureSize kVideoSize = {.width = 1344, .height = 750};
constexpr int32_t kSkipLabel = 700019;

struct StoryRequest {
  std::string storyPath;
  bool dirty = false;  // the path waits to be loaded
};

// Lies outside the player, so that Play can store a path before a new player has started. There is
// one slot: a second request before the next load replaces the first.
StoryRequest& QueuedStory() {
  return Engine::FreshState<StoryRequest>();
}

// Searches by name because `instance` stays null until OnStart. Two requests in a row before that
// would otherwise make two players.
Engine::Node* FindPlayerNode() {
  Engine::Node* made = Engine::Scene::Find("StoryGameMgr(Clone)");
  return made ? made : Engine::Scene::Find("StoryGameMgr");
}

std::vector<Engine::Ref<StoryGraph>> GraphsReachedFrom(StoryGraph& first) {
  std::vector<Engine::Ref<StoryGraph>> graphs = {&first};
  // The list is both result and queue, so it grows while the index walks it. If A leads to B and B
  // back to A, index 0 adds B, index 1 finds A listed already, and the walk ends with A and B.
  // Without the count, such a circle would never end.
  for (size_t index = 0; index < graphs.size(); ++index) {
    for (const Engine::GraphNode* node : graphs[index]->Nodes()) {
      const auto* change = dynamic_cast<const ChangeGraphNode*>(node);
      StoryGraph* next = change ? change->GraphPrefab.Get() : nullptr;
      if (next && std::ranges::count(graphs, next, &Engine::Ref<StoryGraph>::Get) == 0) graphs.emplace_back(next);
    }
  }
  return graphs;
}

// What a story shows lies in front of the scene and behind the windows, whose camera shows it, too. Without a camera a
// canvas would lie over all windows, and an area that takes taps would do so for them.
void PutBehindWindows(const Engine::Node& shown) {
  Engine::Camera* camera = MVUIManager::uiCamera();
  if (!camera) return;
  for (Engine::Canvas* canvas : shown.GetAllBelow<Engine::Canvas>(true)) {
    // A canvas that has a camera keeps it. One on a layer that the windows' camera doesn't draw is
    // left alone, because that camera would not show it.
    const bool isFree = canvas->IsRoot() && canvas->Mode() == Engine::CanvasMode::BeforeCamera && !canvas->GetCamera();
    if (isFree && camera->Shows(canvas->GetNode().Layer())) canvas->SetCamera(camera);
  }
}

}  // namespace

// ---- Requests and the player's life ----

void StoryGameMgr::Play(std::string_view path) {
  if (!FindPlayerNode()) {
    const auto* prefab = Engine::Resources::Load<Engine::Template>(kPlayerTemplate);
    if (!prefab) return Engine::ReportMistake("The story player's template \"Story/StoryGameMgr\" is missing.");
    Engine::Instantiate(*prefab);
  }
  // Has to be in place before a new player's OnStart, which queues the default story when it finds
  // no request.
  QueuedStory() = {std::string(path), true};
}

void StoryGameMgr::UnInit() {
  QueuedStory() = {};
  StoryGameMgr* player = instance;
  // One that has had no frame yet would find nothing queued, and play the default story.
  if (const Engine::Node* node = player ? nullptr : FindPlayerNode()) player = node->Get<StoryGameMgr>();
  if (!player) return;
  // OnDestroyed stops the story again, but then finds no graph and an empty list, and only hides
  // the button.
  player->StopStory();
  player->SetEnabled(false);
  MVUI::DestroyObj(&player->GetNode());
  instance = nullptr;
}

void StoryGameMgr::OnCreated() {
  Engine::Scene::KeepThroughScenes(GetNode());
  PutBehindWindows(GetNode());
  if (skip) skip->clicked.Add(this, &StoryGameMgr::Skip);
  // Noted before any story has run, as the speed that StopStory goes back to.
  if (videoPlayer) m_usualVideoSpeed = videoPlayer->speed;
  HideSkipBtn();
}

void StoryGameMgr::OnStart() {
  if (!QueuedStory().dirty) QueuedStory() = {std::string(kDefaultStory), true};
  instance = this;
  if (videoPlayer) {
    videoPlayer->prepared.Add(this, &StoryGameMgr::OnVideoPrepare);
    videoPlayer->endReached.Add(this, &StoryGameMgr::OnVideoPlayEnd);
  }
  if (!uiRoot) uiRoot = Engine::Scene::Find("ui_root");
  if (!AVProImage) AVProImage = Engine::Scene::Find("ui_root/VideoImage");
  if (!videoRoot) videoRoot = AVProImage;
  BindVideoTexture();
  // Where videoRoot is the image itself, the next line hides it again, so the order of the two
  // matters.
  if (videoRoot) videoRoot->SetActive(true);
  if (AVProImage) AVProImage->SetActive(false);
  LoadQueued();  // the frame hooks may have run already, and the first frame would be empty
}

void StoryGameMgr::OnFrame() {
  // A frame that loads a story doesn't step it, even if OnStart did the loading: loaded in frame
  // 120, a graph has its first step in 121.
  if (LoadQueued() || m_loadedInFrame == Engine::Clock::FrameNumber()) return;
  m_videoFetch.Step(Engine::Clock::Delta());
  OpenVideoWhenHere();
  if (curGraph) curGraph->UpdateNode(Engine::Clock::Delta());
  // What a graph's end has asked for follows at once, so that no frame between the two is empty.
  if (instance.Get() == this) LoadQueued();
}

bool StoryGameMgr::LoadQueued() {
  // Cleared before the load, so that a request made while the graph starts sets the flag again and
  // isn't lost.
  const bool isQueued = std::exchange(QueuedStory().dirty, false);
  if (!isQueued) return false;
  m_loadedInFrame = Engine::Clock::FrameNumber();
  // Passes a copy, because ending or starting a graph may call Play, which overwrites the stored
  // path while LoadStory still reads it.
  LoadStory(std::string(QueuedStory().storyPath));
  return true;
}

void StoryGameMgr::OnDestroyed() {
  StopStory();
  ReleaseVideoTexture();
  if (instance.Get() == this) instance = nullptr;
}

// ---- Graphs ----

void StoryGameMgr::LoadStory(const std::string& path) {
  // Comes before the lookup, so a wrong path leaves the player with no story instead of the former
  // one.
  StopStory();
  auto* graph = Engine::Resources::Load<StoryGraph>(path);
  if (!graph) return Engine::ReportMistake("There is no story graph \"" + path + "\".");
  m_loadedGraphs = GraphsReachedFrom(*graph);
  curGraph = graph;
  graph->SetParam(path);
  StartStory();
}

void StoryGameMgr::StartStory() {
  HideSkipBtn();
  if (curGraph) curGraph->StartPlay();
}

void StoryGameMgr::StopStory() {
  // Must stand before ExitGraph, which clears curGraph and would make this test fail. The graphs
  // are released only after OnExit has run.
  if (curGraph) SetPlaybackSpeed(m_usualVideoSpeed);  // the next story's videos don't run at the speed of this one's
  ExitGraph();
  ReleaseGraphs();
  HideSkipBtn();
}

void StoryGameMgr::ChangeGraph(StoryGraph* graph) {
  const Engine::Ref<StoryGraph> next = graph;
  ExitGraph();
  curGraph = next;
  // Null ends the story and releases its graphs. Otherwise they stay loaded, because the next one
  // may be among them and may lead back to the former.
  if (!next) return ReleaseGraphs();
  next->StartPlay();
}

void StoryGameMgr::ExitGraph() {
  // curGraph is cleared before OnExit runs, so a call that comes back here from OnExit doesn't
  // leave the same graph twice.
  if (StoryGraph* graph = std::exchange(curGraph, nullptr)) graph->OnExit();
}

// At the end of the frame, because their nodes may be in the middle of finishing.
void StoryGameMgr::ReleaseGraphs() {
  for (StoryGraph* graph : std::exchange(m_loadedGraphs, {})) Engine::Destroy(graph);
}

void StoryGameMgr::Skip() {
  // Unlike StopStory, this neither clears curGraph nor releases the graphs itself; it leaves the
  // ending to the graph's StopPlay.
  if (curGraph) curGraph->StopPlay();
}

void StoryGameMgr::ShowSkipBtn() {
  if (!skip) return;
  skip->GetNode().SetActive(true);
  const std::string label = MavoGame::FGDocmData::GetLabel("doc_label", "", kSkipLabel).value_or("");
  if (auto* text = skip ? skip->GetNode().GetBelow<Engine::Text>(true) : nullptr) text->SetText(label);
}

void StoryGameMgr::HideSkipBtn() {
  if (skip) skip->GetNode().SetActive(false);
}

// ---- Templates ----

Engine::Node* StoryGameMgr::LoadUIPrefab(const Engine::Template& prefab) {
  return Engine::Instantiate(prefab, uiRoot);
}

Engine::Node* StoryGameMgr::LoadGamePrefab(const Engine::Template& prefab) {
  // Also cancels a fetch under way, so that a video still being downloaded doesn't open over the
  // new object later.
  ShowAVProVideo(false);
  Engine::Node* object = Engine::Instantiate(prefab);
  if (object) PutBehindWindows(*object);
  return object;
}

Engine::Node* StoryGameMgr::LoadTimelinePrefab(const Engine::Template& prefab) {
  Engine::Node* object = LoadGamePrefab(prefab);
  auto* director = object ? object->Get<Engine::TimelinePlayer>() : nullptr;
  if (director) director->stopped.Add(this, &StoryGameMgr::OnTimelineEnd);
  return object;
}

void StoryGameMgr::OnTimelineEnd(Engine::TimelinePlayer* timeline) {
  Engine::Log::Info("Timeline播放结束");
  EventManager::GetInstance()->DispatchEvent(GameEvent::TIMELINE_END, &timeline->GetNode());
}

// ---- Video ----

void StoryGameMgr::PlayAVProVideo(std::string_view path, bool loop) {
  if (!videoPlayer) return Engine::ReportMistake("The story player has no video player.");
  videoPlayer->Stop();  // while the new one is fetched, the old one's end would be taken for its own
  videoPlayer->loop = loop;
  m_wasVideoPrepared = false;
  m_videoFetch.Begin(path);
  if (m_videoFetch.GetState() == Story::VideoFetch::State::Lost) {
    Engine::ReportMistake("The content has no video \"" + std::string(path) + "\".");
  }
  // Begin has made a first check already, so a video that is on the device opens in this call.
  // Otherwise OnFrame tries again.
  OpenVideoWhenHere();
}

void StoryGameMgr::OpenVideoWhenHere() {
  if (m_videoFetch.GetState() != Story::VideoFetch::State::Here || !videoPlayer) return;
  // Turns Here into Idle, so the next frame doesn't open the file again. The names stay, and File
  // still works below.
  m_videoFetch.Cancel();
  // StopVideo may have given the texture back, and hiding disables the player, so both are
  // restored before the path is set.
  BindVideoTexture();
  videoPlayer->SetEnabled(true);
  videoPlayer->SetPath(m_videoFetch.File());
}

bool StoryGameMgr::HasVideo() const {
  if (m_videoFetch.GetState() == Story::VideoFetch::State::Coming) return true;
  return videoPlayer && videoPlayer->IsEnabled() && (videoPlayer->IsPreparing() || videoPlayer->IsPrepared());
}

bool StoryGameMgr::HasVideoFailed() const {
  if (!videoPlayer || m_videoFetch.GetState() == Story::VideoFetch::State::Lost) return true;
  // An enabled player that neither prepares nor has prepared anything has given the file up. Once
  // the video was prepared, a later stop doesn't count as a failure.
  return videoPlayer->IsEnabled() && !m_wasVideoPrepared && !HasVideo();
}

bool StoryGameMgr::ShowsEndedVideo() const {
  const bool isShown = AVProImage && AVProImage->IsActive() && videoPlayer && videoPlayer->IsPrepared();
  // While the next video is fetched the player is stopped as well, which must not pass for an end.
  return isShown && !videoPlayer->IsPlaying() && m_videoFetch.GetState() != Story::VideoFetch::State::Coming;
}

void StoryGameMgr::ShowAVProVideo(bool show) {
  if (!show) m_videoFetch.Cancel();
  if (videoPlayer) videoPlayer->SetEnabled(show);
  if (AVProImage) AVProImage->SetActive(show);
  if (videoRoot) videoRoot->SetActive(show);
}

void StoryGameMgr::StopVideo(bool hide) {
  m_videoFetch.Cancel();
  if (videoPlayer) videoPlayer->Stop();
  if (!hide) return;
  ShowAVProVideo(false);
  ReleaseVideoTexture();
}

float StoryGameMgr::GetAVProVideoTime() const {
  // The count is also the divisor, so without one the result is 0. Of 250 frames, the last has
  // index 249 and gives 0.996.
  if (!videoPlayer || videoPlayer->FrameCount() <= 0) return 0;
  return static_cast<float>(videoPlayer->Frame()) / static_cast<float>(videoPlayer->FrameCount());
}

void StoryGameMgr::SetVideoLoop(bool loop) {
  if (videoPlayer) videoPlayer->loop = loop;
}

void StoryGameMgr::SetPlaybackSpeed(float speed) {
  if (videoPlayer) videoPlayer->speed = speed;
}

void StoryGameMgr::BindVideoTexture() {
  if (!videoTexture) videoTexture = Engine::RenderTexture::TakeTemporary(kVideoSize, "StoryVideo");
  raw = AVProImage ? AVProImage->Get<Engine::RawImage>() : nullptr;
  if (videoPlayer) videoPlayer->target = videoTexture;
  if (raw) raw->SetTexture(videoTexture);
}

void StoryGameMgr::ReleaseVideoTexture() {
  // Player and image let go of the texture first, since a released temporary texture may be handed
  // to another user.
  if (videoPlayer) videoPlayer->target = nullptr;
  if (raw) raw->SetTexture(nullptr);
  Engine::RenderTexture::ReleaseTemporary(videoTexture);
}

void StoryGameMgr::OnVideoPrepare(Engine::VideoPlayer* player) {
  m_wasVideoPrepared = true;
  ShowAVProVideo(true);
  player->Play();
}

void StoryGameMgr::OnVideoPlayEnd(Engine::VideoPlayer* player) {
  // A looping video reaches its end in each round, and none of these ends should move the story
  // on.
  if (player->loop) return;
  Engine::Log::Info("视频播放完毕:" + player->Path());
  EventManager::GetInstance()->DispatchEvent(GameEvent::AVPROVIDEO_PLAYEND, player->Path());
}

// ---- Sound ----

void StoryGameMgr::PlaySoundEffect(Engine::AudioClip* clip) {
  if (audio && clip) audio->PlayOnce(clip);
}

void StoryGameMgr::PlayBGM(Engine::AudioClip* clip) {
  if (!audio) return;
  // A null clip counts as well, so EndMusic with the former number no longer matches.
  ++m_musicNumber;
  audio->clip = clip;
  audio->loop = true;
  audio->Play();
}

void StoryGameMgr::StopBGM() {
  if (audio) audio->Stop();
}

void StoryGameMgr::EndMusic(int32_t number) {
  // If music 3 was replaced by music 4, EndMusic(3) does nothing, and only EndMusic(4) takes the
  // clip away.
  if (audio && number == m_musicNumber) audio->clip = nullptr;  // which leaves the sounds
}
