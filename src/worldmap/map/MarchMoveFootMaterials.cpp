/*
 * Picks a ready-made footprint material from a flat list by the kind of trail, its speed and its
 * fade direction.
 */
#include "worldmap/map/MarchMoveFootMaterials.h"

#include <string>

#include "engine/render/Material.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Error.h"

namespace {

struct FootMaterialsState {
  Engine::Ref<MarchMoveFootMaterials> instance;
};

}  // namespace

MarchMoveFootMaterials* MarchMoveFootMaterials::Instance() {
  return Engine::FreshState<FootMaterialsState>().instance;
}

void MarchMoveFootMaterials::OnCreated() {
  Engine::FreshState<FootMaterialsState>().instance = this;
}

Engine::Material* MarchMoveFootMaterials::GetMoveFootMaterial(bool single, int32_t speed, int32_t fade_dir) const {
  if (Materials.empty() || (speed != -1 && speed != -3) || (!single && fade_dir != 0 && fade_dir != 1)) return nullptr;
  const int32_t pair = single ? 0 : 1 + fade_dir;
  // The speed chooses within a pair: fade direction 1 at speed -3 gives pair 2 and index 2 * 2 + 1
  // = 5. A whole trail ignores fade_dir and uses index 0 or 1.
  const auto index = static_cast<size_t>(pair * 2 + (speed == -3));
  if (index >= Materials.size()) {
    throw Engine::RangeError("MarchMoveFootMaterials has no material at index " + std::to_string(index));
  }
  return Materials[index];
}
