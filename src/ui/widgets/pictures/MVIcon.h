#pragma once

#include <string>
#include <string_view>

#include "engine/canvas/MeshEffect.h"
#include "engine/values/Callback.h"
#include "ui/root/windows/ILoadLateUpdate.h"
#include "ui/widgets/MissingPart.h"

namespace Engine {
class Asset;
class Image;
class Sprite;
}  // namespace Engine

// Shows an icon of the package "dyn_resource_icon" in the image on its node, by name.
//
// The icon is loaded after the frame's late updates, so of several names in one frame only the last costs anything.
// While it is missing, the default icon or a small placeholder stands in. The node is counted as a user of the icon
// that it shows, which is known by the sprite's name. While Const::ShowIconId is set, a long press on an icon tells its
// name, except in release builds.
class MVIcon final : public Engine::MeshEffect, public ILoadLateUpdate {
 public:
  using MissIconCallback = Engine::Callback<void(std::string iconName, std::string text, Engine::Node*)>;

  static constexpr float MaxLoadingSize = 32;  // of the placeholder

  static void Describe(Engine::TypeInfo<MVIcon>& type);
  // Called with (iconName, text, node) when somebody presses an icon for long while Const::ShowIconId is set, to show
  // its name to testers. There is one such function for all icons.
  static void SetMissIconCallback(MissIconCallback callback);

  // Shows the icon of that name when this frame's late updates are over. An empty name changes nothing; CleanIcon shows
  // none.
  void SetIconName(std::string_view icon_name, bool is_static = false, bool is_editor = false);
  // The icon that was asked for last.
  const std::string& IconName() const { return m_icon_name; }
  // The icon that is shown while the real one is loading or when it is missing.
  const std::string& DefaultIconName() const { return m_default_icon_name; }
  void SetDefaultIconName(std::string_view name) { m_default_icon_name = name; }

  // Loads and shows the icon of `IconName` now.
  void LoadIcon();
  void LoadNativeIcon();  // shows what stands in for the icon, without loading it
  void CleanIcon();       // shows nothing
  void SetLoadingStatus();
  void RemoveLoadingStatus();

  void OnLoadLateUpdate() override { LoadIcon(); }
  void ChangeMesh(Engine::MeshBuilder& builder) override;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  bool EnsureInit();  // false without an image
  bool ShowsWantedIcon() const;
  void ReleaseShownIcon();
  void Show(Engine::Sprite& sprite, std::string_view name);
  bool ShowStandIn();  // true when it is the default icon
  void LoadFinishCallBack(Engine::Asset* asset);
  void EnableDebugEvent();
  void DisableDebugEvent();
  void OnClickDebug(Engine::Node* node);

  std::string m_icon_name, m_default_icon_name;
  Engine::Ref<Engine::Image> m_image;
  Engine::Ref<Engine::Image> m_loadingIcon;  // a template that has one shows no placeholder
  bool m_hasInit = false, m_isLoading = false;
  Widgets::MissingPart m_missing;
};
