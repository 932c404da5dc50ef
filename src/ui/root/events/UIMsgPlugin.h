#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfoFwd.h"
#include "ui/root/paths/Rows.h"

// Sends the clicks on and below its node to another plugin than that of the window around it, but not those of an
// OnClickHandle.
class UIMsgPlugin : public Engine::Component {
 public:
  std::string mPluginName;

  static void Describe(Engine::TypeInfo<UIMsgPlugin>& type);
};

namespace UiRoot {

inline void RouteToPlugin(Engine::Node& node, std::string_view plugin) {
  node.GetOrAdd<UIMsgPlugin>()->mPluginName = plugin;
}

}  // namespace UiRoot

namespace MVUINew {

// Sends the clicks on and below the node to that plugin instead of the one whose window it is.
inline constexpr At<UiRoot::RouteToPlugin, "SetUIMsgPlugin: trans is null, path = {path}"> SetUIMsgPlugin;

}  // namespace MVUINew
