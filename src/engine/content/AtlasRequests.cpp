/*
 * Passes a request for an atlas to the one handler kept in FreshState, or answers at once with
 * null when none is set.
 */
#include "engine/content/AtlasRequests.h"

#include "engine/scene/FreshState.h"

namespace Engine {
namespace {

AtlasRequests::Handler& TheHandler() {
  struct Kept {
    AtlasRequests::Handler handler;
  };
  return FreshState<Kept>().handler;
}

}  // namespace

void AtlasRequests::SetHandler(Handler handler) {
  TheHandler() = std::move(handler);
}

void AtlasRequests::Ask(const std::string& name, const Deliver& deliver) {
  if (TheHandler()) {
    TheHandler()(name, deliver);
  } else {
    deliver(nullptr);
  }
}

}  // namespace Engine
