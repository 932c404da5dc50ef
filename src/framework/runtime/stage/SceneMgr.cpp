/*
 * Runs a stage's loading as a chain of steps, each of which starts a load and names the step to
 * follow. If a load can't even start, the step calls its successor directly, so the chain doesn't
 * stall. The heights load beside the chain and meet it again in OnLoadEnd, which finishes once the
 * preloads and the heights are both in. The state of one load lives in m_load, and m_loadNumber
 * lets answers to an older load be told apart and dropped. Update only turns that state into a
 * percentage.
 */
#include "framework/runtime/stage/SceneMgr.h"

#include "base/runtime/GameMistakes.h"
#include "base/runtime/OverrideFunction.h"
#include "core/device/DeviceManager.h"
#include "core/scene/NodeSearch.h"
#include "core/scene/NodeWork.h"
#include "engine/render/SceneSettings.h"
#include "framework/config/csv/ResourceList.h"
#include "framework/config/stage/MapTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/bridge/FightSession.h"
#include "framework/runtime/entities/EntityMgr.h"
#include "framework/runtime/entities/SoundMgr.h"
#include "framework/runtime/resources/ResourceFactory.h"
#include "framework/runtime/resources/ResourceKinds.h"
#include "framework/runtime/stage/StageResources.h"

namespace MavoGame {
namespace {

constexpr std::string_view kSceneLogTag = "加载场景";

// Only logs; the caller goes on in either case.
void LogUnlessLoaded(const Resource* res, std::string_view what) {
  if (!res || !res->IsLoaded()) LogMistake(kSceneLogTag, "The scene goes on without {0}, which did not load", {what});
}

void PrepareSceneModel(const NewEntity* entity) {
  Engine::Node* model = entity ? entity->GetObject() : nullptr;
  if (!model) return LogUnlessLoaded(nullptr, "its model");
  if (Engine::Node* floor = GetTrans(model, "Floor")) {
    SetLayer(floor, eEL_Floor);
  } else {
    LogMistake(kSceneLogTag, "地面必须命名为Floor!!!!!!!");
  }
  Engine::Node* volume = GetTrans(model, "Global Volume");
  if (volume && !DeviceManager::IsHighLevel()) OverrideFunction::SetActiveNew(volume, false);
}

// Gives nothing for a null pointer as well as for a resource of another kind, since the cast
// yields null for both.
std::optional<Engine::Bytes> BytesOfSceneData(const Resource* res) {
  const auto* data = dynamic_cast<const SceneDataResource*>(res);
  return data ? data->GetData() : std::nullopt;
}

float ProgressOfResource(const std::shared_ptr<Resource>& res) {
  return res ? res->GetDownLoadProcess() : 0;
}

float ProgressOfEntity(int32_t handle) {
  const NewEntity* entity = EntityMgr::Required().Find(handle);
  return entity ? entity->GetLoadProcess() : 0;
}

}  // namespace

// ---- Beginning and end ----

void SceneMgr::LoadScene(uint32_t sceneID, Engine::Callback<void()> loadEnd, Ids roleCsvId,
                         std::optional<Ids> npcCsvId) {
  UnLoadScene(true);
  // The previous scene is already gone here, even when the new row turns out to be unknown.
  if (!BeginLoad(sceneID, std::move(loadEnd))) return;
  // The list comes first: when nothing can be loaded, the whole chain runs inside OnLoadModel.
  CalcLoadSize(roleCsvId, npcCsvId);
  OnLoadModel();
}

void SceneMgr::LoadRescoue(uint32_t sceneID, Engine::Callback<void()> loadEnd) {
  if (!BeginLoad(sceneID, std::move(loadEnd))) return;
  // These steps are skipped, so they count as done; otherwise IsLoaded could never become true.
  // Only the preload flag is left for OnLoadEnd to set.
  m_load.m_bModelLoaded = m_load.m_bSceneDataLoaded = m_load.m_bBgmLoaded = true;
  CalcLoadSize({}, Ids());
  OnLoadPreLoad();
}

// Looks up the row before it changes anything, so an unknown id leaves the present scene and a
// running load as they are. Otherwise the new number makes answers to the older load stale, and
// that load's end function is dropped uncalled.
bool SceneMgr::BeginLoad(uint32_t sceneID, Engine::Callback<void()> loadEnd) {
  std::shared_ptr<CsvSceneInfo> scene = FightTable<CsvSceneCfg>(eAC_CsvSceneCfg)->GetSceneInfo(sceneID);
  if (!scene) return false;
  m_sceneInfo = std::move(scene);
  ++m_loadNumber;
  m_load = {};
  m_load.m_sceneLoaded = std::move(loadEnd);
  // Preloads of earlier loads stay in the list. With 12 of them there, this load's own begin at
  // index 12, and Update measures only from that point.
  m_load.firstPreLoad = m_preLoadRes.size();
  m_mapLoadProcess.fPercent = 0;
  return true;
}

void SceneMgr::UnLoadScene(bool isDestory) {
  EntityMgr& entities = EntityMgr::Required();
  ResourceFactory& factory = ResourceFactory::Required();
  // Raised before anything is released, so that an answer still on its way can't carry on the
  // chain with a scene that is gone.
  ++m_loadNumber;
  m_load = {};
  m_sceneInfo = nullptr;
  m_mapLoadProcess.fPercent = 0;
  // Without isDestory the handle is kept too, so GetModel still finds the model.
  if (isDestory) entities.RemoveEntity(std::exchange(m_ent, 0));
  for (std::shared_ptr<Resource>* res : {&m_staticDynamic, &m_heightDynamic, &m_lightmap})
    factory.UnLoadResource(std::exchange(*res, nullptr));
  entities.RemoveEntity(std::exchange(m_soundEnt, 0));
  for (const std::shared_ptr<Resource>& res : std::exchange(m_preLoadRes, {})) factory.UnLoadResource(res);
  entities.ClearCache();
}

// Fills the preload list and the total size. If the model, the static data or the music has no
// entry, it stops there: the list stays empty, MAX_SIZE stays 0, and the scene loads without
// preloads. An unknown preload only adds nothing: 300, 20 and 50 with preloads of 10 and an
// unknown one make 380.
void SceneMgr::CalcLoadSize(const Ids& roleCsvId, const std::optional<Ids>& npcCsvId) {
  float size = 0;
  const auto addSize = [&](int32_t resId, std::string_view complaint) {
    const std::shared_ptr<ResInfo> info = ResourceList::GetResInfo(resId);
    if (info) size += static_cast<float>(info->m_size);
    if (!info) LogMistake("", complaint, {resId});
    return info != nullptr;
  };
  if (!addSize(static_cast<int32_t>(m_sceneInfo->m_ResID), "找不到场景对应的资源id{0}") ||
      !addSize(m_sceneInfo->m_staticData, "找不到场景对应的场景数据id{0}") ||
      !addSize(m_sceneInfo->m_bgm, "找不到场景对应的场景音效{0}"))
    return;
  m_load.m_preLoadId = PreloadIdsOfStage(*m_sceneInfo, roleCsvId, npcCsvId);
  for (const int32_t resId : m_load.m_preLoadId) addSize(resId, "预加载资源{0}找不到");
  m_load.MAX_SIZE = size;
}

// ---- Waiting ----

// The step follows in a later update. When this gives null nothing will come, and the caller goes on by himself: so no
// step runs before its resource is stored.
std::shared_ptr<Resource> SceneMgr::LoadThen(int32_t resId, Step next) {
  return ResourceFactory::Required().LoadResource(
      resId, [this, next, loadNumber = m_loadNumber](std::shared_ptr<Resource> res) {
        // The manager outlives its loads, so only the number shows that m_load now belongs to
        // another one.
        if (!res || loadNumber != m_loadNumber) return;
        LogUnlessLoaded(res.get(), res->GetResInfo()->strName);
        (this->*next)();
      });
}

// Goes on whether or not the entity loaded; the step looks it up by handle and copes with its
// absence.
EntityCallback SceneMgr::AnswerOfEntity(Step next) {
  return [this, next, loadNumber = m_loadNumber](std::shared_ptr<NewEntity>) {
    if (loadNumber == m_loadNumber) (this->*next)();
  };
}

// ---- The chain ----

void SceneMgr::OnLoadModel() {
  auto info = std::make_shared<EntityBaseInfo>();
  info->m_resID = static_cast<int32_t>(m_sceneInfo->m_ResID);
  info->m_ilayer = eEL_Static;
  m_ent =
      EntityMgr::Required().CreateEntity(eEntityType::eSceneEntity, info, AnswerOfEntity(&SceneMgr::OnLoadStaticData));
  InitSceneFog();
}

void SceneMgr::InitSceneFog() const {
  Engine::SceneSettings& settings = Engine::SceneSettings::current;
  // Written in both cases, because the settings are shared and would keep the last scene's fog.
  // One distance above 0 is enough: 0 to 80 gives fog, 0 to 0 none.
  settings.fog =
      DeviceManager::IsHighLevel() && (m_sceneInfo->m_fogDistanceStart > 0 || m_sceneInfo->m_fogDistanceEnd > 0);
  if (!settings.fog) return;
  settings.fogColour = m_sceneInfo->m_FogColor;
  settings.fogMode = Engine::FogMode::Linear;
  settings.fogStart = m_sceneInfo->m_fogDistanceStart;
  settings.fogEnd = m_sceneInfo->m_fogDistanceEnd;
}

void SceneMgr::OnLoadStaticData() {
  PrepareSceneModel(EntityMgr::Required().Find(m_ent));
  m_load.m_bModelLoaded = true;
  if (m_sceneInfo->m_staticData > 0) m_staticDynamic = LoadThen(m_sceneInfo->m_staticData, &SceneMgr::OnLoadLighmap);
  if (m_sceneInfo->m_heightData > 0) m_heightDynamic = LoadThen(m_sceneInfo->m_heightData, &SceneMgr::OnHeightsLoaded);
  // Must be known before the chain goes on below: with nothing else to load, that call can run
  // right through to OnLoadEnd, which would then finish without the heights.
  m_load.waitsForHeights = m_heightDynamic != nullptr;
  if (!m_staticDynamic) OnLoadLighmap();
}

// Whichever comes last, the heights or the final preload, gets through OnLoadEnd.
void SceneMgr::OnHeightsLoaded() {
  m_load.waitsForHeights = false;
  OnLoadEnd();
}

void SceneMgr::OnLoadLighmap() {
  m_load.m_bSceneDataLoaded = true;
  // The light map has no share in the percentage, so the figure stands still while only this
  // loads.
  if (m_sceneInfo->m_LightMap > 0) m_lightmap = LoadThen(m_sceneInfo->m_LightMap, &SceneMgr::OnLoadBgm);
  if (!m_lightmap) OnLoadBgm();
}

void SceneMgr::OnLoadBgm() {
  if (m_sceneInfo->m_bgm > 0)
    m_soundEnt = SoundMgr::Required().PlaySound(m_sceneInfo->m_bgm, AnswerOfEntity(&SceneMgr::OnBgmLoaded));
  // A handle of 0 means that no music was started, so no answer will come.
  if (m_soundEnt == 0) OnBgmLoaded();
}

NewEntity* SceneMgr::GetModel() const {
  return m_ent != 0 ? EntityMgr::Required().Find(m_ent) : nullptr;
}

SoundEntity* SceneMgr::GetMusic() const {
  return dynamic_cast<SoundEntity*>(EntityMgr::Required().Find(m_soundEnt));
}

void SceneMgr::OnBgmLoaded() {
  m_load.m_bBgmLoaded = true;
  // It is only to be in memory: the fight starts it.
  if (SoundEntity* music = GetMusic()) {
    LogUnlessLoaded(music->GetResource().get(), "its music");
    music->Stop(true);
  }
  OnLoadPreLoad();
}

void SceneMgr::OnLoadPreLoad() {
  // With an edit client nothing is preloaded, and the empty list lets OnLoadEnd pass at once.
  if (FightSession::Current().HasEditClient()) m_load.m_preLoadId.clear();
  for (const int32_t resId : m_load.m_preLoadId) {
    m_preLoadRes.push_back(LoadThen(resId, &SceneMgr::OnOnePreLoaded));
    // No answer will come for this one, so it is counted here; otherwise the count would never
    // reach the size of the list.
    if (!m_preLoadRes.back()) ++m_load.m_curPreLoadNum;
  }
  // The count alone isn't enough: with an empty list 0 of 0 looks complete, and heights that
  // arrive while the music still loads would end the load too early.
  m_load.hasAskedForPreloads = true;
  OnLoadEnd();
}

void SceneMgr::OnOnePreLoaded() {
  ++m_load.m_curPreLoadNum;
  OnLoadEnd();
}

// Called after every event that may be the last. With 3 preloads and the heights outstanding, the
// third answer still returns here, and OnHeightsLoaded then finishes.
void SceneMgr::OnLoadEnd() {
  if (!m_load.hasAskedForPreloads || m_load.m_curPreLoadNum < m_load.m_preLoadId.size() || m_load.waitsForHeights)
    return;
  m_load.m_bPreLoadLoaded = true;
  Engine::SceneSettings::current.lightmapMode = Engine::LightmapMode::NonDirectional;
  // Set here because Update stops as soon as IsLoaded is true and would leave the last partial
  // figure.
  m_mapLoadProcess.fPercent = 1;
  m_mapLoadProcess.fPercentSize = m_load.MAX_SIZE;
  // Stays last, and empties the field before the call: the function may begin another load, which
  // replaces m_load.
  std::exchange(m_load.m_sceneLoaded, nullptr)();
}

// ---- What others ask ----

void SceneMgr::Update(float /*fTime*/, float /*fDTime*/) {
  if (!m_sceneInfo || IsLoaded()) return;
  // The shares add up to 1. With the model there, the static data half loaded and nothing else
  // begun, it is 0.3 + 0.05 = 0.35.
  float percent = MODEL_PCT * (m_load.m_bModelLoaded ? 1 : ProgressOfEntity(m_ent));
  percent += SCENE_DATA_PCT * (m_load.m_bSceneDataLoaded ? 1 : ProgressOfResource(m_staticDynamic));
  percent += BGM_PCT * (m_load.m_bBgmLoaded ? 1 : ProgressOfEntity(m_soundEnt));
  // Empty until OnLoadPreLoad has run; the loop then doesn't execute, so there is no division by
  // zero.
  const auto preloads = std::span(m_preLoadRes).subspan(m_load.firstPreLoad);
  for (const std::shared_ptr<Resource>& res : preloads)
    percent += PRELOAD_PCT * ProgressOfResource(res) / static_cast<float>(preloads.size());
  // The other players take 1 for "ready", which it is not without the heights.
  m_mapLoadProcess.fPercent = std::min(percent, m_load.waitsForHeights ? 0.99f : 1);
}

std::optional<Engine::Bytes> SceneMgr::GetStaticData() const {
  return BytesOfSceneData(m_staticDynamic.get());
}

std::optional<Engine::Bytes> SceneMgr::GetHeightData() const {
  return BytesOfSceneData(m_heightDynamic.get());
}

std::vector<std::string> SceneMgr::GetDownloadAssetListBySceneId(int32_t sceneId, const Ids& player_hero_id_list) {
  return DownloadPathsOfStage(sceneId, player_hero_id_list);
}

}  // namespace MavoGame
