#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class SpriteRenderer;
}

// Fades the sprites whose colliders stand between some marked points and the camera, and gives them back their alpha
// afterwards.
class RaycastMgr final : public Engine::Component {
 public:
  std::vector<Engine::Ref<Engine::Node>> startPosList;
  float targetAlpha = 0;
  float CheckInterval = 0.2f;

  // The camera through which the player looks; without one the main camera.
  void SetCamera(Engine::Node* camera) { cameraTrans = camera; }

  void OnFrame() override;

  static void Describe(Engine::TypeInfo<RaycastMgr>& type);

 private:
  struct Faded {
    Engine::Ref<Engine::SpriteRenderer> sprite;
    float alpha;  // before
  };

  void Check();
  void Fade(Engine::SpriteRenderer& sprite);

  float CheckTime = 0;
  Engine::Ref<Engine::Node> cameraTrans;
  std::vector<Faded> m_faded;
};
