#pragma once

#include "engine/kit/KitDragRelay.h"
#include "engine/kit/KitSlider.h"
#include "engine/physics/Collider.h"
#include "ui/root/paths/Subtree.h"

namespace Legacy {

// Lets drags on the box colliders of a subtree scroll `target`. The parts of a slider keep their drags for themselves.
template <class Relay, class Target>
void AttachDragRelays(const Engine::Node& root, Target* target) {
  UiRoot::ForEach<Engine::BoxCollider>(root, UiRoot::Scope::All, [&](const Engine::BoxCollider& collider) {
    Engine::Node& node = collider.GetNode();
    Relay* relay = node.Get<Relay>();
    if (!relay && node.Parent() && !node.Parent()->Get<Engine::KitSlider>()) relay = node.Add<Relay>();
    if (relay) relay->target = target;
  });
}

// Hidden ones too: lists show them again as they scroll, and copy them for new items.
template <class Relay>
void EnableDragRelays(const Engine::Node& root, bool enabled) {
  UiRoot::ForEach<Relay>(root, UiRoot::Scope::All, [&](Relay& relay) { relay.SetEnabled(enabled); });
}

}  // namespace Legacy
