#pragma once

#include <cstdint>

#include "engine/render/Camera.h"

// The small components that stand beside a camera.

namespace Engine {
class Material;
}

// Fades its camera's picture from or to black, and then removes itself. The shader "ScreenDarken" follows the clock by
// itself, so the fields count only until the first frame. A fade is given to several cameras at once; where they draw
// over each other only the last one applies it, so that no pixel is darkened twice.
class ScreenFadeController final : public Engine::Component, public Engine::PictureEffect {
 public:
  static void Describe(Engine::TypeInfo<ScreenFadeController>& type);

  float duration = -1;  // below 0 there is no fade
  bool fade_in = true;

  void OnStart() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void OnPicture(Engine::RenderTexture& source, Engine::RenderTexture* target) override;

 private:
  bool IsSameFade(const ScreenFadeController& other) const;
  bool IsAppliedByLaterCamera() const;

  Engine::Ref<Engine::Material> m_material;
};

// Shakes its node. Both methods end all tweens of the node where they stand.
class CameraShake final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<CameraShake>& type);

  // Shakes it for 2.4 times `duration` seconds.
  void Shake(float duration, Engine::Vector3 strength, int32_t vibrato);
  void StopShake();
};

// Lets its camera render at a fixed rate instead of in every frame: it is switched on for one picture at a time.
class FixedRenderCamera final : public Engine::Component, public Engine::CameraListener {
 public:
  static void Describe(Engine::TypeInfo<FixedRenderCamera>& type);

  int32_t FPS = 30;  // at 0 or less it renders once

  void Render();

  void OnStart() override;
  void OnEnabled() override { CallLater("Render", 0, FPS > 0 ? 1.0 / FPS : 0); }
  void OnDisabled() override { CancelCalls("Render"); }
  void OnCameraRendered(Engine::Camera& camera) override { camera.SetEnabled(false); }

 private:
  Engine::Ref<Engine::Camera> m_renderCam;
};
