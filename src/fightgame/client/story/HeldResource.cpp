/*
 * Each load gets a Request of its own, which its callback holds only weakly, so releasing or
 * replacing the load silences a late answer.
 */
#include "fightgame/client/story/HeldResource.h"

#include "framework/runtime/resources/ResourceFactory.h"

namespace MavoGame {

void HeldResource::Load(int32_t resId, std::function<void()> onEnded) {
  Release();
  m_load = std::make_shared<Request>();
  const std::weak_ptr<Request> weak = m_load;
  const auto end = [weak, onEnded](const std::shared_ptr<Resource>&) {
    const std::shared_ptr<Request> load = weak.lock();
    // Marked as ended before the call, so a second answer, such as the one given below for a null
    // resource, does nothing.
    if (load && !std::exchange(load->hasEnded, true)) onEnded();
  };
  const std::shared_ptr<Resource> resource = ResourceFactory::Required().LoadResource(resId, end);
  // The factory never answers some of the loads that it refuses.
  if (!resource) return end(nullptr);
  m_load->resource = resource;
}

void HeldResource::Release() {
  if (m_load) ResourceFactory::Required().UnLoadResource(std::exchange(m_load, nullptr)->resource);
}

Engine::Node* HeldResource::Instantiate(Engine::Node* parent) const {
  return m_load && m_load->resource ? m_load->resource->InstantiateGameObject(parent) : nullptr;
}

}  // namespace MavoGame
