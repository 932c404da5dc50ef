#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/content/LoadRequest.h"

namespace Engine {

class AssetStore;
class ClassInfo;

// Built-in resources: the plain files of one folder, named by path without extension and without case: "UI/Foo/bar".
// A missing one is null, with nothing logged; a damaged one is null with an error in the log.
class Resources {
 public:
  static void Describe(TypeInfo<Resources>& type);
  static void SetFolder(const std::string& folder);

  template <class T = Asset>
  static T* Load(std::string_view path) {
    return static_cast<T*>(Load(path, ClassOf<T>()));
  }
  // The built-in asset at a path without extension, such as "UI/Sample/Card", or nil. `wanted` names a class when a
  // path has several assets.
  static Asset* Load(std::string_view path, const ClassInfo& wanted);
  // Loads a built-in asset in a later frame.
  static std::shared_ptr<LoadRequest> LoadLater(std::string_view path, const ClassInfo& wanted = ClassOf<Asset>());
  // A folder with all below it.
  static std::vector<Asset*> LoadAll(std::string_view folder, const ClassInfo& wanted = ClassOf<Asset>());
  // Destroys an asset, also for those who still use it.
  static void Unload(Asset* asset);

  // Has no effect: assets go when somebody unloads them.
  static void UnloadUnused();
  // Has no effect: assets go when somebody unloads them.
  static void ReclaimMemory();

  static AssetStore& Store();
};

}  // namespace Engine
