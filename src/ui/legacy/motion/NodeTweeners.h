#pragma once

#include "base/tween/MVTweener.h"
#include "engine/scene/Node.h"

namespace Legacy {

// Plays one of its node's local vectors whenever it is enabled.
template <Engine::Vector3 (Engine::Node::*Read)() const, void (Engine::Node::*Write)(Engine::Vector3)>
class NodeTweener : public MVTweener<Engine::Vector3> {
 protected:
  Engine::Getter<Engine::Vector3> Getter() override { return {&GetNode(), Read}; }
  Engine::Setter<Engine::Vector3> Setter() override { return {&GetNode(), Write}; }
  void valueStartSet(const Engine::Vector3& value) override { (GetNode().*Write)(value); }
};

}  // namespace Legacy

// Moves its node from one local position to another whenever it is enabled.
class MVTweenPosition final
    : public Legacy::NodeTweener<&Engine::Node::LocalPosition, &Engine::Node::SetLocalPosition> {};
// Turns its node from one local rotation to another, in degrees, whenever it is enabled.
class MVTweenRotation final : public Legacy::NodeTweener<&Engine::Node::LocalEuler, &Engine::Node::SetLocalEuler> {};
// Scales its node from one size to another whenever it is enabled.
class MVTweenScale final : public Legacy::NodeTweener<&Engine::Node::LocalScale, &Engine::Node::SetLocalScale> {};
