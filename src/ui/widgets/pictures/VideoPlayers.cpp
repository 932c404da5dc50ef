/*
 * Drives the video player on a node and copies its current picture into a texture widget on each
 * frame while it plays. The guide player finds its parts whenever an operation needs them; the
 * helper finds them only in Init, which must therefore come before its other operations. Both get
 * the path of a video from one function, which also asks for the download.
 */
#include "ui/widgets/pictures/VideoPlayers.h"

#include "assets/resources/ResMgr.h"
#include "base/runtime/Debuger.h"
#include "base/runtime/GameMistakes.h"
#include "engine/canvas/Image.h"
#include "engine/kit/KitPicture.h"
#include "engine/media/VideoPlayer.h"
#include "engine/scene/Node.h"
#include "engine/values/Format.h"

namespace {

// A video that isn't on the device is fetched, for the next time that it is asked for.
std::string FileOf(std::string_view video) {
  ResMgr::PreDownLoadAsset("video", video, 0, false);
  return ResMgr::GetVideoLoadPath(video);
}

}  // namespace

// Scripts call a guide whose node has never been active, too.
bool VideoGuidePlayer::FindParts() {
  if (!m_textureTarget) m_textureTarget = GetNode().Get<Engine::RawImage>();
  if (!m_videoPlayer) m_videoPlayer = GetNode().Get<Engine::VideoPlayer>();
  if (!m_missing.Check(m_videoPlayer, *this, "VideoPlayer")) return false;
  // A missing image is only reported: the video can still be loaded and played without a place to
  // show it.
  m_missing.Check(m_textureTarget, *this, "RawImage");
  return true;
}

void VideoGuidePlayer::OnCreated() {
  FindParts();
}

void VideoGuidePlayer::SetVideo(std::string_view VideoName) {
  if (!FindParts()) return;
  m_videoPlayer->Stop();
  // Play may have set this for the previous video. It is cleared so that the new one waits for
  // Play.
  m_videoPlayer->playOnAwake = false;
  m_videoPlayer->SetPath(FileOf(VideoName));
  m_videoPlayer->Prepare();
}

void VideoGuidePlayer::Prepare() {
  if (FindParts()) m_videoPlayer->Prepare();
}

void VideoGuidePlayer::Play() {
  if (!FindParts()) return;
  // With playOnAwake set, a Play on a node that isn't active yet can take effect once the node
  // becomes active.
  m_videoPlayer->playOnAwake = m_videoPlayer->loop = true;
  m_videoPlayer->Play();
}

void VideoGuidePlayer::Pause() {
  if (FindParts()) m_videoPlayer->Pause();
}

void VideoGuidePlayer::OnFrame() {
  if (m_videoPlayer && m_videoPlayer->IsPlaying() && m_textureTarget) {
    m_textureTarget->SetTexture(m_videoPlayer->GetTexture());
  }
}

void VideoGuidePlayer::OnDisabled() {
  if (!m_videoPlayer) return;
  // Stopping alone would let the video start by itself when the node is enabled again; after this
  // it takes another Play.
  m_videoPlayer->playOnAwake = false;
  m_videoPlayer->Stop();
}

void VideoPlayerHelp::Init(std::string_view VideoName, Action prepareCompleteCallback, Action completeCallback,
                           ProgressCallback progressCallback) {
  m_textureTarget = GetNode().Get<Engine::KitTexture>();
  m_videoPlayer = GetNode().Get<Engine::VideoPlayer>();
  if (!m_textureTarget || !m_videoPlayer) {
    return LogMistake("[VIEW][VIDEO] VideoPlayerHelp.Start() : 缺少必要的组件，初始化失败。 " + GetNode().Name());
  }
  m_videoPlayer->SetPath(FileOf(VideoName));
  // Init only sets the path and the handlers; the caller starts the loading with Prepare or Play.
  // AddOnce keeps a second Init from adding the handlers twice.
  m_videoPlayer->prepared.AddOnce(this, &VideoPlayerHelp::OnPrepareCompleted);
  m_videoPlayer->endReached.AddOnce(this, &VideoPlayerHelp::OnPlayCompleted);
  m_onPrepareCompleted = std::move(prepareCompleteCallback);
  m_onPlayCompleted = std::move(completeCallback);
  m_onPlayProgress = std::move(progressCallback);
}

bool VideoPlayerHelp::HasPlayer(std::string_view operation) const {
  if (!m_videoPlayer) {
    Debuger::LogError(
        Engine::Format("[VIEW][VIDEO] VideoPlayerHelp.{0}() : 缺少必要的组件。 {1}", operation, GetNode().Name()));
  }
  return m_videoPlayer;
}

void VideoPlayerHelp::Prepare() {
  if (HasPlayer("Prepare")) m_videoPlayer->Prepare();
}

void VideoPlayerHelp::Play() {
  if (HasPlayer("Play")) m_videoPlayer->Play();
}

void VideoPlayerHelp::Pause() {
  if (HasPlayer("Pause")) m_videoPlayer->Pause();
}

Engine::VideoPlayer* VideoPlayerHelp::GetVideoPlayer() const {
  return m_videoPlayer;
}

float VideoPlayerHelp::VideoDuration() const {
  // The rate is tested before it divides. 300 frames at 30 a second give 10 seconds.
  if (!m_videoPlayer || m_videoPlayer->FrameRate() <= 0) return 0;
  return static_cast<float>(m_videoPlayer->FrameCount()) / m_videoPlayer->FrameRate();
}

float VideoPlayerHelp::VideoProgress() const {
  const float duration = VideoDuration();
  // A duration above 0 also proves that there is a player, so Time needs no test of its own. At
  // 2.5 of 10 seconds this is 0.25.
  return duration > 0 ? static_cast<float>(m_videoPlayer->Time()) / duration : 0;
}

void VideoPlayerHelp::OnFrame() {
  if (!m_videoPlayer || !m_videoPlayer->IsPlaying()) return;
  if (m_textureTarget) m_textureTarget->SetTexture(m_videoPlayer->GetTexture());
  m_onPlayProgress(VideoProgress());
}
