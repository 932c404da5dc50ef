/*
 * Counts down to a check, which restores what the last one faded, casts a ray from each point to
 * the camera and fades the sprites it hits.
 */
#include "city/scene/RaycastMgr.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/device/Clock.h"
#include "engine/physics/Rays.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Node.h"

void RaycastMgr::OnFrame() {
  CheckTime -= Engine::Clock::Delta();
  if (CheckTime > 0) return;
  Check();
  // Added, not assigned, so a late check shortens the next wait: at -0.05 the next one is due
  // after 0.15 s.
  CheckTime += CheckInterval;
}

void RaycastMgr::Check() {
  // Restoring comes first, because Fade saves the current alpha and would otherwise take
  // targetAlpha for the original.
  for (const auto& [sprite, alpha] : std::exchange(m_faded, {})) {
    if (sprite) sprite->colour.a = alpha;
  }
  if (const Engine::Camera* main = cameraTrans ? nullptr : Engine::Camera::Main()) cameraTrans = &main->GetNode();
  if (!cameraTrans) return;

  // Holds up to five hits for each point; sprites beyond that are not faded.
  std::array<Engine::RayHit, 5> hits;
  for (const Engine::Node* start : startPosList) {
    if (!start) continue;
    const Engine::Vector3 toCamera = cameraTrans->Position() - start->Position();
    const int32_t count = Engine::Rays::Fill(hits, {start->Position(), toCamera.Normalized()}, toCamera.Length());
    for (const Engine::RayHit& hit : std::span(hits).first(count)) {
      if (auto* sprite = hit.node->Get<Engine::SpriteRenderer>()) Fade(*sprite);
    }
  }
}

void RaycastMgr::Fade(Engine::SpriteRenderer& sprite) {
  const auto isThis = [&](const Faded& faded) { return faded.sprite.Get() == &sprite; };
  if (std::ranges::any_of(m_faded, isThis)) return;  // it hides several points
  m_faded.push_back({&sprite, std::exchange(sprite.colour.a, targetAlpha)});
}
