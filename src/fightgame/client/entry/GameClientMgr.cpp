#include "fightgame/client/entry/GameClientMgr.h"

#include <utility>

#include "fightgame/client/FightScreens.h"
#include "fightgame/client/entry/CTimeEventMgr.h"
#include "fightgame/client/story/TimelineManager.h"
#include "framework/runtime/FightManagers.h"
#include "framework/runtime/entities/CEffectMgr.h"
#include "framework/runtime/resources/ResourceFactory.h"

namespace MavoGame {
namespace {

constexpr std::string_view kViewListName = "mtManager";

// In the order of their updates, and whether they get any.
constexpr std::pair<std::string_view, bool> kClientManagers[] = {
    {kViewListName, true},     {"res", true},        {"resFac", false}, {"dpRes", true},
    {"scene", true},           {"entity_mgr", true}, {"layout", false}, {"key", false},
    {"event", true},           {"camera", true},     {"sound", true},   {"effect", true},
    {"TimelineManager", true}, {"Texture", false},   {"Video", false},  {"BattleField", false},
    {"shader", true},          {"photo", true}};

BaseSingleton* CreateClientManager(std::string_view name, bool autoUpdate) {
  if (name == "event") return CTimeEventMgr::CreateInstance(autoUpdate);
  if (name == "TimelineManager") return TimelineManager::CreateInstance(autoUpdate);
  for (const FrameworkManager& manager : FrameworkManagers()) {
    if (manager.name == name) return manager.create(autoUpdate);
  }
  return FightScreens::Current().CreateManager(name, autoUpdate);
}

}  // namespace

void GameClientMgr::InitClientLogic() {
  for (const auto& [name, autoUpdate] : kClientManagers) {
    BaseSingleton* manager = CreateClientManager(name, autoUpdate);
    if (manager) AddSingleton(name, manager);
    if (name == kViewListName) m_viewList = manager;
  }
  Init();
}

void GameClientMgr::Update(float fTime, float fDTime) {
  SingletonManager::Update(fTime, fDTime);
  if (std::exchange(m_Destory, false)) UnClientLogice();
}

void GameClientMgr::UnClientLogice() {
  BaseSingleton* const managers[] = {m_viewList, CEffectMgr::Instance(), ResourceFactory::Instance()};
  for (BaseSingleton* manager : managers) {
    if (manager) manager->Destroy();
  }
}

}  // namespace MavoGame
