#pragma once

#include "base/runtime/Singleton.h"
#include "framework/runtime/stage/ScreenMask.h"

namespace Engine {
class VideoPlayer;
}  // namespace Engine

namespace MavoGame {

// Plays the two opening videos on the scene objects "VideoPlayer1" and "VideoPlayer2", with fades between them. The end
// of the second starts the game. Without those objects it plays nothing.
class VideoMgr : public ServerSingleton<VideoMgr>, public ScreenMask {
 public:
  static VideoMgr* Instance();  // made and initialised at its first use

  void Init() override;
  void PlayVideo1() { PlayVideo(videoPlayer1, &VideoMgr::OnVideo1PlayEnd); }
  void PlayVideo2() { PlayVideo(videoPlayer2, &VideoMgr::OnVideo2PlayEnd); }

 private:
  void PlayVideo(Engine::VideoPlayer* player, void (VideoMgr::*onEnd)(Engine::VideoPlayer*));
  void OnVideo1PlayEnd(Engine::VideoPlayer* player);
  void OnVideo1EffectEnd();
  void OnVideo2PlayEnd(Engine::VideoPlayer* player);
  void ShowVideoLayers(bool isShown);
  void LiftMask();

  Engine::Ref<Engine::VideoPlayer> videoPlayer1, videoPlayer2;
  Engine::Ref<Engine::Node> VideoRoot, VideoBGMask;
  bool isEditorMode = false;  // there are no players
};

}  // namespace MavoGame
