/*
 * Copies the shared WorldMapFogState into a mask texture and paints twinkling cells into a second
 * one. The visibility setters change the shared grid and the twinkle setters replace the twinkle
 * of one type; both only raise a flag, which the late frame step acts on. The mask is written
 * after a change, while the twinkle flag stays up as long as a twinkle runs. Setters that change
 * the grid call BeginMap first, so that the reset of a new map cannot wipe out their change.
 */
#include "worldmap/fog/WorldMapFog.h"

#include <algorithm>
#include <utility>

#include "engine/device/Clock.h"
#include "engine/scene/Scene.h"
#include "worldmap/fog/WorldMapFogState.h"
#include "worldmap/masks/MaskTextures.h"

namespace {

using FogGrid = WorldMapFogState;
constexpr uint8_t kProvinceFogAlpha = 128;

}  // namespace

// The upper bound is clipped before 1 is added, so even the largest integer does not overflow.
// Columns -3 to 2 become begin 0 and end 3. A range wholly outside, such as -5 to -2, would get
// begin 0 and end -1; it is made empty instead, so that loops over it do nothing.
WorldMapFog::CellRange::CellRange(int32_t minX, int32_t minY, int32_t maxX, int32_t maxY)
    : begin{std::max(minX, 0), std::max(minY, 0)},
      end{std::min(maxX, FogGrid::WidthCellNum - 1) + 1, std::min(maxY, FogGrid::HeightCellNum - 1) + 1} {
  if (begin.x >= end.x || begin.y >= end.y) begin = end = {};
}

void WorldMapFog::OnCreated() {
  FogTwinkleCurve = curve;
  FogTwinkleColorList = color_list;
  // Must be set before ShowAll, which fills the twinkle pixels with it.
  NoTwinkleColor = no_twinkle_color;
  m_mask_tex =
      WorldMap::MakeClampedTexture(FogGrid::TextureWidth, FogGrid::TextureHeight, Engine::TextureFormat::Alpha8);
  m_twinkle_tex = Engine::New<Engine::Texture2D>(FogGrid::TextureWidth, FogGrid::TextureHeight);
  WorldMap::SetTextureBelow(GetNode(), "_MaskTex", m_mask_tex);
  WorldMap::SetTextureBelow(GetNode(), "_FlashTex1", m_twinkle_tex);
  BeginMap();
  ShowAll();
}

void WorldMapFog::BeginMap() {
  // The grid is shared and can still hold the fog of an earlier map, so the first call of each
  // component clears it. Later calls do nothing, which keeps changes made before OnCreated.
  if (!std::exchange(m_hasBegun, true)) FogGrid::Instance()->Reset();
}

void WorldMapFog::OnDestroyed() {
  Engine::DestroyNow(m_mask_tex);
  Engine::DestroyNow(m_twinkle_tex);
}

void WorldMapFog::Reset() {
  // The grid is reset right here, so a later BeginMap must not do it again.
  m_hasBegun = true;
  FogGrid::Instance()->Reset();
  m_twinkles.Forget();
  ShowAll();
}

void WorldMapFog::ShowAll() {
  // Before OnCreated there are no textures; it calls this itself once they exist.
  if (!m_mask_tex) return;
  WriteMask();
  m_twinklePixels.assign(FogGrid::TextureWidth * FogGrid::TextureHeight, NoTwinkleColor);
  WorldMap::UploadColours(*m_twinkle_tex, m_twinklePixels);
}

void WorldMapFog::OnLateFrame() {
  if (mUpdateBufferReady) WriteMask();
  if (mUpdateTwinkleReady) WriteTwinkles();
}

void WorldMapFog::WriteMask() {
  mUpdateBufferReady = false;
  std::vector<uint8_t> alphas = FogGrid::Instance()->Buffer();
  // The grid holds 0 or 1, so a pixel becomes 0 or 128.
  for (uint8_t& alpha : alphas) alpha *= kProvinceFogAlpha;
  WorldMap::UploadAlphas(*m_mask_tex, std::move(alphas));
}

void WorldMapFog::SetRectVisible(int32_t minX, int32_t minY, int32_t maxX, int32_t maxY, bool visible, bool, int32_t) {
  // Tested before clipping: a reversed rectangle changes nothing and does not even begin the map.
  if (maxX < minX || maxY < minY) return;
  BeginMap();
  const CellRange range(minX, minY, maxX, maxY);
  FogGrid& grid = *FogGrid::Instance();
  for (int32_t y = range.begin.y; y < range.end.y; ++y) {
    for (int32_t x = range.begin.x; x < range.end.x; ++x) grid.SetCell(x, y, !visible);
  }
  mUpdateBufferReady = true;
}

void WorldMapFog::SetGridXYListVisible(const Integers& xs, const Integers& ys, bool visible, bool, int32_t) {
  if (xs.empty() || ys.empty()) return;
  WorldMap::RequireEntries(xs.size(), ys);
  BeginMap();
  // SetCell ignores cells outside the grid, so the lists may contain some.
  for (size_t i = 0; i < xs.size(); ++i) FogGrid::Instance()->SetCell(xs[i], ys[i], !visible);
  mUpdateBufferReady = true;
}

void WorldMapFog::SetProvinceVisible(int32_t mapId, const Integers& ids, bool visible) {
  if (ids.empty()) return;
  BeginMap();
  FogGrid::Instance()->SetProvinceVisible(mapId, ids, visible);
  mUpdateBufferReady = true;
}

void WorldMapFog::SetInnerAreaVisible(int32_t mapId, const Integers& ids, bool visible) {
  if (ids.empty()) return;
  BeginMap();
  FogGrid::Instance()->SetInnerAreaVisible(mapId, ids, visible);
  mUpdateBufferReady = true;
}

void WorldMapFog::SetGridXYListTwinkle(const Integers& xs, const Integers& ys, int32_t type, float beginTime,
                                       bool isTwinkle) {
  if (xs.empty() || ys.empty()) return;
  // Switching off leaves the count at 0, and StartTwinkle then only stops the type. Empty lists
  // have returned above and leave a running twinkle alone.
  const size_t count = isTwinkle ? xs.size() : 0;
  WorldMap::RequireEntries(count, ys);
  std::vector<CellRange> cells;
  for (size_t i = 0; i < count; ++i) cells.emplace_back(xs[i], ys[i], xs[i], ys[i]);
  StartTwinkle(std::move(cells), type, beginTime);
}

void WorldMapFog::SetGridXYRangeTwinkle(const Integers& xs, const Integers& ys, int32_t type, float beginTime,
                                        bool isTwinkle) {
  // Rounds down to whole pairs: of five entries four are used, giving the rectangles from entry 0
  // to 1 and from 2 to 3.
  const size_t paired = isTwinkle && !ys.empty() ? xs.size() / 2 * 2 : 0;
  WorldMap::RequireEntries(paired, ys);
  std::vector<CellRange> ranges;
  for (size_t i = 0; i < paired; i += 2) ranges.emplace_back(xs[i], ys[i], xs[i + 1], ys[i + 1]);
  StartTwinkle(std::move(ranges), type, beginTime);
}

// Without ranges it only stops the type's twinkle.
void WorldMapFog::StartTwinkle(std::vector<CellRange> ranges, int32_t type, float beginTime) {
  mUpdateTwinkleReady = true;
  // The old twinkle moves to the stopped ones, so its cells get the rest colour before the new
  // ranges are painted. If the type has no colours, it stays stopped.
  ClearTwink(type);
  if (ranges.empty()) return;
  if (const auto colours = GetTwinkColor(type)) m_twinkles.Start(type, {std::move(ranges), beginTime, *colours});
}

void WorldMapFog::WriteTwinkles() {
  const auto paint = [this](const FogTwinkStruct& twinkle, Engine::Colour32 colour) {
    for (const CellRange& range : twinkle.ranges) Paint(range, colour);
    // True keeps the twinkle running; here it ends only when it is stopped or forgotten.
    return true;
  };
  m_twinkles.PaintAll(curve.get(), Engine::Clock::RealTime(), NoTwinkleColor, paint);
  WorldMap::UploadColours(*m_twinkle_tex, m_twinklePixels);
  // Read after painting: once the last twinkle is stopped, one more pass paints it over and then
  // the flag falls.
  mUpdateTwinkleReady = m_twinkles.IsAnyRunning();
}

void WorldMapFog::Paint(const CellRange& range, Engine::Colour32 colour) {
  // Cell bounds are scaled to pixels, and the end stays exclusive. The fill has no check of its
  // own and relies on the range being clipped to the grid.
  const int32_t left = range.begin.x * FogGrid::GridWidthPixel, right = range.end.x * FogGrid::GridWidthPixel;
  for (int32_t y = range.begin.y * FogGrid::GridHeightPixel; y < range.end.y * FogGrid::GridHeightPixel; ++y) {
    std::fill_n(&m_twinklePixels[y * FogGrid::TextureWidth + left], right - left, colour);
  }
}
