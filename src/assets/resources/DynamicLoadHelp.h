#pragma once

#include <string_view>

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// Moves ResMgr's requests on, once a frame: every fifth frame after the login it resumes those whose download has
// ended, every tenth it unloads the icons that were queued for that, and in each it steps the loads of all pools.
class DynamicLoadHelp final : public Engine::Component {
 public:
  static void Init();  // forgets all that waits

  // Runs the callback once the bundle of this name, without ".assetbundle", is downloaded. It starts no download.
  static void DownLoadPrefabPath(std::string_view pkg_name, std::string_view prefab_path,
                                 Engine::Callback<void()> func_callback);
  static void AddUnloadIcon(std::string_view icon_name);

  void OnFrame() override;

  static void Describe(Engine::TypeInfo<DynamicLoadHelp>& type);
};
