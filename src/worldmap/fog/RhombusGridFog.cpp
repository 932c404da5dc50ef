/*
 * Keeps an alpha for each cell that was ever set and turns changes of them into a redrawn mask
 * texture. The setter writes the alphas and raises a flag. A later frame copies all of them into a
 * background job, whose completion uploads the drawn bytes. A fade is a tween that calls the same
 * setter again and again with a moving alpha.
 */
#include "worldmap/fog/RhombusGridFog.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "engine/motion/Tweens.h"
#include "engine/scene/Scene.h"
#include "worldmap/fog/RhombusRaster.h"
#include "worldmap/masks/MaskTextures.h"

namespace {

// Carries its own copy of the cells, so Run touches nothing of the component, whose dictionary may
// change meanwhile.
struct RhombusStep {
  std::vector<WorldMap::RhombusRaster::Cell> cells;
  std::vector<uint8_t> alphas;

  void Run() { alphas = WorldMap::RhombusRaster::Draw(cells); }
};

}  // namespace

void RhombusGridFog::OnCreated() {
  m_mask_tex = Engine::New<Engine::Texture2D>(WorldMap::RhombusRaster::TextureWidth,
                                              WorldMap::RhombusRaster::TextureHeight, Engine::TextureFormat::Alpha8);
  WorldMap::SetTextureBelow(GetNode(), "_MaskTex", m_mask_tex);
  ShowFullFog();  // what was lifted while the map was hidden is drawn in the first frame
}

void RhombusGridFog::OnDestroyed() {
  // The job goes first, because its completion writes to the texture that is destroyed next.
  m_job.Abandon();
  Engine::DestroyNow(m_mask_tex);
}

void RhombusGridFog::Reset() {
  StopTween();
  // Cleared after the tween has stopped, so that a change the tween made up to then is not drawn
  // over the full fog.
  m_hasChanges = false;
  m_job.Abandon();
  ShowFullFog();
}

void RhombusGridFog::ShowFullFog() {
  if (m_mask_tex) WorldMap::UploadAlphas(*m_mask_tex, std::vector<uint8_t>(m_mask_tex->Bytes().size(), 255));
}

void RhombusGridFog::OnFrame() {
  if (!m_hasChanges || m_job.IsRunning()) return;
  // Lowered before the copy is taken. A change made while the job runs raises it again and is
  // drawn once the job is done.
  m_hasChanges = false;
  RhombusStep step;
  step.cells.reserve(m_cellAlphas.Count());
  for (const auto& [key, alpha] : m_cellAlphas) step.cells.push_back({key, alpha});
  m_job.Start(std::move(step), [this](RhombusStep& done) {
    if (!done.alphas.empty()) WorldMap::UploadAlphas(*m_mask_tex, std::move(done.alphas));
  });
}

void RhombusGridFog::SetGridXYListVisible(const Integers& xs, const Integers& ys, bool visible, bool tween,
                                          int32_t startGridId) {
  constexpr float kFadeSeconds = 1;
  if (xs.empty() || ys.empty()) return;
  WorldMap::RequireEntries(xs.size(), ys);
  const float end = visible ? 0 : 1;
  if (!tween) return SetGridXYListColor(xs, ys, end, std::nullopt);
  StopTween();
  const auto start = startGridId == kNoStartCell ? std::nullopt : std::optional(startGridId);
  // The lists are captured by value, since the tween calls this long after the caller's lists may
  // be gone.
  const auto show = [this, xs, ys, start](float alpha) { SetGridXYListColor(xs, ys, alpha, start); };
  m_tween = Engine::Tweens::Count(1 - end, end, kFadeSeconds, {this, show})->SetEase(Engine::Ease::Linear);
  m_tween->SetTarget(this);
}

void RhombusGridFog::SetGridXYListColor(const Integers& xs, const Integers& ys, float alpha,
                                        std::optional<int32_t> startGridId) {
  constexpr float kLeadOfStartCell = 0.4f;
  // The id 120034 gives x = 12 and y = 34. The 64-bit type keeps the differences below from
  // overflowing.
  const int64_t startX = startGridId.value_or(0) / 10000, startY = startGridId.value_or(0) % 10000;
  const auto distanceOf = [&](size_t i) { return std::abs(xs[i] - startX) + std::abs(ys[i] - startY); };
  int64_t farthest = 0;
  for (size_t i = 0; startGridId && i < xs.size(); ++i) farthest = std::max(farthest, distanceOf(i));
  for (size_t i = 0; i < xs.size(); ++i) {
    // With a farthest distance of 4, cells at the distances 0, 2 and 4 lead by 0.4, 0.2 and 0; at
    // alpha 0.5 they get 0.1, 0.3 and 0.5. Without a start cell, or when all cells are the start
    // cell, nothing leads.
    const float lead =
        farthest > 0 ? kLeadOfStartCell * static_cast<float>(farthest - distanceOf(i)) / static_cast<float>(farthest)
                     : 0;
    m_cellAlphas.Set(WorldMap::RhombusRaster::KeyOf(xs[i], ys[i]), std::max(alpha - lead, 0.0f));
  }
  m_hasChanges = true;
}

void RhombusGridFog::StopTween() {
  if (const Engine::TweenHandle fade = std::exchange(m_tween, nullptr)) fade->Kill(true);
}
