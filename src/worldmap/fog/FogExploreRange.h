#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "worldmap/ParallelLists.h"

namespace Engine {
class Renderer;
class Texture2D;
}  // namespace Engine

// The explore range of a small grid: a mask with sharp edges, in which all is fogged but the listed cells. It is the
// "_MaskTex" of the node's direct children, except the one named "background".
class FogExploreRange final : public Engine::Component {
 public:
  using Integers = WorldMap::Integers;

  int32_t PixelScale = 5;  // pixels along a cell
  // Pixels of the mask that the rectangular form of SetGridXYListVisible made last.
  int32_t TextureWidth = 10, TextureHeight = 10;
  // Pixels along a side of the mask that the square form of SetGridXYListVisible made last.
  int32_t TextureSize = 10;

  // Clears the fog from these cells of an area of that many cells. An impossible size is an error.
  void SetGridXYListVisible(int32_t width, int32_t height, const Integers& xs, const Integers& ys);
  // Clears the fog from these cells of a square area.
  void SetGridXYListVisible(int32_t size, const Integers& xs, const Integers& ys);
  void Reset();  // all clear

  void OnCreated() override;

  static void Describe(Engine::TypeInfo<FogExploreRange>& type);

 private:
  void AtDestruction() override;  // a node that was never shown may have a mask too
  void Draw(int32_t width, int32_t height, const Integers& xs, const Integers& ys);
  void FitMask(int32_t width, int32_t height);
  void ShowMask() const;

  Engine::Ref<Engine::Texture2D> m_mask_tex;
  std::vector<Engine::Ref<Engine::Renderer>> renderers;
};
