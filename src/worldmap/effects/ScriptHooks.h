#pragma once

#include "engine/physics/Triggers.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// Components that hand the engine's notifications to script functions.

// Tells scripts of its node's life: when it begins, each frame, and when it ends. OnAwake is called only when it was
// set while the node was hidden: on others the component begins before a script can set it.
class BehaviourEventCallback final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<BehaviourEventCallback>& type);

  void OnCreated() override { m_onAwake(); }
  void OnStart() override { m_onStart(); }
  void OnFrame() override { m_onUpdate(); }
  void OnLateFrame() override { m_onLateUpdate(); }
  void OnDestroyed() override { m_onDestroy(); }

 private:
  Engine::Callback<void()> m_onAwake, m_onStart, m_onUpdate, m_onLateUpdate, m_onDestroy;
};

// Tells scripts when its node's collider and another one begin or end to overlap, if either is a trigger. One that is
// destroyed leaves without a call.
class ColliderTriggerListener final : public Engine::Component, public Engine::TriggerListener {
 public:
  static void Describe(Engine::TypeInfo<ColliderTriggerListener>& type);

  Engine::Callback<void(Engine::Node*)> onEnter, onExit;  // with the other collider's node

  void OnTriggerEntered(Engine::Node& other) override { onEnter(&other); }
  void OnTriggerLeft(Engine::Node& other) override { onExit(&other); }
};
