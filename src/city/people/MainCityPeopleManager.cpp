/*
 * Keeps the people of the configured scenes walking in the numbers that messages ask for. Loading
 * the config gives each scene a path finder; a scene message then grows the pool of models, marks
 * the open buildings and sends out the people still lacking. A person that reports its end waits
 * in a routine and then starts again from a random building or gives its model back. Which of the
 * two happens depends on the scene's wanted count and the models marked as used.
 */
#include "city/people/MainCityPeopleManager.h"

#include <algorithm>
#include <set>
#include <utility>

#include "assets/resources/ResMgr.h"
#include "city/BusMessage.h"
#include "city/people/MainCityPeopleCtl.h"
#include "city/people/PathFinder.h"
#include "core/bus/Messenger.h"
#include "core/bus/MsgHelper.h"
#include "core/bus/MsgManager.h"
#include "engine/content/BasicAssets.h"
#include "engine/content/Template.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Log.h"
#include "engine/scene/Routine.h"
#include "engine/values/Numbers.h"

using City::BusMessage;
using Engine::Random;
using Engine::Table;

namespace {

constexpr std::string_view kPeopleConfigPath = "ui/scene/maincity/config";
constexpr const char* kPeopleTemplateFolder = "UI/Scene/MainCity/WalkPeople/";
constexpr int32_t kDefaultBuildingId = 101;

// Takes integers as well as texts that hold one. Another kind of entry throws, and as
// action_scene_info reads the list before it enters SetScenePeople, a bad entry leaves the scene
// unchanged.
std::vector<int32_t> ReadBuildingIds(const City::MessageJson& json) {
  std::vector<int32_t> ids;
  for (const JSONObject& item : json.Items("build_pos_list")) {
    const std::optional<int32_t> id = item.IsInt() ? item.AsInt() : Engine::ReadInt32(item.TextOr(""));
    if (!id) throw City::BadMessage("\"build_pos_list\" holds something that is not an integer");
    ids.push_back(*id);
  }
  return ids;
}

}  // namespace

void MainCityPeopleManager::OnCreated() {
  // The flag is static and outlives the component, so an earlier ban would otherwise still hold.
  s_can_cross_train = true;
  m_peopleResourceManager->model_root = GetNode().Find("model_root");
  ResMgr::LoadObject(kPeopleConfigPath, {this, &MainCityPeopleManager::TakeConfig});
}

void MainCityPeopleManager::TakeConfig(Engine::Asset* asset) {
  try {
    const auto* text = dynamic_cast<Engine::TextAsset*>(asset);
    m_mainCityPeopleConfig = Engine::FromJson<MainCityPeopleConfig>(text ? text->Text() : "");
  } catch (const Engine::FormatError& error) {
    return Engine::ReportMistake(std::string(kPeopleConfigPath) + " cannot be read: " + error.Message());
  }
  LoadTemplates();
  m_peopleResourceManager->modelConfigList = m_mainCityPeopleConfig.walk_people;
  // The people of a scene share one finder, since each must see which paths the others occupy.
  // Later code uses the pointer unchecked and relies on its being set here together with the
  // entry.
  for (const SceneConfig& scene : m_mainCityPeopleConfig.scene) {
    m_scenes[scene.id].pathFinder = std::make_shared<PathFinder>(scene);
  }
}

void MainCityPeopleManager::LoadTemplates() {
  std::set<std::string> names;
  for (const ModelConfig& kind : m_mainCityPeopleConfig.walk_people) {
    names.insert(kind.model_list.begin(), kind.model_list.end());
  }
  for (const std::string& name : names) {
    const std::string path = kPeopleTemplateFolder + name;
    if (auto* original = dynamic_cast<Engine::Template*>(ResMgr::LoadWalkPeople(path, nullptr))) {
      m_peopleResourceManager->characterNamePrefabMap.Set(name, original);
      ResMgr::SetWalkPeopleWhiteList(path, true);
    } else {
      Engine::ReportMistake("The city's people have no template " + path + ".");
    }
  }
}

void MainCityPeopleManager::OnEnabled() {
  SetListening(true);
  // After a teardown this refills the pool for the former number of people, ahead of the next
  // scene message. It sends nobody out. On the first start the number is 0, for which
  // UpdateResource makes nothing.
  for (const auto& [id, scene] : m_scenes) m_peopleResourceManager->UpdateResource(id, scene.wantedBeforeTeardown);
}

void MainCityPeopleManager::SetListening(bool listens) {
  using M = MainCityPeopleManager;
  static constexpr std::pair<std::string_view, void (M::*)(const Table&)> kActions[] = {
      {"action_scene_info", &M::action_scene_info},
      {"action_click", &M::action_click},
      {"action_train", &M::action_train},
      {"main_city_uninit", &M::action_uninit}};
  for (const auto& [action, handler] : kActions) {
    const std::string key = MsgHelper::Action("MainCityPeople", action);
    const MsgManager::TableListener listener(this, handler);
    // Skips a listener that is already in the wanted state, so enabling twice does not register it
    // twice, and OnDestroyed may follow action_uninit. The listener is built anew here, so
    // HasListener must match it by object and handler.
    if (Messenger::HasListener(key, listener) == listens) continue;
    if (listens) {
      MsgManager::AddListener(key, listener);
    } else {
      MsgManager::RemoveListener(key, listener);
    }
  }
}

void MainCityPeopleManager::action_scene_info(const Table& parameters) {
  City::HandleOrReport("action_scene_info", [&] {
    const City::MessageJson json = BusMessage(parameters).Json();
    SetScenePeople(json.Int("scene_id"), json.Int("people_num"), ReadBuildingIds(json));
  });
}

void MainCityPeopleManager::action_click(const Table& parameters) {
  City::HandleOrReport("action_click", [&] {
    const auto name = BusMessage(parameters).Get<std::string>("str");
    if (!m_peopleResourceManager->model_root) return;
    const std::vector<Engine::Node*>& models = m_peopleResourceManager->model_root->Children();
    const auto model = std::ranges::find(models, name, &Engine::Node::Name);
    // A spare model gets its MainCityPeopleCtl in MakePerson, so until then a tap on it is ignored
    // like an unknown name.
    if (auto* person = model == models.end() ? nullptr : (*model)->Get<MainCityPeopleCtl>()) person->ClickAction();
  });
}

void MainCityPeopleManager::action_train(const Table& parameters) {
  City::HandleOrReport("action_train", [&] {
    s_can_cross_train = BusMessage(parameters).Get<std::string>("str").find("forbid") == std::string::npos;
  });
}

void MainCityPeopleManager::action_uninit(const Table& /*parameters*/) {
  SetListening(false);
  StopAllRoutines();
  m_peopleResourceManager->UnLoad();
  for (auto& [id, scene] : m_scenes) {
    scene.buildingIds.clear();
    // With 4 people wanted, wantedBeforeTeardown becomes 4 for OnEnabled and wanted becomes 0, so
    // the next SetScenePeople counts from 0 and sends out its full number.
    scene.wantedBeforeTeardown = std::exchange(scene.wanted, 0);
    scene.pathFinder->Clear();
  }
}

void MainCityPeopleManager::SetScenePeople(int32_t sceneId, int32_t peopleCount, std::vector<int32_t> buildingIds) {
  SceneState* scene = m_scenes.Find(sceneId);
  if (!scene) return Engine::ReportMistake("The city's people have no scene " + Engine::ToText(sceneId) + ".");
  MainCityPeopleResourceManager& models = *m_peopleResourceManager;
  peopleCount = std::clamp(peopleCount, 0, MainCityPeopleResourceManager::kMostPeople);
  models.UpdateResource(sceneId, peopleCount);
  scene->pathFinder->SetAvailableBuildingList(buildingIds);
  // An id without a point on the graph would send people to the fallback in UpdateSinglePeople, so
  // it is dropped. Duplicates stay: a building listed twice is drawn twice as often.
  std::erase_if(buildingIds, [&](int32_t id) { return !scene->pathFinder->build_pos_id_to_point_idx.Contains(id); });
  scene->buildingIds = std::move(buildingIds);

  // Going from 2 to 5 sends out three people. Going from 5 to 2 sends out none, and the surplus
  // ones walk on until ComeOutAgain gives back their models.
  for (int32_t count = std::exchange(scene->wanted, peopleCount); count < peopleCount; ++count) {
    const MainCityPeopleResourceManager::Item item = models.GetModel(sceneId);
    if (!item) break;
    UpdateSinglePeople(MakePerson(sceneId, *item), *scene);
  }
  models.DeActiveUnUsedItem(sceneId);
}

MainCityPeopleCtl& MainCityPeopleManager::MakePerson(int32_t sceneId, MainCityPeopleModelItem& item) {
  // GetModel does not mark what it returns, so without this its next call would hand out the same
  // model.
  item.Used = true;
  Engine::Node& model = *item.modelObj;
  auto* person = model.GetOrAdd<MainCityPeopleCtl>();
  person->scene_id = sceneId;
  person->SetModelTrans(&model);
  person->speed = item.modelConfig.speed();
  person->sound_name = item.modelConfig.sound_name;
  person->pathFinder = m_scenes.At(sceneId).pathFinder;
  person->SetEndListener({this, &MainCityPeopleManager::HandleEndActionDealy});
  return *person;
}

// Sends the person out of a random open building, with new habits.
void MainCityPeopleManager::UpdateSinglePeople(MainCityPeopleCtl& person, const SceneState& scene) {
  Random& random = Random::Shared();
  const MainCityPeopleConfig& config = m_mainCityPeopleConfig;
  person.walk_time_limit = random.Between(config.walk_time_lower_limit, config.walk_time_upper_limit);
  person.stay_time_after_sign_action =
      random.Between(config.stay_time_after_sign_action_lower_limit, config.stay_time_after_sign_action_upper_limit);
  person.stay_time = random.Between(config.stay_time_lower_limit, config.stay_time_upper_limit);
  person.round = random.Between(config.round_lower_limit, config.round_upper_limit);
  person.sign_action_count = random.Between(config.sign_action_lower_limit, config.sign_action_upper_limit);

  const std::vector<int32_t>& ids = scene.buildingIds;
  // With no known open building the default id is tried; if the graph lacks that too, the person
  // starts at point 1, the lowest number a point can have.
  const int32_t building = ids.empty() ? kDefaultBuildingId : ids[random.Below(0, static_cast<int32_t>(ids.size()))];
  const int32_t* door = scene.pathFinder->build_pos_id_to_point_idx.Find(building);
  const int32_t start = door ? *door : 1;
  PathFinder::Choice path =
      scene.pathFinder->GetPathList({.person = person.Id(), .from = start, .mayCrossTrain = s_can_cross_train}, random);
  person.SetNavPointList(std::move(path.points));
  person.path_end_point_idx = path.endPoint;
  person.last_path_start_point_idx = start;

  person.Relocate(0);
  person.Walk();
  person.SetEnabled(true);
}

void MainCityPeopleManager::HandleEndActionDealy(int32_t sceneId, MainCityPeopleCtl* person) {
  StartRoutine(ComeOutAgain(sceneId, person), RoutineOptions::KeepWhileHidden);
}

// Holds a Ref because the model can be destroyed during the pause; the routine then ends. The
// scene is looked up after the pause, so that the newest count decides.
Engine::Routine MainCityPeopleManager::ComeOutAgain(int32_t sceneId, Engine::Ref<MainCityPeopleCtl> person) {
  co_await Engine::Seconds(Random::Shared().Between(5, 9));
  const SceneState* scene = m_scenes.Find(sceneId);
  if (!person || !scene) co_return;
  // This person's own model still counts as used. With 2 wanted and 3 used it is given back; the
  // next person finds 2 and 2 and comes out again.
  if (scene->wanted < m_peopleResourceManager->GetUsedItemCount(sceneId)) {
    m_peopleResourceManager->ReuseModelItem(sceneId, &person->GetNode());
  } else {
    UpdateSinglePeople(*person, *scene);
  }
}
