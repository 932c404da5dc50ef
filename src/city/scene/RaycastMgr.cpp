#include "city/scene/RaycastMgr.h"

#include <array>

#include "engine/device/Clock.h"
#include "engine/physics/Rays.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Node.h"

void RaycastMgr::OnFrame() {
  CheckTime -= Engine::Clock::Delta();
  if (CheckTime > 0) return;
  Check();
  CheckTime += CheckInterval;
}

void RaycastMgr::Check() {
  if (const Engine::Camera* main = cameraTrans ? nullptr : Engine::Camera::Main()) cameraTrans = &main->GetNode();
  if (!cameraTrans || startPosList.empty()) return;

  for (Engine::SpriteRenderer* sprite : m_faded) {
    if (sprite) sprite->colour = Engine::Colour::White;
  }
  m_faded.clear();

  std::array<Engine::RayHit, 5> hits;
  for (const Engine::Node* start : startPosList) {
    if (!start) continue;
    const Engine::Vector3 toCamera = cameraTrans->Position() - start->Position();
    const int32_t count = Engine::Rays::Fill(hits, {start->Position(), toCamera.Normalized()}, toCamera.Length());
    for (const Engine::RayHit& hit : std::span(hits).first(count)) {
      auto* sprite = hit.node->Get<Engine::SpriteRenderer>();
      if (!sprite) continue;
      sprite->colour = {1, 1, 1, targetAlpha};
      m_faded.push_back(sprite);
    }
  }
}
