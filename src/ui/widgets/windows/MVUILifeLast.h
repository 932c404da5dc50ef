#pragma once

#include <limits>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// The one last pass of a frame, on the UI root: each registered component is called once, after all other late hooks.
// That includes those of scroll views, so a row that has just scrolled in gets its icon in the same frame. What start
// hooks and layout register afterwards is called before the frame is drawn, too.
class MVUILifeLast final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVUILifeLast>& type);

  // Throws ArgumentError unless the component is an ILoadLateUpdate. During the pass the list cannot be changed.
  void AddLateUpdate(Engine::Component& object);
  void RemoveLateUpdate(Engine::Component& object);

  void OnLateFrame() override;
  int LateOrder() const override { return std::numeric_limits<int>::max(); }

 private:
  std::vector<Engine::Ref<Engine::Component>> m_lateUpdateList;
  bool m_lateUpdating = false;
};
