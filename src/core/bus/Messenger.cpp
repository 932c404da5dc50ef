/*
 * Delivers messages by a text key, in two ways. Listeners registered for exactly that key are
 * called first, and then the default route splits a key of the form "plugin:action" and hands the
 * action to that plugin's controller. Broadcast takes both ways, BroadcastWithReturn only the
 * second, since listeners give no answer. The listener lists and the permanent keys share one
 * state, and AddListener keeps each list to a single callback signature, on which the other
 * methods rely.
 */
#include "core/bus/Messenger.h"

#include <algorithm>

#include "base/runtime/Debuger.h"
#include "core/bus/MsgManager.h"
#include "core/bus/PluginManager.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "engine/scene/Routine.h"
#include "engine/values/Call.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"

using Engine::Table;
using Engine::Value;

namespace {

// Indexed by the variant index of a BusListener, so the order must be that of its alternatives.
constexpr const char* kKinds[] = {"Callback", "Callback<Table>", "Callback2<Value>", "Callback2<Value, Table>"};

struct State {
  // A list holds one kind of callback only, so its first element speaks for all.
  Engine::Dictionary<std::string, std::vector<BusListener>> eventTable;
  std::vector<std::string> permanentMessages;
};

State& GetState() {
  return Engine::FreshState<State>();
}

// Calls a snapshot of the listeners that match the message's kind; each may change the list.
template <class Listener, class... Arguments>
void CallListeners(std::string_view key, const Arguments&... arguments) {
  const std::vector<BusListener>* listeners = GetState().eventTable.Find(key);
  // The list can be empty while its key exists, so this is checked before front(). Listeners of
  // another kind are passed over silently.
  if (!listeners || listeners->empty() || !std::holds_alternative<Listener>(listeners->front())) return;
  // The copy keeps the loop valid when a listener adds or removes others. One that is removed
  // during the message is still called this time.
  for (const BusListener& listener : std::vector(*listeners)) {
    Engine::Guarded([&] { std::get<Listener>(listener)(arguments...); });
  }
}

Table With(std::string_view name, const Value& value, std::string_view action) {
  // Brackets are replaced in the action that is passed on, so "open[3]" arrives as "open_d_".
  Table table{{"action", Messenger::ReplaceBrackets(action, "_d_")}};
  if (!name.empty()) table.Set(name, value);
  return table;
}

// A window's controller runs a routine, unless a table comes and nobody waits for an answer: then every component of
// the window hears it.
void RunInWindow(Engine::Component& controller, std::string_view action, const Table& parameters, bool force,
                 bool wantsAnswer) {
  Engine::Node& window = controller.GetNode();
  if (!window.IsActive()) {
    // A new window arrives hidden, unless its controller has work to do there.
    const bool isHandled = !controller.Class().FindMethods("action_execute").empty();
    // A hidden window gets nothing unless forced. Even then "action_init" leaves it hidden if its
    // controller has no action_execute; any other forced action shows it.
    if (!force || (action == "action_init" && !isHandled)) return;
    window.SetActive(true);
  }
  if (parameters && !wantsAnswer) {
    // The table travels as "param" here but as "args" in the routine below, so a receiver must
    // read the name that belongs to its route.
    window.Send("action_execute", With("param", parameters, action));
  } else {
    controller.StartRoutine("action_execute", parameters ? With("args", parameters, action) : With("", {}, action));
  }
}

LuaReturn RunInSystem(const Engine::Record& system, std::string_view action, const Table& parameters) {
  // A system without a method of this name gives an empty result, not an error.
  if (system.type->FindMethods(action).empty()) return {};
  const Value argument = parameters ? Value(parameters) : Value();
  // One argument is passed in either case, a null value when there is no table.
  const std::vector<Value> results = Engine::CallMethod(*system.type, system.object.get(), action, {&argument, 1});
  // A method that returns nothing or null counts as not handled, as the default LuaReturn says.
  return results.empty() || results[0].IsNull() ? LuaReturn() : Engine::Conversion<LuaReturn>::From(results[0]);
}

void RunInScripts(const Engine::ScriptTable& table, std::string_view action, const Table& parameters) {
  const Value function = table.Get(action);
  const Value argument = parameters;
  // Without a table the function is called with no argument at all, unlike a system's method. A
  // missing entry is ignored.
  if (const auto* script = function.Find<Engine::ScriptFunction>()) script->Call({&argument, parameters ? 1u : 0u});
}

LuaReturn DefaultRoute(std::string_view key, const Table& parameters, bool wantsAnswer) {
  const std::vector<std::string_view> parts = Engine::Split(key, ":");
  // "Loading:action_init" gives the plugin "Loading" and the action "action_init". Keys with no
  // colon or with two have no default route and are for listeners only.
  if (parts.size() != 2) return {};
  const std::shared_ptr<Plugin> plugin = PluginManager::GetPlugin(parts[0]);
  // The comparison relies on the order of the type constants: only types from UI to SCENE have a
  // controller to route to here.
  if (!plugin || plugin->GetPluginType() < Plugin::UI || plugin->GetPluginType() > Plugin::SCENE) return {};

  const std::string action(parts[1]);
  const bool force = MsgManager::ForceGetController(key);
  const Value controller = plugin->GetController(force);
  // The kind of controller decides the call: a component of a window, a C++ object or a script
  // table. Only the C++ object can give an answer; the other two end in the empty result below.
  if (auto* component = dynamic_cast<Engine::Component*>(controller.AsObject())) {
    RunInWindow(*component, action, parameters, force, wantsAnswer);
  } else if (const auto* system = controller.Find<Engine::Record>()) {
    return RunInSystem(*system, action, parameters);
  } else if (const auto* table = controller.Find<Engine::ScriptTable>()) {
    RunInScripts(*table, action, parameters);
  }
  return {};
}

LuaReturn Deliver(std::string_view key, const Table& parameters, bool wantsAnswer) {
  LuaReturn answer;
  // An error thrown on the way skips the assignment, so the caller gets the empty answer and never
  // the exception.
  Engine::Guarded([&] { answer = DefaultRoute(key, parameters, wantsAnswer); });
  return answer;
}

}  // namespace

void Messenger::AddListener(std::string_view key, BusListener listener) {
  std::vector<BusListener>& listeners = GetState().eventTable[key];
  // Checked before the test for an empty callback, so even an empty one of the wrong kind throws.
  if (!listeners.empty() && listeners.front().index() != listener.index()) {
    throw ListenerException(
        Engine::Format("Attempting to add listener with inconsistent signature for event type {0}. Current listeners "
                       "have type {1} and "
                       "listener being added has type {2}",
                       key, kKinds[listeners.front().index()], kKinds[listener.index()]));
  }
  // An empty callback isn't stored, as calling it later would be pointless, but looking up the key
  // above may have left an empty list.
  if (!std::visit([](const auto& callback) { return callback.IsEmpty(); }, listener)) {
    listeners.push_back(std::move(listener));
  }
}

void Messenger::RemoveListener(std::string_view key, const BusListener& listener) {
  std::vector<BusListener>* listeners = GetState().eventTable.Find(key);
  if (!listeners) {
    // An unknown key is only logged, while an empty list or another kind of callback throws.
    return Debuger::LogError(Engine::Format(
        "Attempting to remove listener for type \"{0}\" but Messenger doesn't know about this event type.", key));
  }
  if (listeners->empty()) {
    throw ListenerException(
        Engine::Format("Attempting to remove listener with for event type \"{0}\" but current listener is null.", key));
  }
  if (listeners->front().index() != listener.index()) {
    throw ListenerException(Engine::Format(
        "Attempting to remove listener with inconsistent signature for event type {0}. Current listeners have type {1} "
        "and listener being removed has type {2}",
        key, kKinds[listeners->front().index()], kKinds[listener.index()]));
  }
  // Searches from the back, so of equal listeners the latest goes: removing a from a, b, a leaves
  // a, b. base() points one past the element found, hence std::prev. A listener that isn't in the
  // list is ignored.
  const auto last = std::find(listeners->rbegin(), listeners->rend(), listener);
  if (last != listeners->rend()) listeners->erase(std::prev(last.base()));
  // The key goes with its last listener, which also frees it for another kind of callback.
  // `listeners` is invalid from here on.
  if (listeners->empty()) GetState().eventTable.Remove(key);
}

bool Messenger::HasListener(std::string_view key, const BusListener& listener) {
  const std::vector<BusListener>* listeners = GetState().eventTable.Find(key);
  return listeners && std::ranges::find(*listeners, listener) != listeners->end();
}

void Messenger::Broadcast(std::string_view key, const Table& parameters) {
  // The presence of a table picks the kind: with one, listeners without parameters aren't called,
  // and the reverse. The Callback2 kinds are never called from here.
  if (parameters) {
    CallListeners<Engine::Callback<void(Table)>>(key, parameters);
  } else {
    CallListeners<Engine::Callback<void()>>(key);
  }
  Deliver(key, parameters, false);
}

LuaReturn Messenger::BroadcastWithReturn(std::string_view key, const Table& parameters) {
  return Deliver(key, parameters, true);
}

void Messenger::Cleanup() {
  State& state = GetState();
  for (const std::string& key : state.eventTable.Keys()) {
    // Permanent keys keep all their listeners; the marks themselves stay too.
    if (std::ranges::find(state.permanentMessages, key) == state.permanentMessages.end()) state.eventTable.Remove(key);
  }
}

void Messenger::MarkAsPermanent(std::string_view key) {
  // May be called before the key has a listener. Marking twice does no harm, as the list is only
  // searched.
  GetState().permanentMessages.emplace_back(key);
}

void Messenger::PrintEventTable() {
  Debuger::Log("\t\t\t=== MESSENGER PrintEventTable ===");
  for (const auto& [key, listeners] : GetState().eventTable) {
    Debuger::Log("\t\t\t" + key + "\t\t" + (listeners.empty() ? "" : kKinds[listeners.front().index()]));
  }
  Debuger::Log("\n");
}

std::string Messenger::ReplaceBrackets(std::string_view name, std::string_view by) {
  std::string text;
  for (;;) {
    const size_t open = name.find('[');
    // Looks for the closing bracket only behind the opening one, so a stray ']' before it stays in
    // the text.
    const size_t close = name.find(']', std::min(open, name.size()));
    // Ends when no complete pair is left, and appends the rest unchanged: "a[1" stays "a[1".
    if (close == name.npos) return text.append(name);
    // Each pair is replaced together with its content: "set[1][2]" with "_d_" becomes "set_d__d_".
    text.append(name.substr(0, open)).append(by);
    name.remove_prefix(close + 1);
  }
}
