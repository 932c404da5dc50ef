/*
 * Implements the port FightScreens, so client code can use the screens and the camera without
 * including the headers of the view side. The class has no fields: each call finds its target
 * anew, and managers, panels or scenes may come and go between calls.
 */
#pragma once

#include "fightgame/client/FightScreens.h"

namespace MavoGame {

// The fight client's way to the views, the camera and the screens. It only forwards.
class ViewsOfClient : public FightScreens {
 public:
  BaseSingleton* CreateManager(std::string_view name, bool autoUpdate) override;

  // Replaces the current scene, if there is one; `loaded` is handed to the new scene.
  void LoadScene(const SceneRequest& request, Engine::Callback<void()> loaded) override;
  // May be called without a scene, and then does nothing.
  void ReleaseScene() override;
  void SetBgm(bool play) override;

  void SwitchCamera(bool isSLG) override;
  void SetAudioListenerEnable(bool enable) override;
  void AddOverlayCameras(std::span<Engine::Camera* const> cameras) override;
  void RemoveOverlayCameras(std::span<Engine::Camera* const> cameras) override;

  void OnLoadFristUI(Engine::Callback<void(int32_t, int32_t)> loaded) override;
  void OnStartGame() override;
  void OnReload() override;

  void OpenPanel(int32_t index) override;
  void ClosePanel(int32_t index) override;
  void SetHeadPanelActive(bool active) override;
  // Feeds the module of the loading panel, whereas SetLoadingProgress feeds the screen made by
  // CreateLoadingPanel.
  void SetSilderProcess(float process) override;
  void SetRoomId(int32_t roomId) override;
  void ShowResult() override;
  void ReplaceFont(Engine::Node& node) override;

  bool IsAutoPlay() override;
  Engine::Vector3 GetSkillWorldPos(int32_t heroType) override;
  void OnShowForceGuide() override;
  void UseSkillByHero(int32_t heroType) override;

  Engine::Node* PanelRoot() override;
  Engine::Node* TimelineRoot() override;
  Engine::Vector2 GetUIPosByWorldPos(Engine::Vector3 position, Engine::Camera& camera) override;
  void SetClickListener(Engine::Node& node, Engine::Callback<void()> onClick) override;

  Engine::Component* CreateLoadingPanel() override;
  void SetLoadingText(std::string_view text) override;
  void SetLoadingProgress(float progress) override;
};

}  // namespace MavoGame
