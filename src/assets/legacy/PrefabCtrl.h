#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Asset;
}

// Makes copies of templates for the scripts, in the older style. A template comes from the package "asset_bundle" or
// from the built-in resources. Up to 60 stay pooled; one is evicted only when none of its copies is active, and takes
// all of them along. A parent whose template is still being downloaded gets a DynamicLoadPrefab.
class PrefabCtrl {
 public:
  using CopyCallback = Engine::Callback<void(Engine::Node*)>;
  using AssetCallback = Engine::Callback<void(Engine::Asset*)>;

  static constexpr const char* m_pkg_name = "asset_bundle";
  static inline int32_t m_object_pool_size = 60;

  static void Init();
  static void UnInit() {}

  // Puts a copy of a template under the parent and hands it to the callback. True when that is done now. False when the
  // parent waits for the download, but also when there is no such template, and then the callback never runs.
  static bool LoadPrefab(Engine::Node* trans_parent, std::string_view path, CopyCallback callback);
  // Calls off all that the parent waits for.
  static void StopLoadPrefab(Engine::Node* parent_root);
  // Hands the template itself to the callback, without pooling it. A path that was found nowhere is ignored from then
  // on.
  static void DownloadPrefab(std::string_view path, AssetCallback callback);

  // Whether no copy of the template is active.
  static bool CanRemovePrefab(const std::string& path, Engine::Asset* obj);
  // Destroys the template's copies. The pool calls it.
  static void RemovePrefab(const std::string& path, Engine::Asset* obj);

  static void Describe(Engine::TypeInfo<PrefabCtrl>& type);
};

// Waits on a parent for the download of a template, goes on with the load, and removes itself.
class DynamicLoadPrefab final : public Engine::Component {
 public:
  // Waits for the template, and then puts a copy under its node.
  void SetPrefab(std::string_view prefab_path, PrefabCtrl::CopyCallback callback);
  // Waits for the template, and then hands it to the callback.
  void LoadResource(std::string_view prefab_path, PrefabCtrl::AssetCallback callback);
  // Ends the wait of SetPrefab if the template has come. It is called ten times a second.
  void CheckLoadPrefab();
  // Ends the wait of LoadResource if the template has come. It is called ten times a second.
  void CheckLoadResource();
  // Gives the waiting up.
  void StopSetPrefab() { CancelCalls(); }

  std::string m_prefab_path;
  std::string m_prefab_name;  // that with "%" for "/"
  PrefabCtrl::CopyCallback m_callback;
  PrefabCtrl::AssetCallback m_resource_callback;

  static void Describe(Engine::TypeInfo<DynamicLoadPrefab>& type);

 private:
  void Poll(std::string_view path, std::string_view check);
  bool HasArrived() const;
};
