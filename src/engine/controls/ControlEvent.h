#pragma once

#include <string>
#include <vector>

#include "engine/scene/Ref.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

class Node;

// A call that a template ties to an event: the method is called by name on all components of the node that have it.
struct StoredCall {
  Ref<Node> node;
  std::string method;

  static void Describe(TypeInfo<StoredCall>& type);
  // An error in one is logged.
  static void RunAll(std::vector<StoredCall> calls, const Value& argument);
};

// A control's event. It first runs the calls stored in the template, which get the first argument, then the listeners
// added at run time. Clear removes only the latter, and copies of the control begin without them.
// What all of them get depends on the event: the new value of a toggle or slider, the text of an input field; of a
// button's click nothing. The pointer event of an EventTrigger reaches only the listeners, not the stored calls.
template <class... Args>
class ControlEvent : public Listeners<Args...> {
 public:
  using typename Listeners<Args...>::Listener;

  // What the template calls, before all functions that scripts have added.
  std::vector<StoredCall> calls;

  bool HasCalls() const { return !calls.empty() || !this->IsEmpty(); }

  void operator()(Args... args) const {
    if (!calls.empty()) StoredCall::RunAll(calls, FirstOf(args...));
    Listeners<Args...>::operator()(args...);
  }

  template <class Info>
  static void Describe(Info& type) {
    type.Named("Engine.ControlEvent")
        .template Field<&ControlEvent::calls>("calls")
        // Calls the function from now on, each time the event happens.
        .template Extension<[](ControlEvent& self, Listener listener) { self.Add(std::move(listener)); }>("Add")
        // Takes back one Add of the function. False when it wasn't there.
        .template Extension<[](ControlEvent& self, Listener listener) { return self.Remove(listener); }>("Remove")
        // Calls only this function from now on, besides what the template calls.
        .template Extension<[](ControlEvent& self, Listener listener) { self.Set(std::move(listener)); }>("Set")
        // Removes the functions, but not what the template calls.
        .template Method<&ControlEvent::Clear>("Clear")
        // How many functions there are, without what the template calls.
        .template Method<&ControlEvent::Count>("Count")
        // Calls them all, as the event does.
        .template Method<&ControlEvent::operator()>("Invoke");
  }

 private:
  static Value FirstOf() { return {}; }
  template <class First, class... Others>
  static Value FirstOf(const First& first, const Others&...) {
    if constexpr (std::is_pointer_v<First>) {
      return {};
    } else {
      return first;
    }
  }
};

}  // namespace Engine
