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

  void SetVideo(std::string_view VideoName);  // stops what plays, and prepares the new one for Play
  void Prepare();
  void Play();
  void Pause();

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
  using ProgressCallback = Engine::Callback<void(float)>;

  static void Describe(Engine::TypeInfo<VideoPlayerHelp>& type);

  void Init(std::string_view VideoName, Action prepareCompleteCallback = {}, Action completeCallback = {},
            ProgressCallback progressCallback = {});
  void Prepare();
  void Play();
  void Pause();

  void SetOnPrepareCompletedCallback(Action cb) { m_onPrepareCompleted = std::move(cb); }
  void SetOnPlayCompleteCallback(Action cb) { m_onPlayCompleted = std::move(cb); }  // once for each pass
  void SetOnPlayProgressCallback(ProgressCallback cb) { m_onPlayProgress = std::move(cb); }

  Engine::VideoPlayer* GetVideoPlayer() const;
  // Both 0 until the video is prepared, and for one without frames.
  float VideoDuration() const;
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
