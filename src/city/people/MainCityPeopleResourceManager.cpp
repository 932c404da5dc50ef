/*
 * Keeps a pool of model nodes for each scene, which grows on demand and is emptied by UnLoad.
 * Lending is a flag on the item: GetModel finds an unused one, its caller sets Used, and
 * ReuseModelItem clears it. Unused models therefore stay in the scene and are moved far below it
 * instead of being destroyed.
 */
#include "city/people/MainCityPeopleResourceManager.h"

#include <algorithm>

#include "city/people/MainCityPeopleCtl.h"
#include "core/text/Parameters.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/device/Log.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Scene.h"
#include "engine/values/Numbers.h"
#include "ui/root/paths/Layers.h"

namespace {

constexpr int32_t kSpareModels = 3;
constexpr int32_t kPeopleLayer = 8;
constexpr float kPersonScale = 1.15f;

// Needs a list that is not empty. UpdateResource sees to that by using KindsWithTemplates, which
// drops kinds without models, and by stopping when no kind is left.
template <class T>
const T& DrawForPerson(const std::vector<T>& choices) {
  return choices[Engine::Random::Shared().Below(0, static_cast<int32_t>(choices.size()))];
}

}  // namespace

float ModelConfig::speed() const {
  return Engine::Random::Shared().Between(speed_lower_limit, speed_upper_limit);
}

void MainCityPeopleResourceManager::UpdateResource(int32_t sceneId, int32_t peopleCount) {
  const int32_t missing =
      std::clamp(peopleCount, 0, kMostPeople) - static_cast<int32_t>(peopleModelResourceMap[sceneId].size());
  const std::vector<ModelConfig> kinds = KindsWithTemplates();
  if (missing <= 0 || kinds.empty()) return;
  // The pool's size counts used and spare models alike. An empty pool asked for 4 people gets 4 +
  // 3 = 7 models; a later request for 7 adds none, and one for 8 adds 1 + 3.
  for (int32_t made = 0; made < missing + kSpareModels; ++made) AddModel(sceneId, DrawForPerson(kinds));
}

std::vector<ModelConfig> MainCityPeopleResourceManager::KindsWithTemplates() const {
  std::vector<ModelConfig> kinds = modelConfigList;
  for (ModelConfig& kind : kinds) {
    std::erase_if(kind.model_list, [&](const std::string& name) {
      const Engine::Ref<Engine::Template>* found = characterNamePrefabMap.Find(name);
      return !found || !*found;
    });
  }
  std::erase_if(kinds, [](const ModelConfig& kind) { return kind.model_list.empty(); });
  return kinds;
}

void MainCityPeopleResourceManager::AddModel(int32_t sceneId, const ModelConfig& kind) {
  const Engine::Template& original = *characterNamePrefabMap.At(DrawForPerson(kind.model_list));
  Engine::Node* model = Engine::Instantiate(original, model_root);
  if (auto* collider = model->Get<Engine::BoxCollider>()) collider->SetTrigger(true);
  // Read before the push_back, so the number in the name is the item's place in the pool. With the
  // scene id it makes the name unique, which action_click needs, as it searches the models of the
  // scenes together.
  const auto index = static_cast<int32_t>(peopleModelResourceMap[sceneId].size());
  model->SetName(original.Root().Name() + AddParamList({sceneId, index}));
  MVUI::SetLayer(kPeopleLayer, model);
  model->SetPosition(MainCityPeopleCtl::kHiddenPosition);
  model->SetLocalScale(Engine::Vector3::One * kPersonScale);
  peopleModelResourceMap[sceneId].push_back(std::make_shared<MainCityPeopleModelItem>(model, kind));
}

std::vector<MainCityPeopleResourceManager::Item> MainCityPeopleResourceManager::ItemsOf(int32_t sceneId) const {
  const std::vector<Item>* items = peopleModelResourceMap.Find(sceneId);
  return items ? *items : std::vector<Item>();
}

MainCityPeopleResourceManager::Item MainCityPeopleResourceManager::GetModel(int32_t sceneId) const {
  const std::vector<Item> items = ItemsOf(sceneId);
  for (const Item& item : items) {
    if (!item->Used && item->modelObj) return item;
  }
  Engine::Log::Error("non obj " + std::to_string(items.size()));
  return nullptr;
}

void MainCityPeopleResourceManager::ReuseModelItem(int32_t sceneId, const Engine::Node* model) {
  for (const Item& item : ItemsOf(sceneId)) {
    // The null check matters because an item whose node is gone would otherwise match a null
    // model.
    if (model && item->modelObj.Get() == model) item->Used = false;
  }
}

void MainCityPeopleResourceManager::DeActiveUnUsedItem(int32_t sceneId) const {
  for (const Item& item : ItemsOf(sceneId)) {
    if (!item->Used && item->modelObj) item->modelObj->SetPosition(MainCityPeopleCtl::kHiddenPosition);
  }
}

int32_t MainCityPeopleResourceManager::GetUsedItemCount(int32_t sceneId) const {
  return static_cast<int32_t>(std::ranges::count(ItemsOf(sceneId), true, &MainCityPeopleModelItem::Used));
}

void MainCityPeopleResourceManager::UnLoad() {
  for (const auto& pool : peopleModelResourceMap) {
    for (const Item& item : pool.value) Engine::Destroy(item->modelObj);
  }
  // The templates stay in characterNamePrefabMap, so UpdateResource can fill the pools again, with
  // names that count from 0.
  peopleModelResourceMap.Clear();
}
