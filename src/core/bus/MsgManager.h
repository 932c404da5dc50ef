#pragma once

#include <string>
#include <string_view>
#include <type_traits>

#include "core/bus/LuaReturn.h"
#include "core/bus/MsgHelper.h"
#include "engine/values/Callback.h"

// The message bus between scripts, systems and windows. A message is a key, "Shop:buy", with or without a table of
// parameters. It goes, in this order,
//
//   to the script functions of the key, until one says that it has handled it, else to those of "Shop:buy:DEFAULT",
//   to the keys that are linked to it, as messages of their own,
//   unless a script function said stop: to the listeners written in C++, then to the plugin "Shop", whose window,
//   object or script table runs its action "buy".
//
// An error in one of them is logged, and the message goes on. Main thread only.
class MsgManager {
 public:
  using Listener = Engine::Callback<void()>;
  using TableListener = Engine::Callback<void(Engine::Table)>;

  // Sends a message to the scripts, the program and the plugin of its key, such as "Shop:buy". True when a script's
  // function said stop. An error in a listener is logged.
  static bool Broadcast(std::string_view key, const Engine::Table& parameters = nullptr);
  // Sends a message and returns what a script's function gave back. Such a value comes only from one that also said
  // stop. The program's listeners don't hear it.
  static LuaReturn BroadcastWithReturn(std::string_view key, const Engine::Table& parameters = nullptr);
  // Calls the function of SetMsgToLuaCbk with the key and the parameters as text.
  static void BroadcastToLua(std::string_view key, std::string_view parameters);

  // Listeners without parameters hear only messages without a table, the others only messages with one. A key has
  // listeners of one kind; another one throws Messenger::ListenerException. They stay until the next teardown.
  static void AddListener(std::string_view key, Listener listener);
  static void AddListener(std::string_view key, TableListener listener);
  static void RemoveListener(std::string_view key, const Listener& listener);
  static void RemoveListener(std::string_view key, const TableListener& listener);
  // AddListener("Shop:buy", this, &Shop::OnBuy)
  template <class Owner, class Function>
  requires std::is_class_v<Owner>
  static void AddListener(std::string_view key, Owner* owner, Function function) {
    AddListener(key, KindOf<Owner, Function>(owner, function));
  }
  template <class Owner, class Function>
  requires std::is_class_v<Owner>
  static void RemoveListener(std::string_view key, Owner* owner, Function function) {
    RemoveListener(key, KindOf<Owner, Function>(owner, function));
  }

  // Messages of `key` go to `linkedKey`, too. With `force` they open its window when that is closed.
  static void AddListener(std::string_view key, std::string_view linkedKey, bool force);
  static void RemoveListener(std::string_view key, std::string_view linkedKey);
  static bool ForceGetController(std::string_view key);

  static void Init() {}
  static void UnInit();
  // The function that hears what the program tells the scripts directly, called with a key and a text. There is only
  // one.
  static void SetMsgToLuaCbk(Engine::Callback<void(std::string, std::string)> callback);

  // Calls the function for each message of that key, with its parameters. One that returns true has handled the
  // message, and keeps it from the functions that were added later. A second true keeps it from the program's listeners
  // and the window, too.
  static void AddScriptListener(std::string_view key, const Engine::Value& function);
  // Removes a function that AddListener was given.
  static void LuaRemoveListener(std::string_view key, const Engine::Value& function);
  // Sends a message to the script functions of its key and to its plugin, such as a window. The program's listeners
  // don't hear it: they are told by MVUtil.BroadcastMsgToNativeWithParam. "#null#" in the table stands for null. The
  // result tells only of a function that said stop: its `m_is_cut` is true, and it has the value that came with that.
  // A stopped message doesn't reach linked keys either.
  static LuaReturn LuaBroadcast(std::string_view key, const Engine::ScriptTable& parameters);
  // Whether each key names the type of its value: "name:Text". Whole numbers of scripts are "Int64", others "Double".
  static bool CheckParam(const Engine::Table& parameters);

  static void Describe(Engine::TypeInfo<MsgManager>& type);

 private:
  template <class Owner, class Function>
  using KindOf = std::conditional_t<std::is_invocable_v<Function, Owner&, Engine::Table> ||
                                        std::is_invocable_v<Function, Engine::Table>,
                                    TableListener, Listener>;
};
