/*
 * Steers a single black image through its alpha. Every public call passes StopAndShow, which kills
 * the running tween before it switches the image's node, and a fade then hands its values to
 * OnAlphaChanged.
 */
#include "framework/runtime/stage/ScreenMask.h"

#include "engine/canvas/Image.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Scene.h"

namespace MavoGame {

Engine::Node* ScreenMask::FindBelowUiRoot(std::string_view path) {
  Engine::Node* root = Engine::Scene::Find("ui_root");
  return root ? root->Find(path) : nullptr;
}

Engine::Image* ScreenMask::FindMask() {
  // Searches only while the reference is empty, so an image that was missing at first is found by
  // a later call.
  if (Engine::Node* node = VideoMask ? nullptr : FindBelowUiRoot("VideoMask")) VideoMask = node->Get<Engine::Image>();
  return VideoMask;
}

void ScreenMask::StopAndShow(bool isShown) {
  if (curTweener) curTweener->Kill();
  if (Engine::Image* mask = FindMask()) mask->GetNode().SetActive(isShown);
}

void ScreenMask::OnAlphaChanged(float value) {
  if (VideoMask) VideoMask->SetColour({0, 0, 0, value});
}

void ScreenMask::Fade(float from, float to, Engine::Callback<void()> callback, float duration) {
  StopAndShow(true);
  // Sets the first value at once instead of leaving it to the tween.
  OnAlphaChanged(from);
  curTweener = Engine::Tweens::Count(from, to, duration, {this, &ScreenMask::OnAlphaChanged})
                   ->SetEase(Engine::Ease::OutSine)
                   ->OnComplete(std::move(callback));
}

void ScreenMask::ShowBlackMask() {
  StopAndShow(true);
  OnAlphaChanged(1);
}

void ScreenMask::HideMask() {
  StopAndShow(false);
}

}  // namespace MavoGame
