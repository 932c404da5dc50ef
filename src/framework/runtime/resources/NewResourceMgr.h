#pragma once

#include <deque>

#include "base/runtime/Singleton.h"
#include "framework/config/csv/CsvExWrapper.h"
#include "framework/runtime/resources/Resource.h"

namespace Engine {
class Manifest;
}  // namespace Engine

namespace MavoGame {

class DownLoadHelper;

// Keeps the fight game's resources by name and counts their users. Use it through ResourceFactory.
//
// New loads wait in one of two queues, so that bundles which must be downloaded first don't hold up those on the
// device; each queue has one load in flight. Update notifies one finished load, then answers the requests for resources
// that were there already: a callback never runs inside the call that asks. A resource without users is parked until
// its cache time is over. Callbacks may load and release; an error in one is logged.
class NewResourceMgr : public ServerSingleton<NewResourceMgr> {
 public:
  using Resources = RecordsByKey<Resource, std::string>;

  // With it, the dependencies of a resource are fetched into DPResourceMgr. Nothing in the game sets it.
  static inline Engine::Ref<Engine::Manifest> ABManifest;

  ~NewResourceMgr() override;
  void Init() override;
  void Update(float fTime, float fDTime) override;
  void Destroy() override;

  // Both count one more user. An unknown kind is logged, gives null and never calls back.
  std::shared_ptr<Resource> LoadResource(const std::shared_ptr<ResInfo>& info, ResourceCallback callback);
  std::shared_ptr<Resource> GetResource(std::string_view name);
  // Nothing for a resource that is not the live one of its name. Always false.
  bool UnLoadResource(std::shared_ptr<Resource> res, bool atOnce);

  bool HasResource(std::string_view name) const { return m_mapResource.Contains(name); }
  const Resources& LiveResources() const { return m_mapResource; }
  const Resources& ParkedResources() const { return m_mapUnLoad; }

  void OnDownLoadend(std::shared_ptr<Resource> res) { m_DelayNotifyDownLoaded.push_back(std::move(res)); }
  static std::shared_ptr<Resource> NewResource(std::shared_ptr<ResInfo> info);
  // Straight from the install pack, when there is one; the queues don't use this.
  bool DownloadGoogleResource(std::shared_ptr<Resource> res, ResourceCallback onLoaded);

 private:
  // Loads that wait for one helper. Only the first is looked at, and each update takes one step with it.
  struct LoadQueue {
    Engine::Ref<DownLoadHelper> helper;
    std::deque<std::shared_ptr<Resource>> waiting;

    void Step(NewResourceMgr& manager);
  };
  struct AsynResLoaded {
    ResourceCallback call;
    std::shared_ptr<Resource> res;
  };

  void NotifyOne();
  void DestroyExpired(float seconds);

  LoadQueue m_DelayQuestDownLoader, m_DelayHasDownloadLoad;
  std::deque<std::shared_ptr<Resource>> m_DelayNotifyDownLoaded;
  Resources m_mapResource, m_mapUnLoad;
  std::vector<AsynResLoaded> m_listResLoaded;
};

}  // namespace MavoGame
