#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// Says which presentation entity its node and those below it belong to, for whoever hits one of them with a ray.
class EntityData final : public Engine::Component {
 public:
  int32_t Hid = 0;

  static void Describe(Engine::TypeInfo<EntityData>& type);
};
