#pragma once

#include <cstdint>
#include <string>

#include "engine/media/VideoClip.h"
#include "engine/motion/AnimatedComponent.h"
#include "engine/render/RenderTexture.h"
#include "engine/values/Listeners.h"

namespace Engine {

// Plays a video: that of a path, or of the clip when there is no path. Frames are not decoded, so nothing appears in
// its texture. It has to be prepared first, which takes until a later frame; playing prepares it if needed. It runs on
// real time.
class VideoPlayer final : public AnimatedComponent {
 public:
  static void Describe(TypeInfo<VideoPlayer>& type);

  // The video that plays when there is no `path`.
  Ref<VideoClip> clip;
  // The video starts by itself when the player is shown.
  bool playOnAwake = true;
  // The video begins again at its end.
  bool loop = false;
  // How fast it plays; 1 is normal.
  float speed = 1;
  Ref<RenderTexture> target;  // without one it has a texture of its own

  // The file that plays. Setting it ends what was playing.
  const std::string& Path() const { return m_path; }
  // Ends what was playing. An enabled player prepares the new one by itself.
  void SetPath(const std::string& path);

  // Gets the video of an active player ready, which takes until a later frame; `prepared` tells when.
  void Prepare();
  bool IsPreparing() const { return m_askedAt >= 0; }
  // The video can be played at once.
  bool IsPrepared() const { return m_isPrepared; }
  // Plays the video from where it is, or anew after its end, as soon as it is ready.
  void Play();
  // Holds the video where it is.
  void Pause() { m_isWanted = false; }
  void Stop();  // it has to be prepared again
  // The video is running.
  bool IsPlaying() const { return m_isPrepared && m_isWanted; }

  Texture* GetTexture() const;  // null without a target until it is prepared
  // How many pictures the video has; like its rate and length 0 until it is prepared.
  int64_t FrameCount() const { return m_isPrepared ? m_format.frameCount : 0; }
  // How many pictures the video has a second.
  float FrameRate() const { return m_isPrepared ? m_format.frameRate : 0; }
  // The video's length in seconds.
  double Length() const { return m_isPrepared ? m_format.Length() : 0; }
  // The picture that is shown, by its number from 0. Setting it does nothing until the video is prepared.
  int64_t Frame() const;
  void SetFrame(int64_t frame);
  // The position in seconds. Setting it does nothing until the video is prepared.
  double Time() const { return m_time; }
  void SetTime(double seconds);

  // Raised when the video can be played.
  Listeners<VideoPlayer*> prepared;
  Listeners<VideoPlayer*> endReached;  // at the end of each pass, too

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void AtDestruction() override;
  bool HasNewClip() const;  // the clip differs from the prepared one
  void Move(const FrameTimes& times) override;
  void Open();
  void Advance(double seconds);

  std::string m_path;
  Ref<VideoClip> m_openClip;
  Ref<RenderTexture> m_ownTexture;
  VideoFormat m_format;
  double m_time = 0;
  int32_t m_askedAt = -1;  // the frame in which preparing was requested, until it is reported done
  bool m_isPrepared = false;
  bool m_isWanted = false;  // playback was requested
};

}  // namespace Engine
