/*
 * Collects the assets that a subtree refers to by walking the reflected stored fields of its
 * components. Empty references and objects that are not assets are skipped, while an asset used in
 * two places comes twice.
 */
#include "engine/content/UsedAssets.h"

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Value.h"

namespace Engine {
namespace {

// Calls itself once per element for a list of objects. Lists of lists and other kinds of fields
// are not entered.
void AddAssets(const Type& type, void* place, std::vector<Ref<Asset>>& assets) {
  if (type.kind == Type::Kind::Object) {
    if (auto* asset = dynamic_cast<Asset*>(type.read(place).AsObject())) assets.push_back(asset);
  } else if (type.kind == Type::Kind::List && type.at && type.element->kind == Type::Kind::Object) {
    for (size_t index = 0; index < type.count(place); ++index) AddAssets(*type.element, type.at(place, index), assets);
  }
}

}  // namespace

std::vector<Ref<Asset>> UsedAssets(const Node& root) {
  std::vector<Ref<Asset>> assets;
  for (Component* component : root.GetAllBelow<Component>(true)) {
    void* place = component->Class().fromObject(component);
    for (const FieldInfo& field : component->Class().Fields()) {
      if (field.isStored) AddAssets(*field.type, field.PlaceIn(place), assets);
    }
  }
  return assets;
}

}  // namespace Engine
