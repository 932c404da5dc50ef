#pragma once

#include <memory>

#include "city/people/MainCityPeopleResourceManager.h"
#include "engine/scene/Component.h"
#include "engine/values/Value.h"

namespace Engine {
class Asset;
}
class MainCityPeopleCtl;
class PathFinder;

// The small people on the fixed path graphs of the city's scenes. Their models live below its child "model_root". From
// when it is enabled until it is torn down it answers the plugin "MainCityPeople":
//
//   action_scene_info  {"scene_id": 1, "people_num": 4, "build_pos_list": [101, 102]}, the open buildings
//   action_click       the name of a person's model
//   action_train       a text with "forbid" keeps people from crossing the train line
//   main_city_uninit   the teardown
//
// A person that has entered a building comes out of one again after a pause, unless its scene has too many by then.
class MainCityPeopleManager final : public Engine::Component {
 public:
  static inline bool s_can_cross_train = true;

  void SetScenePeople(int32_t sceneId, int32_t peopleCount, std::vector<int32_t> buildingIds);
  void action_uninit(const Engine::Table& parameters = nullptr);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDestroyed() override { SetListening(false); }

  static void Describe(Engine::TypeInfo<MainCityPeopleManager>& type);

 private:
  struct SceneState {
    std::shared_ptr<PathFinder> pathFinder;
    std::vector<int32_t> buildingIds;
    int32_t wanted = 0;
    int32_t wantedBeforeTeardown = 0;
  };

  void TakeConfig(Engine::Asset* asset);
  void LoadTemplates();
  void SetListening(bool listens);
  void action_scene_info(const Engine::Table& parameters);
  void action_click(const Engine::Table& parameters);
  void action_train(const Engine::Table& parameters);

  MainCityPeopleCtl& MakePerson(int32_t sceneId, MainCityPeopleModelItem& item);
  void UpdateSinglePeople(MainCityPeopleCtl& person, const SceneState& scene);
  void HandleEndActionDealy(int32_t sceneId, MainCityPeopleCtl* person);
  Engine::Routine ComeOutAgain(int32_t sceneId, Engine::Ref<MainCityPeopleCtl> person);

  MainCityPeopleConfig m_mainCityPeopleConfig;
  const std::shared_ptr<MainCityPeopleResourceManager> m_peopleResourceManager =
      std::make_shared<MainCityPeopleResourceManager>();
  Engine::Dictionary<int32_t, SceneState> m_scenes;
};
