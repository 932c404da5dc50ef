#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "engine/scene/Node.h"

namespace Assets {

// The developers' panel of DPResMgr: its counts, and the memory in use.
class DependencyPanel {
 public:
  // The Delete key or three fingers show and hide it. True while it is shown.
  bool FollowInput();
  void Show(size_t loading, size_t waiting, std::span<const int32_t> bundleIds);

 private:
  static constexpr float MemRefreshInterval = 2;

  void SetText(std::string_view child, std::string_view text) const;
  void ShowMemory();

  bool showDebug = false;
  bool m_hadThreeFingers = false;
  Engine::Ref<Engine::Node> DPResPanel;
  float MemRefreshRemain = 0;
  int32_t PSS_mem = 0;  // the most that the process has used, in MB
};

}  // namespace Assets
