#pragma once

#include <bitset>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "worldmap/ParallelLists.h"
#include "worldmap/fog/BrickLayer.h"

namespace Engine {
class Material;
class SpriteRenderer;
class Texture;
class Texture2D;
}  // namespace Engine
class LegaoPatchManager;

// The fog over the 75 x 75 cells around the city. It keeps two textures on the material of the base map:
// "_ExploredTex", whose alpha is 0 where a cell is explored and whose blue is 0 where it was before the latest unlock,
// and "_ExploredOffset" with the pixels of the BrickLayer.
class WorldMapFogNew final : public Engine::Component {
 public:
  using Integers = WorldMap::Integers;

  // The node whose material shows the fog.
  Engine::Ref<Engine::Node> baseMap;
  // The shapes of the fog's edge, which SetEdgeMask picks by their index.
  std::vector<Engine::Ref<Engine::Texture>> EdgeMaskList;
  // The first one becomes the global texture "_MainCityOutsideAreaMask" when the fog is created.
  std::vector<Engine::Ref<Engine::Texture>> MainCityOutsideMaskList;
  Engine::Ref<LegaoPatchManager> legaoPatchManager;

  // Only kept for the scripts.
  int32_t startX = 0, startY = 0, endX = 0, endY = 0, openid = 0;
  bool needAdd = false;
  Integers list_x, list_y;
  float unlockSpeed = 0.5f;
  std::string helpText = "1、编辑下配置格子 \n2、运行后通过GUI确认效果 \n实现方式：通过传值到m_mask_tex 控制解锁区域";

  // Bricks never close again: hiding cells changes the explored mask, but opens their bricks as well. The dissolve runs
  // from the global value "_StartExploreTime".
  void SetGridXYListVisible(const Integers& xs, const Integers& ys, bool visible, bool needDissolve);
  // Covers everything with fog again.
  void Reset();
  // Gives the fog's edge a shape of EdgeMaskList, whose index begins at 0. One that isn't there is a RangeError.
  void SetEdgeMask(int32_t index);
  Engine::Colour CheckCurColor(bool current, bool old, Engine::Colour colour) const;

  // Raises a building's sprite above the fog, or lowers it again.
  void SetBuildSpriteOrderProtrude(Engine::Node& building, bool isProtrude);
  // Lowers the buildings that SetBuildSpriteOrderProtrude has raised.
  void DisProtrudeAllTmpDic();
  // The sprite of a building.
  Engine::SpriteRenderer* GetSpriteRenderer(Engine::Node& building) const;

  void OnCreated() override;
  void OnLateFrame() override;  // what the frame has changed is seen at once
  void OnDestroyed() override;

  static void Describe(Engine::TypeInfo<WorldMapFogNew>& type);

 private:
  using Layer = WorldMap::BrickLayer;

  void WriteExploredMask();
  void TakeRules();

  std::bitset<Layer::innerWidth * Layer::innerHeight> m_buffer, m_Oldbuffer;
  bool mUpdateBufferReady = false, m_hasRules = false;
  Layer m_bricks;
  Engine::Ref<Engine::Material> baseMaterial;
  Engine::Ref<Engine::Texture2D> m_mask_tex, _ExploredOffsetValue;
  std::vector<Engine::Ref<Engine::Node>> m_raised;  // the buildings above the fog
};
