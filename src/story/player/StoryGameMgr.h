#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class AudioClip;
class AudioSource;
class Button;
class RawImage;
class RenderTexture;
class Template;
class TimelinePlayer;
class VideoPlayer;
}  // namespace Engine

class StoryGraph;

// The player of story graphs. A request queues a path; in its next frame the player loads that graph and starts it, and from
// then on steps it once a frame. It has what the nodes need to show a story: the root of the screens, a video player, an
// audio source, and the skip button. Each of these may be missing.
//
// The first request makes it from "Story/StoryGameMgr", and it lives until a reload. A story that is replaced by a request,
// or whose player ends, reports no completion.
class StoryGameMgr final : public Engine::Component {
 public:
  static inline Engine::Ref<StoryGameMgr> instance;  // from its first frame on

  Engine::Ref<StoryGraph> curGraph;
  Engine::Ref<Engine::VideoPlayer> videoPlayer;
  Engine::Ref<Engine::AudioSource> audio;
  Engine::Ref<Engine::Node> uiRoot;
  Engine::Ref<Engine::Node> AVProImage, videoRoot;  // the raw image, and what is shown and hidden with it
  Engine::Ref<Engine::Button> skip;

  // Of several requests in one frame the last one counts.
  static void Play(std::string_view path);
  static void UnInit();

  void StartStory();
  void StopStory();
  void ChangeGraph(StoryGraph* graph);
  void Skip();
  void ShowSkipBtn();

  Engine::Node* LoadUIPrefab(const Engine::Template& prefab);
  // These two hide the video.
  Engine::Node* LoadGamePrefab(const Engine::Template& prefab);
  Engine::Node* LoadTimelinePrefab(const Engine::Template& prefab);

  // The video appears when it is prepared, in a later frame.
  void PlayAVProVideo(std::string_view path, bool loop);
  void ShowAVProVideo(bool show);
  void StopVideo(bool hide);
  float GetAVProVideoTime() const;  // from 0 to 1
  void SetVideoLoop(bool loop);
  void SetPlaybackSpeed(float speed);

  void PlaySoundEffect(Engine::AudioClip* clip);
  void PlayBGM(Engine::AudioClip* clip);
  void StopBGM();

  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;
  void OnDestroyed() override;

  static void Describe(Engine::TypeInfo<StoryGameMgr>& type);

 private:
  void LoadStory(const std::string& path);
  void ExitGraph();
  void ReleaseGraphs();
  void HideSkipBtn();
  void BindVideoTexture();
  void ReleaseVideoTexture();
  void OnVideoPrepare(Engine::VideoPlayer* player);
  void OnVideoPlayEnd(Engine::VideoPlayer* player);
  void OnTimelineEnd(Engine::TimelinePlayer* director);

  std::vector<Engine::Ref<StoryGraph>> m_loadedGraphs;  // the requested one and all that it leads to
  Engine::Ref<Engine::RenderTexture> videoTexture;
  Engine::Ref<Engine::RawImage> raw;
};
