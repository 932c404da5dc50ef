#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/scene/Node.h"
#include "engine/values/Value.h"

namespace UiRoot {

// In what the senders of UI events differ on their way up.
struct RouteOptions {
  bool stopsAtMsgPlugin = false;  // at a UIMsgPlugin too, not only at a window or scene
  bool logsRepeatedKey = false;   // a form field that replaces an earlier entry is an error line
  bool writesRecord = true;       // "click_button:" with the path, for the behaviour log and crash reports
  bool readsForms = true;         // without them there is no table of parameters at all
};

// Where an event of a node goes, and with what.
//
//   if (const auto route = FindEventRoute(GetNode(), {.logsRepeatedKey = true})) {
//     MsgManager::Broadcast(route->Key("action_press_" + GetNode().Name()), route->parameters);
//   }
struct EventRoute {
  enum class Stop { Window, Scene, MsgPlugin };

  Stop stop = Stop::Window;
  Engine::Ref<Engine::Node> stopNode;
  std::string plugin;
  // "button" with the node, and the fields of all forms on the way. Of two with one key, the outer form's counts.
  Engine::Table parameters = nullptr;

  std::string Key(std::string_view action) const;          // "Bag:action_[3]item"
  std::string StrippedKey(std::string_view action) const;  // "Bag:action_item", as script callbacks get it
};

// Walks from the node itself up to its window or scene. Without one it logs "uiwindow not exist!" and gives nothing.
// The entries of `extra` follow "button" in the parameters, before the forms' fields.
std::optional<EventRoute> FindEventRoute(Engine::Node& node, RouteOptions options = {},
                                         const Engine::Table& extra = nullptr);

}  // namespace UiRoot
