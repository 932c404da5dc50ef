#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

// Swings its node between the rotation that it starts with and another one, for ever.
class TweenRotate final : public Engine::Component {
 public:
  Engine::Vector3 endValue;  // local, in degrees
  float duration = 0;        // of one way

  void OnStart() override;

  static void Describe(Engine::TypeInfo<TweenRotate>& type);
};
