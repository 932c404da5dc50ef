#pragma once

#include <string_view>

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "ui/widgets/MissingPart.h"

namespace Engine {
class KitTexture;
class RawImage;
class VideoPlayer;
}  // namespace Engine

// Both show a video of the downloaded package "video" through the video player on their node.

// Loops a guide video in the raw image on its node.
class VideoGuidePlayer final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<VideoGuidePlayer>& type);

  // Stops what plays and loads another video of the package "video", by its name.
  void SetVideo(std::string_view VideoName);
  // Loads the first pictures, so that Play begins without a pause.
  void Prepare();
  // Plays the video from where it is, again and again.
  void Play();
  // Holds the video where it is.
  void Pause();

  // Finds the parts of the player. The program calls it.
  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override;

 private:
  bool FindParts();  // false without a player

  Engine::Ref<Engine::RawImage> m_textureTarget;
  Engine::Ref<Engine::VideoPlayer> m_videoPlayer;
  Widgets::MissingPart m_missing;
};

// Plays a video in the older kit's texture widget on its node, and reports how far it is.
class VideoPlayerHelp final : public Engine::Component {
 public:
  using Action = Engine::Callback<void()>;
  using ProgressCallback = Engine::Callback<void(float progress)>;

  static void Describe(Engine::TypeInfo<VideoPlayerHelp>& type);

  // Loads a video of the package "video", by its name. The callbacks run when it can be played, at the end of each
  // pass, and with its progress from 0 to 1 while it plays.
  void Init(std::string_view VideoName, Action prepareCompleteCallback = {}, Action completeCallback = {},
            ProgressCallback progressCallback = {});
  // Loads the first pictures, so that Play begins without a pause.
  void Prepare();
  // Plays the video from where it is.
  void Play();
  // Holds the video where it is.
  void Pause();

  // Called when the video can be played.
  void SetOnPrepareCompletedCallback(Action cb) { m_onPrepareCompleted = std::move(cb); }
  // Called at the end of each pass.
  void SetOnPlayCompleteCallback(Action cb) { m_onPlayCompleted = std::move(cb); }
  // Called with the progress from 0 to 1 while the video plays.
  void SetOnPlayProgressCallback(ProgressCallback cb) { m_onPlayProgress = std::move(cb); }

  // The component that plays the video; nil until Init.
  Engine::VideoPlayer* GetVideoPlayer() const;
  // The video's length in seconds; 0 until it is prepared.
  float VideoDuration() const;
  // How much of the video has played, from 0 to 1; 0 until it is prepared.
  float VideoProgress() const;

  void OnFrame() override;

 private:
  bool HasPlayer(std::string_view operation) const;
  void OnPrepareCompleted(Engine::VideoPlayer*) { m_onPrepareCompleted(); }
  void OnPlayCompleted(Engine::VideoPlayer*) { m_onPlayCompleted(); }

  Engine::Ref<Engine::KitTexture> m_textureTarget;
  Engine::Ref<Engine::VideoPlayer> m_videoPlayer;
  Action m_onPrepareCompleted, m_onPlayCompleted;
  ProgressCallback m_onPlayProgress;
};
