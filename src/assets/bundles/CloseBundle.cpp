/*
 * Closes bundles so that listeners of the unload event are told before the bundle goes, also for
 * loads that finish after their owner has gone.
 */
#include "assets/bundles/CloseBundle.h"

#include "assets/files/AssetNames.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "engine/content/Bundle.h"
#include "engine/content/LoadRequest.h"
#include "engine/device/Guarded.h"
#include "engine/device/Work.h"
#include "engine/values/Value.h"

namespace Assets {

void CloseBundle(Engine::Bundle* bundle, BundleAssets assets) {
  if (!bundle) return;
  const Engine::Ref<Engine::Bundle> closing = bundle;  // a listener may be faster
  Engine::Guarded([&] {
    MavoGame::FG_EventSystemMgr::Instance()->DispatchEvent(MavoGame::FG_GameEvent::AssetBundle_Unload, bundle);
  });
  if (closing) closing->Unload(assets == BundleAssets::Unload);
}

void CloseWhenLoaded(std::shared_ptr<Engine::LoadRequest> request) {
  // Posts itself again until the request is done; the captured pointer keeps the request alive
  // meanwhile. A null request, or one without a bundle, ends in CloseBundle with null.
  if (request && !request->IsDone()) return Engine::Post([request] { CloseWhenLoaded(request); });
  CloseBundle(BundleOf(request.get()), BundleAssets::Unload);
}

Engine::Bundle* BundleOf(const Engine::LoadRequest* request) {
  return request ? dynamic_cast<Engine::Bundle*>(request->Result()) : nullptr;
}

Engine::Asset* LoadMainAsset(Engine::Bundle& bundle) {
  return bundle.Load(AfterLast(bundle.Name(), '%'));
}

}  // namespace Assets
