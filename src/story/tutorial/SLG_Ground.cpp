/*
 * Sets up a tutorial's scene from its stored settings, and turns the camera while a key is held.
 * The grid and the camera's turning are left to SLG_GameMgr; GetUIScreenSize serves the pop-ups,
 * which place their buttons by it.
 */
#include "story/tutorial/SLG_Ground.h"

#include "engine/canvas/Canvas.h"
#include "engine/device/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "story/player/StoryGameMgr.h"
#include "story/tutorial/SLG_GameMgr.h"

Engine::Vector2 SLG_Ground::GetUIScreenSize() const {
  // The fight game has a "ui_root" too; the pop-ups appear below the player's.
  Engine::Node* root = StoryGameMgr::instance ? StoryGameMgr::instance->uiRoot.Get() : nullptr;
  if (!root) root = Engine::Scene::Find("ui_root");
  // With a size of zero, CommonBuildingUI's limits become 0 and its buttons stand in the middle.
  if (!root || !root->Rect()) return {};
  if (auto* canvas = root->Get<Engine::Canvas>()) canvas->FollowCamera();  // a new one has had no layout yet
  return root->Rect()->Size();
}

void SLG_Ground::OnCreated() {
  instance = this;
  // Buildings hold cells when they register, so the grid needs its size before they start.
  SLG_GameMgr::GetInstance()->SetWorldSize(GroundWidth, GroundHeight);
  ResetCameraData();
}

void SLG_Ground::ResetCameraData() const {
  const Engine::Camera* camera = Engine::Camera::Main();
  if (!camera) return;
  camera->GetNode().SetLocalPosition(StartPosition);
  camera->GetNode().SetLocalEuler(StartRotation);
}

void SLG_Ground::OnFrame() {
  // One degree a frame; with both keys held, Q wins.
  if (Engine::Input::IsHeld(Engine::Key('q'))) {
    SLG_GameMgr::GetInstance()->RotateCameraView(1);
  } else if (Engine::Input::IsHeld(Engine::Key('e'))) {
    SLG_GameMgr::GetInstance()->RotateCameraView(-1);
  }
}
