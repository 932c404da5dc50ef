/*
 * Leads from one video to the next step by callbacks: a player's end event lowers the mask, and
 * the end of that fade hides the video layers. Every fade shares the one tween of ScreenMask, so a
 * new one cancels the pending step of the last.
 */
#include "framework/runtime/stage/VideoMgr.h"

#include "engine/media/VideoPlayer.h"
#include "engine/scene/Scene.h"
#include "framework/runtime/bridge/StartGamePara.h"

namespace MavoGame {
namespace {

constexpr float kMaskFallSeconds = 0.5f, kMaskLiftSeconds = 1;

}  // namespace

VideoMgr* VideoMgr::Instance() {
  if (!ServerSingleton::Instance()) CreateInstance(false)->Init();
  return ServerSingleton::Instance();
}

void VideoMgr::Init() {
  Engine::Node* first = Engine::Scene::Find("VideoPlayer1");
  Engine::Node* second = Engine::Scene::Find("VideoPlayer2");
  // Only the first player decides this. A missing second one just makes its video end at once.
  isEditorMode = !first;
  if (isEditorMode) return;
  videoPlayer1 = first->Get<Engine::VideoPlayer>();
  videoPlayer2 = second ? second->Get<Engine::VideoPlayer>() : nullptr;
  VideoBGMask = FindBelowUiRoot("VideoBGMask");
  VideoRoot = FindBelowUiRoot("VideoBGMask/VideoRoot");
  FindMask();
  if (videoPlayer1) videoPlayer1->endReached.AddOnce(this, &VideoMgr::OnVideo1PlayEnd);
  if (videoPlayer2) videoPlayer2->endReached.AddOnce(this, &VideoMgr::OnVideo2PlayEnd);
}

void VideoMgr::PlayVideo(Engine::VideoPlayer* player, void (VideoMgr::*onEnd)(Engine::VideoPlayer*)) {
  if (isEditorMode) return;
  // Without a player or clip the video counts as ended, so the steps that hang on its end still
  // run.
  if (!player || !player->clip) return (this->*onEnd)(player);
  player->Play();
  ShowVideoLayers(true);
  LiftMask();
}

void VideoMgr::OnVideo1PlayEnd(Engine::VideoPlayer* /*player*/) {
  ShowFadeInEffect([this] { OnVideo1EffectEnd(); }, kMaskFallSeconds);
}

void VideoMgr::OnVideo1EffectEnd() {
  ShowVideoLayers(false);
  LiftMask();
}

void VideoMgr::OnVideo2PlayEnd(Engine::VideoPlayer* /*player*/) {
  // Comes before the fade, so a call that stops the fade can't hold back the start.
  StartGamePara::Dispatch(0);
  const auto hideAll = [this] {
    HideMask();
    ShowVideoLayers(false);
  };
  ShowFadeInEffect(hideAll, kMaskFallSeconds);
}

void VideoMgr::ShowVideoLayers(bool isShown) {
  if (VideoRoot) VideoRoot->SetActive(isShown);
  if (VideoBGMask) VideoBGMask->SetActive(isShown);
}

void VideoMgr::LiftMask() {
  // At alpha 0 the image is invisible but still active, so HideMask switches it off.
  ShowFadeOutEffect([this] { HideMask(); }, kMaskLiftSeconds);
}

}  // namespace MavoGame
