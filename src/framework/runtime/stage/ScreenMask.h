#pragma once

#include <memory>

#include "engine/scene/Ref.h"
#include "engine/values/Callback.h"

namespace Engine {
class Image;
class Node;
class Tween;
}  // namespace Engine

namespace MavoGame {

// Darkens the whole screen with the image "VideoMask" below "ui_root". One fade runs at a time: every call stops the
// running one without its callback. While there is no such image, a fade only takes its time and calls back.
class ScreenMask {
 public:
  // Fades from black to the scene within so many seconds, and then calls the function. Another call stops the fade, and
  // its function isn't called.
  void ShowFadeOutEffect(Engine::Callback<void()> callback, float duration) {
    Fade(1, 0, std::move(callback), duration);
  }
  // Fades from the scene to black within so many seconds, and then calls the function. Another call stops the fade, and
  // its function isn't called.
  void ShowFadeInEffect(Engine::Callback<void()> callback, float duration) {
    Fade(0, 1, std::move(callback), duration);
  }
  // Makes the screen black at once.
  void ShowBlackMask();
  // Shows the scene at once.
  void HideMask();

 protected:
  Engine::Image* FindMask();
  static Engine::Node* FindBelowUiRoot(std::string_view path);

 private:
  void Fade(float from, float to, Engine::Callback<void()> callback, float duration);
  void StopAndShow(bool isShown);
  void OnAlphaChanged(float value);

  Engine::Ref<Engine::Image> VideoMask;
  std::shared_ptr<Engine::Tween> curTweener;
};

}  // namespace MavoGame
