#pragma once

#include <memory>
#include <optional>

#include "base/runtime/Singleton.h"
#include "engine/values/Callback.h"

namespace MavoGame {

class NewEntity;
class Resource;
class SoundEntity;
struct CsvSceneInfo;

// How far the loading of a scene is.
struct LoadProcess {
  float fPercent = 0;      // from 0 to 1
  float fPercentSize = 0;  // the size of everything, once it is loaded
  std::string strCurInfo;
  bool m_bDone = false;

  void ResetLoadProcess() { *this = {}; }
  static void Describe(Engine::TypeInfo<LoadProcess>& type);
};

// Loads a stage's scene and all that should be in memory before the fight, one after the other: the model, static and
// height data, the light map, the music, and the models, effects and sounds of its heroes and monsters. What is unknown
// or fails is logged and counts as done, so the end is always reached, unless the scene is unloaded or another load
// begins.
class SceneMgr : public ServerSingleton<SceneMgr> {
 public:
  using Ids = std::vector<int32_t>;
  static constexpr float MODEL_PCT = 0.3f, SCENE_DATA_PCT = 0.1f, BGM_PCT = 0.2f, PRELOAD_PCT = 0.4f;

  // Unloads the last scene, and loads that of a row of the scene table together with the models of those heroes and
  // monsters; then calls the function. An unknown row is logged: it loads nothing, and the function isn't called.
  void LoadScene(uint32_t sceneID, Engine::Callback<void()> loadEnd, Ids roleCsvId, std::optional<Ids> npcCsvId);
  // Only the scene's preloads, beside whatever is loaded.
  void LoadRescoue(uint32_t sceneID, Engine::Callback<void()> loadEnd);
  void UnLoadScene(bool isDestory);  // without isDestory the model stays

  void Update(float fTime, float fDTime) override;
  // The scene and all that belongs to it is there.
  bool IsLoaded() const {
    return m_load.m_bModelLoaded && m_load.m_bSceneDataLoaded && m_load.m_bBgmLoaded && m_load.m_bPreLoadLoaded;
  }
  // How far the loading is.
  LoadProcess& GetMapLoadProcess() { return m_mapLoadProcess; }
  // The row of the scene table; nil without a scene.
  const std::shared_ptr<CsvSceneInfo>& GetSceneData() const { return m_sceneInfo; }
  NewEntity* GetModel() const;    // null without one
  SoundEntity* GetMusic() const;  // loaded but stopped; null without one
  // The scene's map of walls, as bytes; nil without one.
  std::optional<Engine::Bytes> GetStaticData() const;
  // The scene's heights, as bytes; nil without any.
  std::optional<Engine::Bytes> GetHeightData() const;

  // The asset paths that a map needs with these heroes.
  static std::vector<std::string> GetDownloadAssetListBySceneId(int32_t sceneId, const Ids& player_hero_id_list);

  static void Describe(Engine::TypeInfo<SceneMgr>& type);

 private:
  using Step = void (SceneMgr::*)();

  // How far the current load has come. Each load starts with a new one.
  struct Load {
    Engine::Callback<void()> m_sceneLoaded;
    Ids m_preLoadId;
    size_t firstPreLoad = 0;  // in m_preLoadRes
    size_t m_curPreLoadNum = 0;
    float MAX_SIZE = 0;
    bool m_bModelLoaded = false, m_bSceneDataLoaded = false, m_bBgmLoaded = false, m_bPreLoadLoaded = false;
    bool waitsForHeights = false, hasAskedForPreloads = false;
  };

  bool BeginLoad(uint32_t sceneID, Engine::Callback<void()> loadEnd);
  void CalcLoadSize(const Ids& roleCsvId, const std::optional<Ids>& npcCsvId);
  std::shared_ptr<Resource> LoadThen(int32_t resId, Step next);
  Engine::Callback<void(std::shared_ptr<NewEntity>)> AnswerOfEntity(Step next);

  void OnLoadModel();
  void InitSceneFog() const;
  void OnLoadStaticData();
  void OnHeightsLoaded();
  void OnLoadLighmap();
  void OnLoadBgm();
  void OnBgmLoaded();
  void OnLoadPreLoad();
  void OnOnePreLoaded();
  void OnLoadEnd();

  std::shared_ptr<CsvSceneInfo> m_sceneInfo;
  int32_t m_ent = 0, m_soundEnt = 0;  // handles
  std::shared_ptr<Resource> m_staticDynamic, m_heightDynamic, m_lightmap;
  std::vector<std::shared_ptr<Resource>> m_preLoadRes;
  Load m_load;
  int32_t m_loadNumber = 0;  // tells the answers to a load that is over
  LoadProcess m_mapLoadProcess;
};

}  // namespace MavoGame
