/*
 * Passes loads by id on to ResourceFactory and remembers what was delivered, so that Instantiate
 * and Release find it by the same id. The memory is weak: when nobody holds the resource any more,
 * both do nothing.
 */
#include "framework/runtime/resources/FactoryAssets.h"

#include "framework/runtime/resources/ResourceFactory.h"

namespace MavoGame {

void FactoryAssets::Load(int32_t id, Engine::Callback<void(bool isFound)> callback) {
  ResourceFactory::Required().LoadResource(id, [this, id, callback](std::shared_ptr<Resource> res) {
    // Stored before the callback runs, which may call Instantiate at once.
    m_delivered.Set(id, res);
    callback(res != nullptr);
  });
}

Engine::Node* FactoryAssets::Instantiate(int32_t id) {
  const std::shared_ptr<Resource> res = Delivered(id);
  return res ? res->InstantiateGameObject(nullptr) : nullptr;
}

void FactoryAssets::Release(int32_t id) {
  if (const std::shared_ptr<Resource> res = Delivered(id)) ResourceFactory::Required().UnLoadResource(res);
}

std::shared_ptr<Resource> FactoryAssets::Delivered(int32_t id) const {
  const std::weak_ptr<Resource>* res = m_delivered.Find(id);
  return res ? res->lock() : nullptr;
}

}  // namespace MavoGame
