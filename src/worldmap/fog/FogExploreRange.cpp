/*
 * Builds an alpha mask of a grid and hands it to the materials of the child renderers that
 * OnCreated gathered. Draw starts from full fog, so a new list of cells replaces the previous one
 * and doesn't add to it. The texture is kept while its size fits and exchanged otherwise. As
 * drawing may come before OnCreated, both FitMask and OnCreated lead to ShowMask.
 */
#include "worldmap/fog/FogExploreRange.h"

#include <algorithm>
#include <utility>

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "worldmap/masks/MaskTextures.h"

void FogExploreRange::OnCreated() {
  for (const Engine::Node* child : GetNode().Children()) {
    auto* renderer = child->Get<Engine::Renderer>();
    if (renderer && child->Name() != "background") renderers.emplace_back(renderer);
  }
  if (m_mask_tex) ShowMask();  // it was filled while the node was hidden
}

void FogExploreRange::AtDestruction() {
  Engine::DestroyNow(m_mask_tex);
}

void FogExploreRange::SetGridXYListVisible(int32_t width, int32_t height, const Integers& xs, const Integers& ys) {
  Draw(width, height, xs, ys);
  TextureWidth = m_mask_tex->Width();
  TextureHeight = m_mask_tex->Height();
}

void FogExploreRange::SetGridXYListVisible(int32_t size, const Integers& xs, const Integers& ys) {
  Draw(size, size, xs, ys);
  TextureSize = m_mask_tex->Width();
}

void FogExploreRange::Reset() {
  if (m_mask_tex) WorldMap::UploadAlphas(*m_mask_tex, std::vector<uint8_t>(m_mask_tex->Bytes().size()));
}

void FogExploreRange::Draw(int32_t width, int32_t height, const Integers& xs, const Integers& ys) {
  WorldMap::RequireEntries(xs.size(), ys);
  const auto pixelsOf = [&](int64_t cells) {
    // Multiplied in 64 bits and then clamped, so that a huge size can't wrap round to a small one
    // that looks valid.
    return static_cast<int32_t>(std::clamp<int64_t>(cells * PixelScale, INT32_MIN, INT32_MAX));
  };
  FitMask(pixelsOf(width), pixelsOf(height));
  std::vector<uint8_t> alphas(m_mask_tex->Bytes().size(), 255);
  for (size_t i = 0; i < xs.size(); ++i) {
    // Without this, a cell beyond the right edge would clear pixels of the next row, and others
    // would write outside the buffer.
    if (xs[i] < 0 || xs[i] >= width || ys[i] < 0 || ys[i] >= height) continue;
    for (int32_t row = 0; row < PixelScale; ++row) {
      // With 5 pixels to a cell and 10 cells to a row, cell (2, 1) starts at 5 * 50 + 10 = 260.
      std::fill_n(&alphas[(ys[i] * PixelScale + row) * m_mask_tex->Width() + xs[i] * PixelScale], PixelScale, 0);
    }
  }
  WorldMap::UploadAlphas(*m_mask_tex, std::move(alphas));
}

void FogExploreRange::FitMask(int32_t width, int32_t height) {
  if (m_mask_tex && m_mask_tex->Width() == width && m_mask_tex->Height() == height) return;
  auto* mask = Engine::New<Engine::Texture2D>(width, height, Engine::TextureFormat::Alpha8);
  mask->filter = Engine::TextureFilter::Point;
  // The member has the new mask before the old one is destroyed; ShowMask then replaces it in the
  // materials.
  Engine::DestroyNow(std::exchange(m_mask_tex, mask));
  ShowMask();
}

void FogExploreRange::ShowMask() const {
  for (Engine::Renderer* renderer : renderers) {
    Engine::Material* material = renderer ? renderer->OwnMaterial() : nullptr;
    if (material) material->SetTexture("_MaskTex", m_mask_tex);
  }
}
