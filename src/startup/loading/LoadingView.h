#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/json/JSONObject.h"
#include "engine/values/Callback.h"
#include "startup/windows/WindowBaseView.h"

namespace Engine {
class Asset;
class Image;
class KitPlayTween;
class Sprite;
}  // namespace Engine

// The loading screen: background, logo, a random tip and the progress bar. Each table from the controller says where
// the bar starts ("progress"), how fast it fills ("rate") and how far ("max_progress"). The bar never moves back.
class LoadingView final : public WindowBaseView {
 public:
  static inline float s_ProgressValue = 0;  // what the bar shows; the loading sequence waits for it

  void view_init(const Engine::Table& param) override;
  Engine::Routine view_open(Engine::Table param) override;
  Engine::Routine view_close(Engine::Table param) override;
  void view_check_progress(const Engine::Table& param);

  // Moves the bar on. The view calls it each frame.
  void SetProgress();
  void SetUpdateAssetInfo();  // the percentage of a download
  // Says in the percentage's place what the loading waits for, until it goes on.
  void ShowWait(const std::string& text);

  // The tips in the player's language, else in English: {"1": {"name": "..."}, ...}. Of several, the last is never
  // drawn.
  static JSONObject GetLoginLoadingJson();
  // One of the tips, or nil without any.
  static std::optional<std::string> GetRandomLoginLoadingDesc();

  void LoadProgressTrailEffect();
  // For the events of the window's animation.
  void PlayLogoEffect();
  // Shows the effect of the loading.
  void PlayLoadingEffect();
  // Gives the logo's effect its picture.
  void SetLogoTexture();
  // Loads a built-in asset over several frames; nil when there is none.
  Engine::Routine LoadFromResourcesFolder(std::string path, Engine::Callback<void(Engine::Asset*)> callback);

  void OnLateFrame() override { SetProgress(); }

  static void Describe(Engine::TypeInfo<LoadingView>& type);

 private:
  void ShowBackground(float aspect);
  void ShowLogo();
  Engine::Image* FindImage(std::string_view path);
  Engine::Node* MakeEffect(std::string_view path, const Engine::Asset* original, std::string_view parentPath);

  Engine::Table m_invoke_param = nullptr;
  double m_start_time = 0;  // when that table came
  std::string m_tip_label;
  Engine::Ref<Engine::Node> m_bar;
  Engine::Ref<Engine::Sprite> bg_obj_1, logo_obj;
  bool bg_has_init = false;
  Engine::Ref<Engine::KitPlayTween> play_tween;
  float _progressUpdateInterval = 0;
  Engine::Ref<Engine::Node> mTrailEffect, mLogoEffect, mLoadingEffect;
};
