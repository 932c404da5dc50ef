#pragma once

#include <memory>

#include "base/runtime/Singleton.h"
#include "engine/scene/Ref.h"

namespace Engine {
class Bundle;
}  // namespace Engine

namespace MavoGame {

struct DPResource {
  Engine::Ref<Engine::Bundle> m_assertBundle;
  int32_t m_ref = 0;

  int32_t AddRef() { return ++m_ref; }
  int32_t SubRef() { return --m_ref; }
};

// Counts the users of the bundles that NewResourceMgr::ABManifest lists as dependencies, by their names in it.
class DPResourceMgr : public ServerSingleton<DPResourceMgr> {
 public:
  // With one user. When two loads fetched the same name at once, the second is counted and its copy closed.
  void Add(const std::string& name, Engine::Bundle* bundle);
  // The last user's release closes the bundle.
  void Remove(const std::string& name);
  std::shared_ptr<DPResource> GetResource(std::string_view name) const;

 private:
  Engine::Dictionary<std::string, std::shared_ptr<DPResource>> m_mapResource;
};

}  // namespace MavoGame
