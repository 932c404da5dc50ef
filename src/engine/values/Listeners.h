#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/values/Callback.h"

namespace Engine {

// An event's list of listeners. They are called in the order of adding, over the list as it stood when the call began:
// a listener may change the list, or destroy the object that owns it. An error in one reaches the caller and ends the
// call. Dead listeners are skipped.
template <class... Args>
class Listeners {
 public:
  using Listener = Callback<void(Args...)>;

  // Adds the listener, even if it is there already. The result can be passed to Remove, which a plain lambda needs.
  Listener Add(Listener listener) {
    if (!listener.IsEmpty()) Change().push_back(listener);
    return listener;
  }
  template <class Owner, class Function>
  Listener Add(Owner* owner, Function function) {
    return Add(Listener(owner, std::move(function)));
  }

  // Adds the listener unless it is there already.
  Listener AddOnce(Listener listener) { return Contains(listener) ? listener : Add(std::move(listener)); }
  template <class Owner, class Function>
  Listener AddOnce(Owner* owner, Function function) {
    return AddOnce(Listener(owner, std::move(function)));
  }

  // Of several equal listeners, removes the one added last.
  bool Remove(const Listener& listener) {
    const int32_t place = LastIndexOf(listener);
    if (place < 0) return false;
    std::vector<Listener>& listeners = Change();
    listeners.erase(listeners.begin() + place);
    return true;
  }
  template <class Owner, class Function>
  bool Remove(Owner* owner, Function function) {
    return Remove(Listener(owner, std::move(function)));
  }

  // Replaces all listeners; an empty one clears the list.
  void Set(Listener listener) {
    Clear();
    Add(std::move(listener));
  }
  void Clear() { m_listeners.reset(); }

  bool Contains(const Listener& listener) const { return LastIndexOf(listener) >= 0; }
  int32_t Count() const { return m_listeners ? static_cast<int32_t>(m_listeners->size()) : 0; }
  bool IsEmpty() const { return Count() == 0; }

  void operator()(Args... args) const {
    ForEach([&](const Listener& listener) { listener(args...); });
  }
  // For callers that have a way of their own to call a listener.
  template <class Call>
  void ForEach(const Call& call) const {
    const auto listeners = m_listeners;
    if (!listeners) return;
    for (const Listener& listener : *listeners) call(listener);
  }

  // The script functions that this list alone holds: none while it shares its storage with a copy or a running call.
  std::vector<ScriptFunction> OwnScriptFunctions() const {
    std::vector<ScriptFunction> functions;
    if (m_listeners.use_count() != 1) return functions;
    for (const Listener& listener : *m_listeners) {
      if (const ScriptFunction* function = listener.Script()) functions.push_back(*function);
    }
    return functions;
  }

 private:
  // The index of the last equal listener, or -1.
  int32_t LastIndexOf(const Listener& listener) const {
    int32_t place = Count() - 1;
    while (place >= 0 && !((*m_listeners)[place] == listener)) --place;
    return place;
  }

  // Copy on write: gives a list that no running call is iterating over.
  std::vector<Listener>& Change() {
    if (!m_listeners) {
      m_listeners = std::make_shared<std::vector<Listener>>();
    } else if (m_listeners.use_count() > 1) {
      m_listeners = std::make_shared<std::vector<Listener>>(*m_listeners);
    }
    return *m_listeners;
  }

  std::shared_ptr<std::vector<Listener>> m_listeners;
};

// Scripts see an event, to which they add and from which they remove functions. Assigning a function replaces all
// listeners; assigning nil removes them.
template <class... Args>
struct Conversion<Listeners<Args...>> {
  static constexpr Type::Kind kind = Type::Kind::Listeners;
  static Value To(const Listeners<Args...>&) { return {}; }
  static Listeners<Args...> From(const Value& value) {
    Listeners<Args...> event;
    event.Add(Callback<void(Args...)>(FunctionFrom(value)));
    return event;
  }
  static constexpr void Fill(Type& type) {
    using Event = Listeners<Args...>;
    type.signature = kTypes<Args...>;
    type.scriptListeners = [](const void* place) { return static_cast<const Event*>(place)->OwnScriptFunctions(); };
    type.addListener = [](void* place, const ScriptFunction& function) {
      static_cast<Event*>(place)->Add(typename Event::Listener(function));
    };
    type.removeListener = [](void* place, const ScriptFunction& function) {
      static_cast<Event*>(place)->Remove(typename Event::Listener(function));
    };
  }
};

}  // namespace Engine
