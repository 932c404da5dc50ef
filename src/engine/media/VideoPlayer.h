#pragma once

#include <cstdint>
#include <string>

#include "engine/media/VideoClip.h"
#include "engine/motion/AnimatedComponent.h"
#include "engine/render/RenderTexture.h"
#include "engine/values/Listeners.h"

namespace Engine {

// Shows a video in a texture: that of a path, or of the clip when there is no path. It has to be prepared first, which
// takes until a later frame; playing prepares it if needed. It runs on real time.
class VideoPlayer final : public AnimatedComponent {
 public:
  static void Describe(TypeInfo<VideoPlayer>& type);

  Ref<VideoClip> clip;
  bool playOnAwake = true;
  bool loop = false;
  float speed = 1;
  Ref<RenderTexture> target;  // without one it has a texture of its own

  const std::string& Path() const { return m_path; }
  // Ends what was playing. An enabled player prepares the new one by itself.
  void SetPath(const std::string& path);

  void Prepare();
  bool IsPrepared() const { return m_isPrepared; }
  void Play();
  void Pause() { m_isWanted = false; }
  void Stop();  // it has to be prepared again
  bool IsPlaying() const { return m_isPrepared && m_isWanted; }

  Texture* GetTexture() const;  // null without a target until it is prepared
  // All 0 until it is prepared.
  int64_t FrameCount() const { return m_isPrepared ? m_format.frameCount : 0; }
  float FrameRate() const { return m_isPrepared ? m_format.frameRate : 0; }
  double Length() const { return m_isPrepared ? m_format.Length() : 0; }
  int64_t Frame() const;
  void SetFrame(int64_t frame);
  double Time() const { return m_time; }
  void SetTime(double seconds);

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
