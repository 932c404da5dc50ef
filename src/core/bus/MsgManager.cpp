/*
 * Carries a message through the script functions of its key, its linked keys and then Messenger.
 * Send and Ask are the two walks: both recurse into the links, but after a stop Send still follows
 * them, while Ask doesn't. The script functions, links and force flags share one HandlerState,
 * which is fetched anew at each use because a called function may change the lists during a walk.
 * Listeners written in C++ aren't kept here but passed on to Messenger.
 */
#include "core/bus/MsgManager.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "base/runtime/Debuger.h"
#include "core/bus/Messenger.h"
#include "core/json/SecretMask.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FreshState.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Text.h"

using Engine::ScriptFunction;
using Engine::Table;
using Engine::Value;

namespace {

template <class Item>
using ListsByKey = Engine::Dictionary<std::string, std::vector<Item>>;

// Handlers and links are called in the order in which they were added. The flags in `forces`
// belong to the linked key, not to the key that leads to it, so the latest link to a key decides
// for all links to it.
struct HandlerState {
  ListsByKey<ScriptFunction> handlers;
  ListsByKey<std::string> links;
  Engine::Dictionary<std::string, bool> forces;
  Engine::Callback<void(std::string, std::string)> toScripts;
};

HandlerState& GetHandlerState() {
  return Engine::FreshState<HandlerState>();
}

// Listeners may change the lists, so each step reads them anew.
template <class Item>
std::optional<Item> ItemAt(const ListsByKey<Item>& lists, std::string_view key, size_t index) {
  // The item is copied out, so it stays valid when the call it is used for changes the list. An
  // unknown key and an index past the end both give nullopt, which ends the callers' loops.
  const std::vector<Item>* list = lists.Find(key);
  return list && index < list->size() ? std::optional((*list)[index]) : std::nullopt;
}

// Removes the first equal item from the key's list; a miss is logged with the given words.
template <class Item>
void RemoveItem(ListsByKey<Item>& lists, std::string_view key, const Item& item, std::string_view keyMisses,
                std::string_view itemMisses) {
  std::vector<Item>* list = lists.Find(key);
  if (!list) return Debuger::LogError(std::string(keyMisses).append(key));
  const auto found = std::ranges::find(*list, item);
  if (found == list->end()) return Debuger::LogError(std::string(itemMisses).append(key));
  // Only one entry goes, so an item added twice remains once. The key keeps its list even when
  // that is now empty; a further removal then logs the item as missing, not the key.
  list->erase(found);
}

// Reads up to three results by position: handled, stop, value. A missing flag, or one that gives
// no bool, counts as false, so a function that returns just true handles the message without
// stopping it.
LuaReturn CallHandler(const ScriptFunction& function, const Table& parameters) {
  LuaReturn answer;
  Engine::Guarded([&] {
    const Value argument = parameters;
    // For a null table the length is 0, and the function gets no argument at all.
    const std::vector<Value> results = function.Call({&argument, parameters ? 1u : 0u});
    if (results.size() > 0) answer.m_is_handled = results[0].AsBool().value_or(false);
    if (results.size() > 1) answer.m_is_cut = results[1].AsBool().value_or(false);
    if (results.size() > 2) answer.m_ret = results[2];
  });
  return answer;
}

// Each answer replaces the one before, so the result is that of the function that handled the
// message or, if none did, of the last one called.
LuaReturn AskHandlers(std::string_view key, const Table& parameters) {
  LuaReturn answer;
  for (size_t i = 0; !answer.m_is_handled; ++i) {
    const std::optional<ScriptFunction> handler = ItemAt(GetHandlerState().handlers, key, i);
    if (!handler) break;
    answer = CallHandler(*handler, parameters);
  }
  return answer;
}

// Unless a function of the key itself handled the message, its answer is dropped and that of the
// fallback key counts.
LuaReturn AskScripts(std::string_view key, const Table& parameters) {
  const LuaReturn answer = AskHandlers(key, parameters);
  return answer.m_is_handled ? answer : AskHandlers(std::string(key) + ":DEFAULT", parameters);
}

// The keys that a message has passed through links. Links may form a cycle; the message goes round once.
struct Way {
  // A view of a string that the caller holds, as `before` points to the caller's Way. Both are
  // valid only during the recursive call.
  std::string_view key;
  const Way* before = nullptr;

  // Checks the path, not all keys visited: if A links to B and C, and both link to D, D gets the
  // message twice. If A links to B and B to A, it ends at B.
  bool Leads(std::string_view other) const { return key == other || (before && before->Leads(other)); }
};

template <class Follow>
void FollowLinks(const Way& way, const Follow& follow) {
  for (size_t i = 0;; ++i) {
    const std::optional<std::string> linked = ItemAt(GetHandlerState().links, way.key, i);
    if (!linked) return;
    if (!way.Leads(*linked)) follow(Way{*linked, &way});
  }
}

// Goes depth first: with "Shop:buy" linked to "Log:add", the scripts of both run in that order,
// then Messenger gets "Log:add", and "Shop:buy" last. A stop holds only for the key whose scripts
// said it.
bool Send(const Way& way, const Table& parameters) {
  const bool isCut = AskScripts(way.key, parameters).m_is_cut;
  FollowLinks(way, [&](const Way& next) { Send(next, parameters); });
  if (!isCut) Messenger::Broadcast(way.key, parameters);
  return isCut;
}

// Each linked answer replaces the current one, so the last link followed decides. If that says
// stop, its answer is returned and Messenger isn't asked for this key; otherwise the result is
// Messenger's.
LuaReturn Ask(const Way& way, const Table& parameters) {
  LuaReturn answer = AskScripts(way.key, parameters);
  if (!answer.m_is_cut) FollowLinks(way, [&](const Way& next) { answer = Ask(next, parameters); });
  return answer.m_is_cut ? answer : Messenger::BroadcastWithReturn(way.key, parameters);
}

// The exact type of a value as the keys of a checked table name it.
std::string_view TypeName(const Value& value) {
  if (const auto* record = value.Find<Engine::Record>()) return record->type->FullName();
  if (const Engine::Object* object = value.AsObject()) return object->Class().FullName();
  return value.KindName();
}

}  // namespace

bool MsgManager::Broadcast(std::string_view key, const Table& parameters) {
  return Send({key}, parameters);
}

LuaReturn MsgManager::BroadcastWithReturn(std::string_view key, const Table& parameters) {
  return Ask({key}, parameters);
}

void MsgManager::BroadcastToLua(std::string_view key, std::string_view parameters) {
  try {
    GetHandlerState().toScripts(std::string(key), std::string(parameters));
  } catch (const std::exception&) {
    // Senders that notify the scripts don't care whether the scripts fail.
  }
}

void MsgManager::SetMsgToLuaCbk(Engine::Callback<void(std::string, std::string)> callback) {
  GetHandlerState().toScripts = std::move(callback);
}

// Script functions and links all go, whereas Messenger::Cleanup spares the listeners of permanent
// keys.
void MsgManager::UnInit() {
  GetHandlerState().handlers.Clear();
  GetHandlerState().links.Clear();
  Messenger::Cleanup();
  GetHandlerState().toScripts = {};
}

void MsgManager::AddListener(std::string_view key, Listener listener) {
  Messenger::AddListener(key, std::move(listener));
}
void MsgManager::AddListener(std::string_view key, TableListener listener) {
  Messenger::AddListener(key, std::move(listener));
}
void MsgManager::RemoveListener(std::string_view key, const Listener& listener) {
  Messenger::RemoveListener(key, listener);
}
void MsgManager::RemoveListener(std::string_view key, const TableListener& listener) {
  Messenger::RemoveListener(key, listener);
}

void MsgManager::AddListener(std::string_view key, std::string_view linkedKey, bool force) {
  if (key.empty()) return;
  if (linkedKey.empty()) return Debuger::LogError("[Register Plugin:Action null.] key = " + std::string(key));
  GetHandlerState().forces.Set(std::string(linkedKey), force);
  // Duplicates aren't checked: the same link added twice sends the message to the linked key
  // twice.
  GetHandlerState().links[key].emplace_back(linkedKey);
}

void MsgManager::RemoveListener(std::string_view key, std::string_view linkedKey) {
  if (key.empty() || linkedKey.empty()) return Debuger::LogError("RemoveListener param error. ");
  RemoveItem(GetHandlerState().links, key, std::string(linkedKey),
             "[RemoveListener key not exist]: ", "[RemoveListener Plugin:Action not exist]: ");
}

// A key without an entry gives true; only a link registered with false turns it off.
bool MsgManager::ForceGetController(std::string_view key) {
  const bool* force = GetHandlerState().forces.Find(key);
  return !force || *force;
}

void MsgManager::AddScriptListener(std::string_view key, const Value& function) {
  if (key.empty()) return;
  if (function.IsNull()) {
    Debuger::LogError("## Register LuaFunction null. ## key = " + std::string(key));
  } else if (const auto* script = function.Find<ScriptFunction>()) {
    // A function added twice is called twice, unless its first call handles the message.
    GetHandlerState().handlers[key].push_back(*script);
  } else {
    Debuger::LogError("[Register LuaFunction type error.] key = " + std::string(key) +
                      "  type = " + std::string(TypeName(function)));
  }
}

void MsgManager::LuaRemoveListener(std::string_view key, const Value& function) {
  if (key.empty() || function.IsNull()) return Debuger::LogError("RemoveListener param error. ");
  const auto* script = function.Find<ScriptFunction>();
  // A value that isn't a function is searched for as an empty ScriptFunction, so it takes the same
  // path as any other.
  RemoveItem(GetHandlerState().handlers, key, script ? *script : ScriptFunction(),
             "RemoveListener key not exist: ", "RemoveListener LuaFunction not exist: ");
}

LuaReturn MsgManager::LuaBroadcast(std::string_view key, const Engine::ScriptTable& parameters) {
  if (parameters.IsEmpty()) return BroadcastWithReturn(key);
  Table table;
  for (const auto& [name, value] : parameters.Entries()) {
    const std::string text = value.Text();
    // Only under a string name does "#null#" become null; in entries with other names it stays a
    // text.
    const bool isNull = name.Is<std::string>() && text == "#null#";
    table.Set(name.Text(), isNull ? Value() : value);
    Debuger::LogError(name.Text() + ": " + (isNull ? "null" : MaskSecrets(name.Text(), text)));
  }
  return BroadcastWithReturn(key, table);
}

// The name "count:Int64" splits into "count" and "Int64", and the second part must equal the type
// name exactly. Null fails for every type, parts after the second are ignored, and a table without
// entries passes.
bool MsgManager::CheckParam(const Table& parameters) {
  for (const auto& [name, value] : parameters.Items()) {
    const std::vector<std::string_view> parts = Engine::Split(name, ":");
    if (parts.size() < 2) {
      Debuger::LogError("[CheckParam]: param name err.");
      return false;
    }
    if (value.IsNull() || parts[1] != TypeName(value)) {
      Debuger::LogError("[CheckParam]: param value err.");
      return false;
    }
  }
  return true;
}
