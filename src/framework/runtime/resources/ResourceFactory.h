#pragma once

#include "base/runtime/Singleton.h"
#include "framework/runtime/resources/Resource.h"

namespace MavoGame {

// Where everybody loads and releases the fight game's resources:
//
//   m_res = ResourceFactory::Instance()->LoadResource(id, [](std::shared_ptr<Resource> res) { ... });
//   ResourceFactory::Instance()->UnLoadResource(m_res);
//
// A load that returns a resource calls back in a later update, also when it fails, and wants one release. An id or name
// that the resource list lacks returns null and calls back with null inside the call. Id 0 and an unknown kind return
// null and never call back.
class ResourceFactory : public ServerSingleton<ResourceFactory> {
 public:
  // Loads the resource of that id, and calls the function in a later update, also when that fails. Give it back with
  // UnLoadResource. When there is no such id, the function gets nil at once, and nil comes back; for id 0 it isn't
  // called.
  std::shared_ptr<Resource> LoadResource(int32_t resID, ResourceCallback callback);
  // Loads the resource of that name, and calls the function in a later update, also when that fails. Give it back with
  // UnLoadResource. When there is no such name, the function gets nil at once, and nil comes back.
  std::shared_ptr<Resource> LoadResource(std::string_view strResName, ResourceCallback callback);
  std::shared_ptr<Resource> LoadResource(std::shared_ptr<ResInfo> info, ResourceCallback callback);
  // Without atOnce the last release keeps the resource for its cache time. Null is ignored.
  void UnLoadResource(std::shared_ptr<Resource> res, bool atOnce = false);

  // Has no effect: resources go when somebody releases them.
  void GC();
  void Destroy() override { GC(); }

  // For the developer panel: the live resources with their counts.
  std::string GetLoadResource() const;
  // For the developer panel: the resources that nobody uses and that are kept for their cache time.
  std::string GetUnLoadResource() const;

  static void Describe(Engine::TypeInfo<ResourceFactory>& type);
};

}  // namespace MavoGame
