#pragma once

#include <typeinfo>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"

namespace Widgets {

// The node's effect of exactly this class: an Outline derives from Shadow, but is not the node's shadow.
template <class Effect>
Effect* FindEffect(const Engine::Node& node) {
  for (Engine::Component* component : node.Components()) {
    if (typeid(*component) == typeid(Effect)) return static_cast<Effect*>(component);
  }
  return nullptr;
}

template <class Effect>
Effect& FindOrAddEffect(Engine::Node& node) {
  Effect* effect = FindEffect<Effect>(node);
  return effect ? *effect : *node.Add<Effect>();
}

}  // namespace Widgets
