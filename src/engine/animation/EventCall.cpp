/*
 * Delivers a call by name to the components of a node. Run collects the receivers first and then
 * calls them one after the other, while ArgumentFor picks the argument by the type of the method's
 * first parameter.
 */
#include "engine/animation/EventCall.h"

#include "engine/device/ContentMistakes.h"
#include "engine/device/Guarded.h"
#include "engine/scene/NamedCalls.h"
#include "engine/scene/Node.h"
#include "engine/scene/ReusableList.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Value.h"

namespace Engine {
namespace {

Value ArgumentFor(const EventCall& call, const Component& receiver) {
  // There must be such a method, as front() needs one; Run asks only for components that have it.
  const auto& parameters = receiver.Class().FindMethods(call.method).front().parameters;
  if (parameters.empty()) return {};
  switch (parameters.front().type->kind) {
    case Type::Kind::Integer:
    case Type::Kind::Enumeration:
      return call.integer;
    case Type::Kind::Float:
      return call.number;
    case Type::Kind::Text:
    case Type::Kind::Value:
      return call.text;
    default:
      return {};
  }
}

}  // namespace

void EventCall::Run(Node& node) const {
  if (method.empty()) return;
  const EventCall call = *this;  // a receiver may replace the events of the very clip that has this one
  ReusableList<Component> receivers;
  for (Component* component : node.Components()) {
    // Collected before anything is called, as a called method may change the node's components.
    if (NamedCalls::HasMethod(*component, call.method)) receivers->push_back(component);
  }
  if (receivers->empty()) WarnOfMistake("\"" + node.Name() + "\" has nothing that answers to \"" + call.method + "\"");
  for (Component* receiver : receivers) {
    // A receiver called earlier may have destroyed this one.
    if (receiver->IsDestroyed()) continue;
    Guarded([&] { NamedCalls::CallNow(*receiver, call.method, ArgumentFor(call, *receiver)); });
  }
}

}  // namespace Engine
