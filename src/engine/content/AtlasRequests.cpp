#include "engine/content/AtlasRequests.h"

#include "engine/scene/SceneControl.h"

namespace Engine {
namespace {

// Never freed: it may lead to scripts, which are gone when the program ends.
AtlasRequests::Handler& TheHandler() {
  static auto& handler = *new AtlasRequests::Handler;
  return handler;
}

}  // namespace

void AtlasRequests::SetHandler(Handler handler) {
  SceneControl::AtReset([] { TheHandler() = {}; });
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
