#pragma once

#include <memory>

#include "city/people/MainCityPeopleConfig.h"
#include "engine/scene/Ref.h"
#include "engine/values/Dictionary.h"

namespace Engine {
class Node;
class Template;
}  // namespace Engine

// A model of the pool, and whether somebody uses it.
struct MainCityPeopleModelItem {
  Engine::Ref<Engine::Node> modelObj;
  ModelConfig modelConfig;
  bool Used = false;

  static void Describe(Engine::TypeInfo<MainCityPeopleModelItem>& type);
};

// The models of the city's people, a pool for each scene. Unused ones stay active, far below the scene.
class MainCityPeopleResourceManager {
 public:
  using Item = std::shared_ptr<MainCityPeopleModelItem>;
  using Pools = Engine::Dictionary<int32_t, std::vector<Item>>;

  static constexpr int32_t kMostPeople = 1000;  // in one scene

  std::vector<ModelConfig> modelConfigList;
  Engine::Dictionary<std::string, Engine::Ref<Engine::Template>> characterNamePrefabMap;
  Engine::Ref<Engine::Node> model_root;

  // Makes the missing models and three spare ones, of random kinds. They are named like "farmer[scene][index]".
  void UpdateResource(int32_t sceneId, int32_t peopleCount);
  Item GetModel(int32_t sceneId) const;  // the first unused one; null, with an error line, when there is none
  // Gives a model back to the pool.
  void ReuseModelItem(int32_t sceneId, const Engine::Node* model);
  // Puts the models of a scene that nobody uses out of sight.
  void DeActiveUnUsedItem(int32_t sceneId) const;
  // How many models of a scene are in use.
  int32_t GetUsedItemCount(int32_t sceneId) const;
  // Destroys all models.
  void UnLoad();
  // A copy of the pools, by their scenes' ids.
  Pools GetSceneIdModelsDict() const { return peopleModelResourceMap; }

  static void Describe(Engine::TypeInfo<MainCityPeopleResourceManager>& type);

 private:
  std::vector<Item> ItemsOf(int32_t sceneId) const;
  std::vector<ModelConfig> KindsWithTemplates() const;
  void AddModel(int32_t sceneId, const ModelConfig& kind);

  Pools peopleModelResourceMap;
};
