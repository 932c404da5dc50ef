#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "story/player/VideoFetch.h"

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

// The player of story graphs. A request queues a path; in its next frame the player loads that graph and starts it, and
// from then on steps it once a frame. It has what the nodes need to show a story: the root of the screens, a video
// player, an audio source, and the skip button. Each of these may be missing.
//
// The first request makes it from "Story/StoryGameMgr", and it lives until a reload. A story that is replaced by a
// request, or whose player ends, reports no completion.
class StoryGameMgr final : public Engine::Component {
 public:
  static inline Engine::Ref<StoryGameMgr> instance;  // from its first frame on

  // The story that is played, or nil.
  Engine::Ref<StoryGraph> curGraph;
  // Shows the story's videos.
  Engine::Ref<Engine::VideoPlayer> videoPlayer;
  // Plays the story's music and sounds.
  Engine::Ref<Engine::AudioSource> audio;
  // The node on which the story's screens lie.
  Engine::Ref<Engine::Node> uiRoot;
  Engine::Ref<Engine::Node> AVProImage, videoRoot;  // the raw image, and what is shown and hidden with it
  // The button that ends the story.
  Engine::Ref<Engine::Button> skip;

  // Plays the story at that path, such as "Story/StoryGraph", from the player's next update on, which may still come in
  // this frame. It replaces the one before, which then reports no end. The end comes as
  // "user:action_play_story_graph_complete".
  static void Play(std::string_view path);
  // Ends the player. The program calls it.
  static void UnInit();

  // Starts the present story anew.
  void StartStory();
  // Ends the present story without a report. Skip reports its end.
  void StopStory();
  // Plays another story in place of the present one.
  void ChangeGraph(StoryGraph* graph);
  // Ends the present story as the skip button does.
  void Skip();
  // Shows the button that ends the story.
  void ShowSkipBtn();

  // Puts a copy of a template on the story's screens.
  Engine::Node* LoadUIPrefab(const Engine::Template& prefab);
  // Puts a copy of a template into the scene, and ends and hides the video.
  Engine::Node* LoadGamePrefab(const Engine::Template& prefab);
  // Puts a copy of a template with a timeline into the scene, and ends and hides the video.
  Engine::Node* LoadTimelinePrefab(const Engine::Template& prefab);

  // The video appears when it is prepared, in a later frame.
  void PlayAVProVideo(std::string_view path, bool loop);
  // Shows the video, or ends and hides it.
  void ShowAVProVideo(bool show);
  // Ends the video; `hide` also takes its picture away.
  void StopVideo(bool hide);
  // The video is on its way, or prepared and not hidden since.
  bool HasVideo() const;
  // The video that was asked for last can't be played: no package lists it, it can't be downloaded, or it is damaged.
  bool HasVideoFailed() const;
  bool ShowsEndedVideo() const;     // its last picture, which stays until it is hidden
  float GetAVProVideoTime() const;  // from 0 to just below 1, also at the end
  // Whether the video begins again at its end.
  void SetVideoLoop(bool loop);
  // How fast the video plays; 1 is normal.
  void SetPlaybackSpeed(float speed);

  // Plays a sound once.
  void PlaySoundEffect(Engine::AudioClip* clip);
  // Plays music, again and again, in place of that before.
  void PlayBGM(Engine::AudioClip* clip);
  // Ends the music, and with it the sounds that still play.
  void StopBGM();
  // Counts what PlayBGM has played.
  int32_t MusicNumber() const { return m_musicNumber; }
  void EndMusic(int32_t number);  // unless other music has begun since; sounds play on

  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;
  void OnDestroyed() override;

  static void Describe(Engine::TypeInfo<StoryGameMgr>& type);

 private:
  bool LoadQueued();  // false when no story was asked for
  void LoadStory(const std::string& path);
  void ExitGraph();
  void ReleaseGraphs();
  void HideSkipBtn();
  void BindVideoTexture();
  void ReleaseVideoTexture();
  void OpenVideoWhenHere();
  void OnVideoPrepare(Engine::VideoPlayer* player);
  void OnVideoPlayEnd(Engine::VideoPlayer* player);
  void OnTimelineEnd(Engine::TimelinePlayer* director);

  std::vector<Engine::Ref<StoryGraph>> m_loadedGraphs;  // the requested one and all that it leads to
  Engine::Ref<Engine::RenderTexture> videoTexture;
  Engine::Ref<Engine::RawImage> raw;
  float m_usualVideoSpeed = 1;
  int32_t m_loadedInFrame = -1;  // a story's first step comes in the frame after
  Story::VideoFetch m_videoFetch;
  bool m_wasVideoPrepared = false;  // the one that was asked for last
  int32_t m_musicNumber = 0;
};
