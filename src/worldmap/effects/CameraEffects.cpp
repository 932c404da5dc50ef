/*
 * Fades camera pictures, shakes nodes and throttles a camera's rendering. A fade builds its
 * material in OnStart, uses it in OnPicture and releases it in OnDestroyed. Fades on different
 * cameras hold no link to each other; they are matched by the values in their materials and by
 * drawing order. Shaking is left to tweens, which are found again through the node.
 */
#include "worldmap/effects/CameraEffects.h"

#include <algorithm>

#include "engine/device/Clock.h"
#include "engine/device/ContentMistakes.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Drawing.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Shader.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"

namespace {

// The later rectangle must contain the earlier one entirely and share its target; a partial
// overlap does not count, since part of the picture would then stay without the fade.
bool CoversPictureOf(const Engine::Camera& later, const Engine::Camera& earlier) {
  const Engine::Rectangle &outer = later.rectangle, &inner = earlier.rectangle;
  return later.Target() == earlier.Target() && outer.x <= inner.x && outer.y <= inner.y &&
         outer.Max().x >= inner.Max().x && outer.Max().y >= inner.Max().y;
}

}  // namespace

void ScreenFadeController::OnStart() {
  // Written as a negation so that NaN is turned away along with negative values.
  if (!(duration >= 0)) return Engine::Destroy(this);
  Engine::Shader* shader = Engine::Shader::Find("ScreenDarken");
  if (!shader) {
    Engine::ReportMistake("Play screen fade error: can't find shader!");
    return Engine::Destroy(this);
  }
  m_material = Engine::New<Engine::Material>(shader);
  m_material->SetFloat("_Duration", duration);
  m_material->SetFloat("_StartTime", Engine::Clock::TimeSinceSceneLoaded());
  m_material->SetFloat("_FadeIn", fade_in ? 1 : 0);
  // The component outlasts the fade by a tenth of a second: a duration of 2 removes it after 2.1.
  Engine::Destroy(this, duration + 0.1f);
}

// Hiding its node comes here, too.
void ScreenFadeController::OnDisabled() {
  Engine::Destroy(this);
}

void ScreenFadeController::OnDestroyed() {
  Engine::Destroy(m_material);
}

bool ScreenFadeController::IsSameFade(const ScreenFadeController& other) const {
  // Without a material a fade has not started or has given up, so it matches nothing.
  if (!m_material || !other.m_material) return false;
  const auto isSame = [&](const char* name) { return m_material->GetFloat(name) == other.m_material->GetFloat(name); };
  return isSame("_StartTime") && isSame("_Duration") && isSame("_FadeIn");
}

bool ScreenFadeController::IsAppliedByLaterCamera() const {
  const Engine::Camera* own = GetNode().Get<Engine::Camera>();
  bool isLater = false;
  for (const Engine::Camera* camera : Engine::Drawing::Order()) {
    if (camera == own) {
      // Cameras before this point are drawn earlier and are passed over: in the order A, B, C, a
      // fade on B asks only C.
      isLater = true;
    } else if (isLater && camera->IsActiveAndEnabled() && CoversPictureOf(*camera, *own)) {
      const auto repeatsThis = [&](const auto* fade) { return fade->IsActiveAndEnabled() && IsSameFade(*fade); };
      if (std::ranges::any_of(camera->GetNode().GetAll<ScreenFadeController>(), repeatsThis)) return true;
    }
  }
  return false;
}

void ScreenFadeController::OnPicture(Engine::RenderTexture& source, Engine::RenderTexture* target) {
  Engine::Drawing::Copy(&source, target, IsAppliedByLaterCamera() ? nullptr : m_material.Get());
}

void CameraShake::Shake(float duration, Engine::Vector3 strength, int32_t vibrato) {
  constexpr float kStretch = 2.4f;  // the scripts' durations are tuned to it
  // Ends the previous shake first, so that two never add up. A duration of 0.5 then lasts 1.2
  // seconds.
  StopShake();
  Engine::Tweens::ShakePosition(&GetNode(), {.strength = strength, .vibrato = vibrato}, duration * kStretch)->SetLate();
}

void CameraShake::StopShake() {
  Engine::Tweens::Kill(&GetNode());
}

void FixedRenderCamera::OnStart() {
  m_renderCam = GetNode().Get<Engine::Camera>();
}

void FixedRenderCamera::Render() {
  // Only switches the camera on; OnCameraRendered switches it off again after the picture.
  if (m_renderCam) m_renderCam->SetEnabled(true);
}
