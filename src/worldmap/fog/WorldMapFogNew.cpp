/*
 * Shows which cells around the city are explored, through two textures on the base map's material
 * and a global start time for the dissolve. An unlock sets bits for the cells and opens their
 * bricks; the brick pixels are uploaded at once, the explored mask in the late frame step. Unlocks
 * that come before creation are kept in the bits and the brick layer, and OnCreated uploads them.
 * Apart from that, it remembers which building sprites were raised above the fog, so that they can
 * be lowered together.
 */
#include "worldmap/fog/WorldMapFogNew.h"

#include <utility>

#include "base/runtime/Debuger.h"
#include "engine/device/Clock.h"
#include "engine/render/Material.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/values/Numbers.h"
#include "worldmap/fog/LegaoPatchManager.h"
#include "worldmap/masks/MaskTextures.h"

namespace {

constexpr int32_t kOrderAboveFog = 4, kOrderBelowFog = 1;
constexpr const char* kDissolveStart = "_StartExploreTime";

}  // namespace

void WorldMapFogNew::OnCreated() {
  constexpr auto kFormat = Engine::TextureFormat::Rgba32;
  m_mask_tex = WorldMap::MakeClampedTexture(Layer::innerWidth, Layer::innerHeight, kFormat);
  // Linear, so that the shader reads the brick pixels as they were written, without a colour space
  // conversion.
  _ExploredOffsetValue =
      WorldMap::MakeClampedTexture(Layer::offsetTextureWidth, Layer::offsetTextureHeight, kFormat, {.isLinear = true});
  auto* baseRender = baseMap ? baseMap->GetBelow<Engine::Renderer>() : nullptr;
  // Without a base map or a renderer below it this stays null, and the textures are filled but not
  // bound to a material.
  baseMaterial = baseRender ? baseRender->OwnMaterial() : nullptr;
  if (baseMaterial) {
    baseMaterial->SetTexture("_ExploredTex", m_mask_tex);
    baseMaterial->SetTexture("_ExploredOffset", _ExploredOffsetValue);
  }
  Engine::PropertyValues& globals = Engine::ShaderGlobals::Values();
  if (!MainCityOutsideMaskList.empty()) globals.SetTexture("_MainCityOutsideAreaMask", MainCityOutsideMaskList[0]);
  globals.SetFloat(kDissolveStart, -2);  // long over
  // What was lifted while the map was hidden stays lifted.
  TakeRules();
  WriteExploredMask();
  WorldMap::UploadColours(*_ExploredOffsetValue, m_bricks.Pixels());
}

void WorldMapFogNew::TakeRules() {
  // Runs once, before the first unlock or at creation. The flag rises even without a manager, so
  // one that is assigned later is not read.
  if (!std::exchange(m_hasRules, true) && legaoPatchManager) m_bricks.SetRules(legaoPatchManager->Rules());
}

void WorldMapFogNew::OnDestroyed() {
  Engine::DestroyNow(m_mask_tex);
  Engine::DestroyNow(_ExploredOffsetValue);
}

void WorldMapFogNew::Reset() {
  m_buffer.reset();
  m_Oldbuffer.reset();
  m_bricks.Reset();
  // Before creation, clearing the bits and bricks is enough, as OnCreated uploads them.
  if (!m_mask_tex) return;
  WriteExploredMask();
  WorldMap::UploadColours(*_ExploredOffsetValue, m_bricks.Pixels());
}

void WorldMapFogNew::OnLateFrame() {
  if (mUpdateBufferReady) WriteExploredMask();
}

void WorldMapFogNew::WriteExploredMask() {
  mUpdateBufferReady = false;
  std::vector<Engine::Colour32> pixels(m_buffer.size());
  for (size_t i = 0; i < pixels.size(); ++i)
    pixels[i] = CheckCurColor(m_buffer[i], m_Oldbuffer[i], Engine::Colour::White);
  WorldMap::UploadColours(*m_mask_tex, pixels);
}

Engine::Colour WorldMapFogNew::CheckCurColor(bool current, bool old, Engine::Colour colour) const {
  return {colour.r, colour.g, old ? 0 : colour.b, current ? 0 : colour.a};
}

void WorldMapFogNew::SetGridXYListVisible(const Integers& xs, const Integers& ys, bool visible, bool needDissolve) {
  if (xs.empty() || ys.empty()) return Debuger::LogError("WorldMapFogError：传入的解锁数据为空");
  WorldMap::RequireEntries(xs.size(), ys);
  TakeRules();
  // Must come before the loop, so that the snapshot lacks the cells of this unlock. With two
  // unlocks in one frame, the cells of the first already count as old when the mask is written.
  // Hiding cells keeps the last snapshot.
  if (visible) m_Oldbuffer = m_buffer;
  std::vector<Layer::Point> cells;
  for (size_t i = 0; i < xs.size(); ++i) {
    cells.push_back({xs[i], ys[i]});
    // Cell (3, 2) is bit 2 * 75 + 3 = 153. A cell outside the area would land on the bit of
    // another cell or beyond the set, so it is only passed on to the bricks.
    if (Layer::IsInArea(cells.back())) m_buffer[ys[i] * Layer::innerWidth + xs[i]] = visible;
  }
  mUpdateBufferReady = true;
  m_bricks.Unlock(cells);
  if (_ExploredOffsetValue) WorldMap::UploadColours(*_ExploredOffsetValue, m_bricks.Pixels());
  if (needDissolve) Engine::ShaderGlobals::Values().SetFloat(kDissolveStart, Engine::Clock::Time());
}

void WorldMapFogNew::SetEdgeMask(int32_t index) {
  if (index < 0 || index >= std::ssize(EdgeMaskList)) {
    throw Engine::RangeError("EdgeMaskList has no entry " + Engine::ToText(index) + ".");
  }
  baseMaterial->SetTexture("_EdgeMask", EdgeMaskList[index]);
}

void WorldMapFogNew::SetBuildSpriteOrderProtrude(Engine::Node& building, bool isProtrude) {
  Engine::SpriteRenderer* sprite = GetSpriteRenderer(building);
  if (!sprite) return;
  sprite->SetSortingOrder(isProtrude ? kOrderAboveFog : kOrderBelowFog);
  // Removes the building's own entry as well as empty ones, so a building raised twice is listed
  // once and a lowered one not at all.
  std::erase_if(m_raised, [&](const Engine::Node* raised) { return !raised || raised == &building; });
  if (isProtrude) m_raised.emplace_back(&building);
}

void WorldMapFogNew::DisProtrudeAllTmpDic() {
  // The list is emptied as it is taken. Entries whose node or sprite no longer exists are skipped.
  for (Engine::Node* building : std::exchange(m_raised, {})) {
    Engine::SpriteRenderer* sprite = building ? GetSpriteRenderer(*building) : nullptr;
    if (sprite) sprite->SetSortingOrder(kOrderBelowFog);
  }
}

// Returns null after logging when there is no sprite, so callers have to check.
Engine::SpriteRenderer* WorldMapFogNew::GetSpriteRenderer(Engine::Node& building) const {
  auto* sprite = building.GetBelow<Engine::SpriteRenderer>(true);
  if (!sprite) Debuger::Log("GetSpriteRenderer: " + building.Name() + " 子节点下无spriterenderer");
  return sprite;
}
