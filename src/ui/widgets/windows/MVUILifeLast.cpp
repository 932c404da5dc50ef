/*
 * Gathers components for one call at the end of a frame. The pass empties the list, so whoever
 * wants the call in the next frame registers again, and whoever registers twice is called twice.
 */
#include "ui/widgets/windows/MVUILifeLast.h"

#include <algorithm>

#include "base/runtime/Debuger.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FrameLoop.h"
#include "engine/values/Error.h"
#include "ui/root/windows/ILoadLateUpdate.h"

void MVUILifeLast::AddLateUpdate(Component& object) {
  if (!dynamic_cast<ILoadLateUpdate*>(&object)) throw Engine::ArgumentError("The object is no ILoadLateUpdate.");
  if (m_lateUpdating) return Debuger::LogError("Exception: Add Load while LateUpdating");
  if (m_lateUpdateList.empty()) Engine::FrameLoop::NoteLateWork(*this);
  m_lateUpdateList.emplace_back(&object);
}

void MVUILifeLast::RemoveLateUpdate(Component& object) {
  if (m_lateUpdating) return;
  const auto found = std::ranges::find(m_lateUpdateList, &object, &Engine::Ref<Component>::Get);
  if (found != m_lateUpdateList.end()) m_lateUpdateList.erase(found);
}

void MVUILifeLast::OnLateFrame() {
  // While this is set, adding is refused with a logged error and removing is ignored, so the
  // loop's iterators stay valid.
  m_lateUpdating = true;
  for (Component* component : m_lateUpdateList) {
    if (component) Engine::Guarded([&] { dynamic_cast<ILoadLateUpdate&>(*component).OnLoadLateUpdate(); });
  }
  m_lateUpdateList.clear();
  m_lateUpdating = false;
}
