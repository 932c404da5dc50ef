#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "ui/widgets/older/RenderUtil.h"

namespace Engine {
class Camera;
}

// Previews a window of the older kit, its first child, without any script: the widgets show their editor items, and
// whatever becomes dirty is laid out again.
class TestUIWindow final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<TestUIWindow>& type);

  void OnCreated() override;
  void OnFrame() override;

 private:
  void BuildTree();

  std::unique_ptr<MaVo::Xml2Prefab::RenderTree> m_tree;  // null for a window without containers
  Engine::Ref<Engine::Node> m_window_trans;
  Engine::Ref<Engine::Camera> m_camera;
  bool m_isFirstFrame = true;
};
