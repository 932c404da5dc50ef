#pragma once

#include <memory>
#include <vector>

#include "engine/controls/ControlEvent.h"
#include "engine/pointer/PointerHandlers.h"
#include "engine/pointer/PointerKind.h"
#include "engine/scene/Component.h"

namespace Engine {

// Forwards the pointer events of its node to listeners. It handles only the kinds that have a listener.
class EventTrigger final : public Component, public AnyKindHandler {
 public:
  struct Entry {
    PointerKind kind = PointerKind::Click;
    ControlEvent<PointerEvent*> event;
    static void Describe(TypeInfo<Entry>& type);
  };

  static void Describe(TypeInfo<EventTrigger>& type);

  std::vector<std::shared_ptr<Entry>> entries;

  bool Handles(PointerKind kind) const override;
  void OnPointerEvent(PointerKind kind, PointerEvent& event) override;
};

}  // namespace Engine
