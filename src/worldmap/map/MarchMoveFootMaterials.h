#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Material;
}

// The preset materials of footprint trails. Trails of the two usual speeds share them; all others need a material each.
class MarchMoveFootMaterials final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MarchMoveFootMaterials>& type);
  static MarchMoveFootMaterials* Instance();  // the one that was created last, while it lives

  // Pairs for the speeds -1 and -3: a whole trail, an end that fades in direction 0, one that fades in direction 1.
  std::vector<Engine::Ref<Engine::Material>> Materials;

  // Null when there is no preset. Throws RangeError when the list is not empty, but too short.
  Engine::Material* GetMoveFootMaterial(bool single, int32_t speed, int32_t fade_dir) const;

  void OnCreated() override;
};
