/*
 * Runs the stored calls in order, working on a copy so that a called method may change the event's
 * list.
 */
#include "engine/controls/ControlEvent.h"

#include "engine/device/Guarded.h"
#include "engine/scene/Node.h"

namespace Engine {

void StoredCall::RunAll(std::vector<StoredCall> calls, const Value& argument) {
  for (const StoredCall& call : calls) {
    Guarded([&] {
      if (call.node) call.node->Send(call.method, argument, true);
    });
  }
}

}  // namespace Engine
