/*
 * The plain form of the fight's screens, working directly on SceneMgr, FGLua and the node
 * "ui_root". Loading requires a scene manager, while releasing and music quietly do nothing
 * without one. Placing and clicking work on plain nodes.
 */
#include "fightgame/client/FightScreens.h"

#include "engine/controls/Button.h"
#include "engine/device/Screen.h"
#include "engine/render/Camera.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "fightgame/sim/stage/StageHost.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/entities/SoundEntity.h"
#include "framework/runtime/stage/SceneMgr.h"

namespace MavoGame {

void FightScreens::LoadScene(const SceneRequest& request, Engine::Callback<void()> loaded) {
  // An empty list is passed as no list at all.
  const auto monsters = request.monsterIds.empty() ? std::nullopt : std::optional(request.monsterIds);
  SceneMgr::Required().LoadScene(request.sceneId, std::move(loaded), request.heroIds, monsters);
}

void FightScreens::ReleaseScene() {
  if (SceneMgr* scenes = SceneMgr::Instance()) scenes->UnLoadScene(true);
}

void FightScreens::SetBgm(bool play) {
  SoundEntity* music = SceneMgr::Instance() ? SceneMgr::Instance()->GetMusic() : nullptr;
  // While loading is sped up, music is neither started nor stopped.
  if (music && !FGLua::SpeedUpInLoading) play ? music->Play() : music->Stop(true);
}

void FightScreens::OnStartGame() {
  FGLua::BeginShot();
  FGLua::EnterFightGame();
}

Engine::Node* FightScreens::PanelRoot() {
  return Engine::Scene::Find("ui_root");
}

Engine::Node* FightScreens::TimelineRoot() {
  return PanelRoot();
}

Engine::Vector2 FightScreens::GetUIPosByWorldPos(Engine::Vector3 position, Engine::Camera& camera) {
  const Engine::Node* root = PanelRoot();
  if (!root || !root->Rect()) return {};
  const Engine::Vector3 pixel = camera.WorldToScreen(position);
  const Engine::Vector2 size = root->Rect()->Size();
  const Engine::Screen& screen = Engine::Screen::current;
  // Shifts the origin to the screen's centre and scales to the root's size: three quarters across
  // a root 1920 wide gives (0.75 - 0.5) * 1920 = 480.
  return {(pixel.x / screen.width - 0.5f) * size.x, (pixel.y / screen.height - 0.5f) * size.y};
}

void FightScreens::SetClickListener(Engine::Node& node, Engine::Callback<void()> onClick) {
  if (auto* button = node.GetOrAdd<Engine::Button>()) button->clicked.Set(std::move(onClick));
}

}  // namespace MavoGame
