/*
 * Passes what an advertisement is asked on to the adapter shared by its dynamic class, with a
 * shared pointer to itself, so a shared_ptr must own the advertisement before Load, Show or
 * IsLoaded is called.
 */
#include "services/ads/SingletonAdvertisement.h"

#include <mutex>
#include <typeinfo>

#include "engine/scene/FreshState.h"
#include "services/ads/SingletonAdvertisementAdapter.h"

void SingletonAdvertisement::Load() {
  SharedAdapter()->Load(Self());
}

void SingletonAdvertisement::Show() {
  mPerformed = true;
  SharedAdapter()->Show(Self());
}

bool SingletonAdvertisement::IsLoaded() {
  return SharedAdapter()->IsLoaded(Self());
}

void SingletonAdvertisement::OnForceDestroy() {
  SharedAdapter()->Remove(Self());
}

std::shared_ptr<SingletonAdvertisementAdapter> SingletonAdvertisement::SharedAdapter() {
  struct Adapters {
    std::mutex sLock;
    Engine::Dictionary<std::string, std::shared_ptr<SingletonAdvertisementAdapter>> sAdapterDictionary;
  };
  Adapters& adapters = Engine::FreshState<Adapters>();
  const std::scoped_lock lock(adapters.sLock);
  // The first call stores its new adapter through this reference. GetAdapter runs under the lock,
  // which is not recursive, so it must not ask for the shared adapter itself.
  std::shared_ptr<SingletonAdvertisementAdapter>& adapter = adapters.sAdapterDictionary[typeid(*this).name()];
  if (!adapter) adapter = GetAdapter();
  return adapter;
}

std::shared_ptr<SingletonAdvertisement> SingletonAdvertisement::Self() {
  return std::static_pointer_cast<SingletonAdvertisement>(shared_from_this());
}
