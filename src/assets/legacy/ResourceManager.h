#pragma once

#include <string_view>

#include "core/bus/Manager.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Asset;
class Bundle;
}  // namespace Engine

// The older loader: a cache of objects by resource path, from the bundles of package "ui" or from the built-in
// resources. Nothing leaves the cache before UnLoad or UnInit. The UI root still makes its windows through it.
class ResourceManager : public Manager {
 public:
  using AssetCallback = Engine::Callback<void(Engine::Asset*)>;

  static constexpr const char* m_pkg_name = "ui";
  static constexpr const char* m_atlas_path = "Atlas/";

  // Empties the cache and gets the downloads ready. Loads of what is on the device work without it.
  static void Init();
  static void UnInit();

  // Gives the asset at that path, and hands it to the callback at once, also null. Only a bundle that must be
  // downloaded first gives null now and calls back later.
  static Engine::Asset* Load(std::string_view path, AssetCallback func_callback = {});
  // A copy with the template's name and local placement; null when there is no template.
  static Engine::Node* LoadInstantiate(std::string_view path, Engine::Node* parent = nullptr);
  // Opens a bundle of a package; null when it isn't on the device.
  static Engine::Bundle* LoadAssetBundleFormLocal(std::string_view pkg_name, std::string_view asset_name);

  // Drops an asset with its bundle, whatever uses it. A built-in one goes only if CheckCanUnload allows it.
  static void UnLoad(std::string_view path);
  // Whether an object may leave the memory by itself: textures, sprites, sounds, texts and animation clips.
  static bool CheckCanUnload(Engine::Object* obj);

  // Shows the default icon when the wanted one is not at hand.
  static bool LoadIcon(Engine::Node* obj, std::string_view icon_name, std::string_view default_icon = {},
                       bool is_default = false);
  // Puts an effect under the parent, in place of an earlier one of its name.
  static bool LoadAnimation(Engine::Node* parent, std::string_view anim_path,
                            Engine::Callback<void()> func_callback = {});
  // Gives the kit sprites below the node the real atlas for each one whose name ends in "_ref".
  static void ProcessAssetAltas(Engine::Node* obj);
  // Has no effect.
  static void PlayMusic() {}

  static void Describe(Engine::TypeInfo<ResourceManager>& type);
};

// Resumes the loads of ResourceManager that wait for a download: every fifth frame, once the login is over.
class DynamicLoadPrefabHelp final : public Engine::Component {
 public:
  // Calls the function when the bundle of that path is on the device, but starts no download. All functions for a path
  // run, in order.
  static void DownLoadPrefabPath(std::string_view prefab_path, Engine::Callback<void()> func_callback,
                                 std::string_view pkg_name = ResourceManager::m_pkg_name);

  void OnFrame() override;

  static void Describe(Engine::TypeInfo<DynamicLoadPrefabHelp>& type);
};
