#include "engine/content/AtlasRequests.h"

#include "engine/scene/SceneControl.h"

namespace Engine {
namespace {

AtlasRequests::Handler g_handler;

}  // namespace

void AtlasRequests::SetHandler(Handler handler) {
  SceneControl::AtReset([] { g_handler = {}; });
  g_handler = std::move(handler);
}

void AtlasRequests::Ask(const std::string& name, const Deliver& deliver) {
  if (g_handler) {
    g_handler(name, deliver);
  } else {
    deliver(nullptr);
  }
}

}  // namespace Engine
