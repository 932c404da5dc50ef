/*
 * Shows the fight game's nodes when PlayFightGame sends StartGame, and hides them at GameOver,
 * which it hears from OnStart until it is destroyed.
 */
#include "story/screens/SwitchGameMgr.h"

#include "base/runtime/FG_EventSystemMgr.h"
#include "core/settings/Const.h"
#include "engine/device/Input.h"
#include "engine/scene/Scene.h"

void SwitchGameMgr::OnStart() {
  instance = this;
  Engine::Scene::KeepThroughScenes(GetNode());
  MavoGame::FG_EventSystemMgr::Instance()->AddListener(MavoGame::FG_GameEvent::GameOver,
                                                       {this, &SwitchGameMgr::OnFightGameEnd});
  // A node that isn't found leaves a null entry, which ShowFightGame skips.
  FightGameObjects = {Engine::Scene::Find("Game/CameraRoot"), Engine::Scene::Find("fastshadow")};
  ShowFightGame(false);
}

void SwitchGameMgr::OnFrame() {
  if (!Const::IS_RELEASE && Engine::Input::WentDown(Engine::Key('h'))) PlayFightGame(1);
}

void SwitchGameMgr::OnDestroyed() {
  // Needs the same object and method as in OnStart; a listener left behind would call a destroyed
  // object.
  MavoGame::FG_EventSystemMgr::Instance()->RemoveListener(MavoGame::FG_GameEvent::GameOver,
                                                          {this, &SwitchGameMgr::OnFightGameEnd});
}

void SwitchGameMgr::ShowFightGame(bool show) {
  // Walks a copy, because SetActive can run code that changes the list.
  for (Engine::Node* object : std::vector(FightGameObjects)) {
    if (object) object->SetActive(show);
  }
}

void SwitchGameMgr::PlayFightGame(int32_t mapId) {
  MavoGame::FG_EventSystemMgr::Instance()->DispatchEvent(MavoGame::FG_GameEvent::StartGame, mapId);
  ShowFightGame(true);
}
