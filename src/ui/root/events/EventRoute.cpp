/*
 * Finds where an event goes by walking from its node upward until a window, a scene or, if asked
 * for, a UIMsgPlugin ends the walk. On the way the fields of each form are copied into the one
 * table of parameters, where a later entry replaces an earlier one with the same key. The plugin
 * name found at the stop is what Key combines with an action.
 */
#include "ui/root/events/EventRoute.h"

#include "base/runtime/Debuger.h"
#include "core/bus/Messenger.h"
#include "core/bus/MsgHelper.h"
#include "core/files/CrashSink.h"
#include "core/json/SecretMask.h"
#include "core/scene/ComponentSearch.h"
#include "core/settings/Const.h"
#include "engine/scene/ReusableList.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Text.h"
#include "telemetry/LogManager.h"
#include "ui/root/events/Form.h"
#include "ui/root/events/UIMsgPlugin.h"
#include "ui/root/paths/Owners.h"

using Engine::Node;

namespace UiRoot {
namespace {

void ReadForm(const Node& form, const Engine::Table& parameters, bool logsRepeatedKey) {
  Engine::ReusableList<FormParam> fields;
  GetAllWidget(&form, *fields);
  for (const FormParam* field : fields) {
    const std::string key = field->ParamKey(), value = field->ParamValue();
    // Remove stands first in the condition because it has to run whether or not the repeat is
    // logged.
    if (parameters.Remove(key) && logsRepeatedKey) Debuger::LogError("[FormParam exist].");
    // The log gets the value through MaskSecrets, the table gets it as it is.
    Debuger::LogWarning(key + ", " + MaskSecrets(key, value));
    parameters.Set(key, value);
  }
}

// Fills in the stop and the plugin when the walk ends at this node.
bool StopsAt(Node& node, bool stopsAtMsgPlugin, EventRoute& route) {
  // The marker is asked first, so on a window's own node it wins over the window's name.
  if (const auto* marker = stopsAtMsgPlugin ? node.Get<UIMsgPlugin>() : nullptr) {
    route.stop = EventRoute::Stop::MsgPlugin;
    route.plugin = marker->mPluginName;
  } else if (node.Name().ends_with(kWindowEnding)) {
    route.stop = EventRoute::Stop::Window;
    route.plugin = Engine::Replace(node.Name(), kWindowEnding, "");
  } else if (node.Name().ends_with(kSceneEnding)) {
    route.stop = EventRoute::Stop::Scene;
    route.plugin = Engine::Replace(node.Name(), kSceneEnding, "");
  } else {
    return false;
  }
  route.stopNode = &node;
  return true;
}

// `top` must be the button or a node above it, or the loop runs past the root. A button "ok" in
// "panel" in the top node "Bag" gives "Bag/panel/ok"; a button that is the top itself gives just
// its name.
void RecordClick(const Node& button, const Node& top) {
  std::string path = button.Name();
  for (const Node* node = &button; node != &top;) {
    node = node->Parent();
    path.insert(0, node->Name() + "/");
  }
  const std::string text = "click_button:" + path;
  LogManager::CBLog(CB_LOG_TYPE::OTHER, text);
  CrashSink::Current().PrintLog(text);
}

}  // namespace

std::string EventRoute::Key(std::string_view action) const {
  return MsgHelper::Action(plugin, action);
}

std::string EventRoute::StrippedKey(std::string_view action) const {
  return Messenger::ReplaceBrackets(Key(action), "");
}

std::optional<EventRoute> FindEventRoute(Node& node, RouteOptions options, const Engine::Table& extra) {
  EventRoute route;
  // Without readsForms the table stays null and `extra` is ignored. An entry of `extra` named
  // "button" replaces the node.
  if (options.readsForms) route.parameters = {{"button", &node}};
  if (options.readsForms && extra) {
    for (const auto& [key, value] : extra.Items()) route.parameters.Set(key, value);
  }
  for (Node* above = &node; above; above = above->Parent()) {
    // Read before the stop is checked, so a form on the window's own node still counts.
    if (options.readsForms && above->Get<Form>()) ReadForm(*above, route.parameters, options.logsRepeatedKey);
    if (!StopsAt(*above, options.stopsAtMsgPlugin, route)) continue;
    if (options.writesRecord && Const::INIT_REQUEST_OVER) RecordClick(node, *above);
    return route;
  }
  Debuger::LogError("uiwindow not exist!");
  return std::nullopt;
}

}  // namespace UiRoot
