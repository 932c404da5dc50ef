/*
 * Builds the client's managers from the framework's table, updates them through SingletonManager
 * and tears some of them down on request. A table entry without a creator of its own is made here
 * by name, or else by FightScreens.
 */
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

BaseSingleton* CreateClientManager(std::string_view name, bool autoUpdate) {
  if (name == "event") return CTimeEventMgr::CreateInstance(autoUpdate);
  if (name == "TimelineManager") return TimelineManager::CreateInstance(autoUpdate);
  return FightScreens::Current().CreateManager(name, autoUpdate);
}

}  // namespace

void GameClientMgr::InitClientLogic() {
  for (const auto& [name, isUpdated, create] : FrameworkManagers()) {
    BaseSingleton* manager = create ? create(isUpdated) : CreateClientManager(name, isUpdated);
    // A name that nobody can create yields null and is left out of the registry.
    if (manager) AddSingleton(name, manager);
    if (name == kViewListName) m_viewList = manager;
  }
  // Runs after the loop, when the managers from the table have been added.
  Init();
}

void GameClientMgr::Update(float fTime, float fDTime) {
  SingletonManager::Update(fTime, fDTime);
  // The request is cleared as it is read, so teardown runs once per request, and only after the
  // managers have finished this update.
  if (std::exchange(m_Destory, false)) UnClientLogice();
}

void GameClientMgr::UnClientLogice() {
  BaseSingleton* const managers[] = {m_viewList, CEffectMgr::Instance(), ResourceFactory::Instance()};
  for (BaseSingleton* manager : managers) {
    if (manager) manager->Destroy();
  }
}

}  // namespace MavoGame
