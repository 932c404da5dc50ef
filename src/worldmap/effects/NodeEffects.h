#pragma once

#include "engine/device/Input.h"
#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// The small components that place nodes.

namespace Engine {
class Template;
}

// Shows a copy of an effect below its node, after a delay and for a lifetime. From a second after that, a key plays it
// again.
class AttachPrefab final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<AttachPrefab>& type);

  Engine::Ref<Engine::Template> prefab;
  float delaytime = 0;
  float lifetime = 0;  // 0 is for good
  Engine::Key isStartKey = Engine::Key::None;

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;

 private:
  void MakeInstance();
  void Advance();

  Engine::Ref<Engine::Node> m_instance;  // the effect's copy, stored so that a copy of this node has its own
  float m_timer = 0;
};

// Keeps its node at the world position of another.
class Follow final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<Follow>& type);

  Engine::Ref<Engine::Node> Target;

  void OnStart() override { OnFrame(); }
  void OnFrame() override;
};
