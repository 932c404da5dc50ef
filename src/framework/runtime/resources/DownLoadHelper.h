#pragma once

#include "engine/scene/Routine.h"
#include "framework/runtime/resources/Resource.h"

namespace MavoGame {

// Carries out one load at a time for NewResourceMgr, as a routine: it waits until the content update has the bundle on
// the device, fetches the manifest's dependencies, and gets the bundle from DPResMgr or, with UseLocalAB, by a direct
// request. A resource that is destroyed meanwhile ends every wait, and what came for it is given back.
class DownLoadHelper final : public Engine::Component {
 public:
  // `loaded` is called once the resource is loaded or has failed, and not for a destroyed one.
  void InitNewDownLoad(std::shared_ptr<Resource> res, ResourceCallback loaded);
  bool IsBusy() const { return m_load.IsRunning(); }

  // Whether the content update has yet to fetch the bundle.
  static bool CheckResNeedDownload(const Resource& res, bool& has_asset_info);

  static void Describe(Engine::TypeInfo<DownLoadHelper>& type);

 private:
  Engine::RoutineHandle m_load;
};

}  // namespace MavoGame
