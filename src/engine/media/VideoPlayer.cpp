/*
 * Moves a position through a video on unscaled time and reports when the video is ready and when
 * it ends. Prepare only notes the current frame number; Move opens the video in a later frame and
 * from then on advances the time while playback is wanted. Stop takes all of this back, so the
 * next Play starts with preparing again.
 */
#include "engine/media/VideoPlayer.h"

#include <algorithm>

#include "engine/device/Clock.h"
#include "engine/device/Log.h"
#include "engine/scene/Moment.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"
#include "engine/values/Repeats.h"

namespace Engine {

void VideoPlayer::SetPath(const std::string& path) {
  Stop();
  m_path = path;
  Prepare();
}

bool VideoPlayer::HasNewClip() const {
  return m_path.empty() && clip != m_openClip;
}

void VideoPlayer::Prepare() {
  if (m_isPrepared && HasNewClip()) Stop();
  if (IsActiveAndEnabled() && (clip || !m_path.empty()) && m_askedAt < 0) m_askedAt = Clock::FrameNumber();
}

void VideoPlayer::Play() {
  if (!IsActiveAndEnabled()) return;
  if (!m_isPrepared || HasNewClip()) Prepare();
  // Set only after Prepare, which may call Stop for a changed clip and so clear the wish to play.
  m_isWanted = true;
  if (m_isPrepared && HasCome(Length(), m_time)) m_time = 0;
}

void VideoPlayer::Stop() {
  m_isWanted = m_isPrepared = false;
  m_askedAt = -1;
  m_time = 0;
}

Texture* VideoPlayer::GetTexture() const {
  if (target) return target;
  return m_isPrepared ? m_ownTexture.Get() : nullptr;
}

int64_t VideoPlayer::Frame() const {
  if (!m_isPrepared) return 0;
  // The small addition makes up for rounding: after SetFrame(n) the product can lie just below n,
  // and the cast would cut it to n - 1.
  const auto frame = static_cast<int64_t>(m_time * m_format.frameRate + 1e-4);
  // At the very end, 90 frames at 30 a second give 3 * 30 = 90, but the last picture is 89.
  return std::min(frame, m_format.frameCount - 1);
}

void VideoPlayer::SetFrame(int64_t frame) {
  if (m_isPrepared) SetTime(static_cast<double>(frame) / m_format.frameRate);
}

void VideoPlayer::SetTime(double seconds) {
  if (m_isPrepared) m_time = std::clamp(seconds, 0.0, Length());
}

void VideoPlayer::OnEnabled() {
  AnimatedComponent::OnEnabled();
  if (playOnAwake) {
    Play();
  } else if (!m_path.empty()) {
    Prepare();
  }
}

void VideoPlayer::OnDisabled() {
  AnimatedComponent::OnDisabled();
  Stop();
}

void VideoPlayer::AtDestruction() {
  if (m_ownTexture) DestroyNow(m_ownTexture);
}

void VideoPlayer::Move(const FrameTimes& times) {
  if (m_askedAt >= 0 && m_askedAt < Clock::FrameNumber()) return Open();
  if (IsPlaying()) Advance(times.unscaled * std::max(speed, 0.0f));
}

void VideoPlayer::Open() {
  m_askedAt = -1;
  if (m_path.empty() && !clip) return Stop();
  if (!m_isPrepared) {
    try {
      m_format = m_path.empty() ? VideoFormat(*clip) : VideoClip::FormatOf(m_path);
    } catch (const Error& error) {
      // The request is already cleared, so a failed video is not tried again in each frame, only
      // at the next Prepare or Play.
      m_isWanted = false;
      return Log::Error(error.Message());
    }
    if (!target) RenderTexture::Allocate(m_ownTexture, {.width = m_format.width, .height = m_format.height}, "Video");
    m_openClip = clip;
    m_isPrepared = true;
  }
  prepared(this);
}

void VideoPlayer::Advance(double seconds) {
  m_time += seconds;
  // A listener of the end may stop it, or play it again.
  for (int left = kMostRepeats; IsPlaying() && HasCome(Length(), m_time); --left) {
    // Bounds the passes told in one frame, for a video that is very short against the step or a
    // listener that keeps restarting it.
    if (left == 0) {
      m_time = 0;
      return;
    }
    // State and time are settled before the listeners hear of the end, so what they do with Stop
    // or Play holds. With a loop, 3.1 seconds in a video of 3 go on at 0.1.
    m_isWanted = loop;
    m_time = loop ? std::max(m_time - Length(), 0.0) : Length();
    endReached(this);
  }
}

}  // namespace Engine
