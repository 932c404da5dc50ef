/*
 * Passes a pointer event to the entries of its kind, skipping empty ones.
 */
#include "engine/controls/EventTrigger.h"

#include <algorithm>

namespace Engine {

bool EventTrigger::Handles(PointerKind kind) const {
  return std::ranges::any_of(entries, [&](const std::shared_ptr<Entry>& entry) {
    return entry && entry->kind == kind && entry->event.HasCalls();
  });
}

void EventTrigger::OnPointerEvent(PointerKind kind, PointerEvent& event) {
  // The copy keeps the entries alive while listeners add or remove some.
  for (const std::shared_ptr<Entry>& entry : std::vector(entries)) {
    if (entry && entry->kind == kind) entry->event(&event);
  }
}

}  // namespace Engine
