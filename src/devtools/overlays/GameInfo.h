#pragma once

#include <cstdint>
#include <string>

#include "devtools/overlays/RateMeter.h"
#include "engine/render/Gui.h"
#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// The developers' window of the fight game: frame rate, memory, and the resources, entities, effects and views that are
// alive. A toggle in the corner opens it; while it is closed only the frame rate is measured.
class GameInfo final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<GameInfo>& type);

  float updateInterval = 0.5f;

  void OnStart() override;
  void OnFrame() override;
  void OnGui() override;

 private:
  void Sample();
  void DrawContents();

  bool m_openWin = false;
  Engine::Rectangle windowRect{20, 20, 1300, 900};
  Engine::Vector2 scrollPosition;
  Engine::GuiStyle m_style;

  DevTools::RateMeter m_meter;
  std::string m_fpsText;

  float fSample = 0;  // seconds since the last sample, while it is open
  int64_t m_usedHeapSize = 0, m_monoHeapSize = 0, m_monoUsedSize = 0;
  int64_t m_totalReservedMemory = 0, m_TotalAllocatedMemory = 0, m_totalUnusedReservedMenory = 0;
  std::string m_curLoadRes, m_curUnLoadRes, m_dynamicEntity, m_cacheEntity, m_effectInfo, m_mtInfo;
};
