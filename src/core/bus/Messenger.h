#pragma once

#include <string>
#include <string_view>
#include <variant>

#include "core/bus/LuaReturn.h"
#include "core/bus/Manager.h"
#include "engine/values/Callback.h"
#include "engine/values/Error.h"

// A function of C++ that listens to a key of the bus. All listeners of one key are of one kind: those that take a table
// hear only messages with one, the others only messages without. Those with a result are kept but never called.
using BusListener = std::variant<Engine::Callback<void()>, Engine::Callback<void(Engine::Table)>,
                                 Engine::Callback<Engine::Value()>, Engine::Callback<Engine::Value(Engine::Table)>>;

// The last stage of the bus: the listeners written in C++, and the dispatch to the plugin that a key names. Use
// MsgManager, which asks the scripts first.
class Messenger : public Manager {
 public:
  struct ListenerException : Engine::Error {
    explicit ListenerException(std::string message) : Error("ListenerException", std::move(message)) {}
  };

  // Throw ListenerException for a listener of another kind than the key has.
  static void AddListener(std::string_view key, BusListener listener);
  static void RemoveListener(std::string_view key, const BusListener& listener);
  static bool HasListener(std::string_view key, const BusListener& listener);

  // To the listeners, then to the plugin. With Table(nullptr) it is a message without a table.
  static void Broadcast(std::string_view key, const Engine::Table& parameters = nullptr);
  static LuaReturn BroadcastWithReturn(std::string_view key, const Engine::Table& parameters = nullptr);

  static void Cleanup();  // all listeners but those of permanent keys
  static void MarkAsPermanent(std::string_view key);
  static void PrintEventTable();

  // Replaces the indices in a name: with "_d_", "action_item[3]" gives "action_item_d_".
  static std::string ReplaceBrackets(std::string_view name, std::string_view by);

  static void Describe(Engine::TypeInfo<Messenger>& type);
};
