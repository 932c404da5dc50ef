#pragma once

#include <memory>
#include <string>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

namespace MavoGame {

struct ResInfo;

// The loading sequence of the fight mode: the managers, the resource list, each panel once, and then whatever the
// client is set to start. Nothing shows the progress that it keeps.
class ClientInit : public std::enable_shared_from_this<ClientInit> {
 public:
  static inline bool isFirstLoading = false;  // the sequence is under way
  static inline bool isFirstPreload = true;   // for the scripts

  static void InitListener();
  bool Init();
  void InitBaseConfig();   // for a start that has the tables already
  void OnResInfoLoaded();  // for one that has to load them too
  void OnInitFristUIEnd(int32_t cur, int32_t max);
  void CheckLoadingEnd();
  bool Update(float /*time*/, float /*deltaTime*/) { return true; }

  void SetCurPercent(float percent) { curPercent = percent; }
  void SetTargetPrecent(float value);
  static void OnPreloadEnd();  // fills the loading screen's bar

  void OnStartGameArchive(const Engine::Value& info);
  void StartLoadRes(int32_t mapId);  // a solo stage without heroes; below 1 the default one
  // The same number, or 3 when the hero table has no such row.
  static int32_t GetValidOcc(int32_t occ);

  static void Describe(Engine::TypeInfo<ClientInit>& type);

  std::string m_strCurInfo;
  int32_t m_maxItemNum = 0, m_curItemNum = 0;  // panels
  float passTime = 0, curPercent = 0, lastPercent = 0, targetPercent = 0;

 private:
  using Step = void (ClientInit::*)();

  void LoadResourceList(float target, Step next);
  void LoadThen(const ResInfo& info, Step next);
  void LoadTables();
  void OnCsvInfoLoaded();
  void OnLoadingEnd();

  int32_t m_loadNumber = 0;  // tells the answers to a sequence that has been started again
};

}  // namespace MavoGame
