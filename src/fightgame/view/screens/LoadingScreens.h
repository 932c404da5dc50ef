#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/values/Conversion.h"
#include "engine/values/Value.h"
#include "fightgame/view/panels/ScreenModule.h"

namespace Engine {
class Image;
class Slider;
class Text;
}  // namespace Engine

namespace MavoGame {

// Covers the whole entry into a fight with a title, a progress and a background of two pictures. It is no panel of
// LayoutMgr: it lives on the scene's node "panel_init", and Client keeps it.
class UIPanelResInit final : public UIBase {
 public:
  static constexpr int32_t kBackgroundOfMap = 1;

  // Both are null in a scene without that node.
  static UIPanelResInit* Create();  // initialised, shown once and hidden
  static UIPanelResInit* OfClient();

  void Init() override;
  void InitData() override;
  void UnInitData() override;

  void SetMapId(int32_t mapId) { curMapId = mapId; }  // for the next show
  // The map's row says how many pictures there are, also when their names come from SetNewBgParam.
  void SetBG(int32_t sceneId);
  void SetNewBgParam(int32_t index, std::string atlas_name, std::string left_sprite_name,
                     std::string right_sprite_name);
  void SetText(std::string_view value);
  void SetTitleText(std::string_view value);
  void SetProgress(float value);
  void OnExitFightGame(const Engine::Value& payload);  // releases the pictures

  static void Describe(Engine::TypeInfo<UIPanelResInit>& type);

  Engine::Ref<Engine::Text> m_text, m_title_text;
  Engine::Ref<Engine::Slider> m_slider;
  Engine::Ref<Engine::Image> BG1, BG2;
  int32_t m_bg_index = kBackgroundOfMap;  // 1: the map's row names the background; else SetNewBgParam does
  std::string m_atlas_name, m_left_sprite_name, m_right_sprite_name;
  int32_t curMapId = 0;

 private:
  void AtDestruction() override;
  void Listen();
  void HideBackground();
  Engine::Array<Engine::Ref<Engine::Image>> Backgrounds() const { return {BG1, BG2}; }
};

// A bar that glides towards the players' loading progress, and never back.
class UIPanelLoading final : public UIBase {
 public:
  void Init() override;
  void UnInitData() override;
  void OnFrame() override;

  void SetProSlider(float pro) { TargetProcess = pro; }
  void SetText(std::string_view text);  // until the next frame

  static void Describe(Engine::TypeInfo<UIPanelLoading>& type);

  Engine::Ref<Engine::Slider> m_sldprocess1;
  Engine::Ref<Engine::Text> processText;
  float CurProcess = 0, TargetProcess = 0;
};

// While it is shown and the fight has not begun, it reports the local hero's loading progress to all players.
class LoadingMoudle final : public ScreenModule<UIPanelLoading, eLM_PanelLoading> {
 public:
  void UpdateUI(float fTime, float fDTime) override;
  void HandelLoadingProcess();
  void SetSilderProcess(int32_t type, float process);
  void SetSliderText(std::string_view str);

  static void Describe(Engine::TypeInfo<LoadingMoudle>& type);

 private:
  static constexpr float kReportInterval = 0.1f, kCountdownStep = 0.032f;  // so every fourth update reports

  float m_loadedSendedTime = kReportInterval;
};

}  // namespace MavoGame
