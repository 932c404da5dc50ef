#pragma once

#include <span>
#include <string_view>

#include "engine/values/Callback.h"
#include "engine/values/PluggedIn.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Camera;
class Component;
class Node;
}  // namespace Engine

namespace MavoGame {

class BaseSingleton;
struct SceneRequest;

// The port from the fight client to its views, camera and screens (fightgame/view/). The plain form is a fight without
// them: it loads the scene, has no panels, and starts the first shot as soon as control begins.
class FightScreens : public Engine::PluggedIn<FightScreens> {
 public:
  virtual ~FightScreens() = default;

  // The rows "mtManager", "layout", "camera" and "BattleField" of GameClientMgr. Null leaves the row out.
  virtual BaseSingleton* CreateManager(std::string_view /*name*/, bool /*autoUpdate*/) { return nullptr; }

  // The scene view. The client takes the grids from SceneMgr when `loaded` runs.
  virtual void LoadScene(const SceneRequest& request, Engine::Callback<void()> loaded);
  virtual void ReleaseScene();
  virtual void SetBgm(bool play);

  // The flows of LayoutMgr. `loaded` hears how many of how many panels have been opened.
  virtual void OnLoadFristUI(Engine::Callback<void(int32_t, int32_t)> loaded) { loaded(0, 0); }
  virtual void OnStartGame();
  virtual void OnReload() {}

  // Panels; an index is a LogicModuleIndex.
  virtual void OpenPanel(int32_t /*index*/) {}
  virtual void ClosePanel(int32_t /*index*/) {}
  virtual void SetHeadPanelActive(bool /*active*/) {}
  virtual void SetSilderProcess(float /*process*/) {}  // a player's progress, on the loading bar
  virtual void SetRoomId(int32_t /*roomId*/) {}
  virtual void ShowResult() {}
  virtual void ReplaceFont(Engine::Node& /*node*/) {}

  // The battle controls.
  virtual bool IsAutoPlay() { return false; }
  virtual Engine::Vector3 GetSkillWorldPos(int32_t /*heroType*/) { return {}; }
  virtual void OnShowForceGuide() {}
  virtual void UseSkillByHero(int32_t /*heroType*/) {}

  // GUIMgr. The plain roots are the node "ui_root", or null without one.
  virtual Engine::Node* PanelRoot();
  virtual Engine::Node* TimelineRoot();
  virtual Engine::Vector2 GetUIPosByWorldPos(Engine::Vector3 position, Engine::Camera& camera);
  // The node's UIEventListener; the plain form uses a button.
  virtual void SetClickListener(Engine::Node& node, Engine::Callback<void()> onClick);

  // The loading screen: a UIPanelResInit on "panel_init", initialised, shown and hidden again.
  virtual Engine::Component* CreateLoadingPanel() { return nullptr; }
  virtual void SetLoadingText(std::string_view /*text*/) {}
  virtual void SetLoadingProgress(float /*progress*/) {}

  // CameraMgr. The overlay cameras are a cutscene's, of the type Timeline.
  virtual void SwitchCamera(bool /*isSLG*/) {}
  virtual void SetAudioListenerEnable(bool /*enable*/) {}
  virtual void AddOverlayCameras(std::span<Engine::Camera* const> /*cameras*/) {}
  virtual void RemoveOverlayCameras(std::span<Engine::Camera* const> /*cameras*/) {}
};

}  // namespace MavoGame
