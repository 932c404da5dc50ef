#pragma once

#include <cstdint>
#include <string_view>

#include "engine/scene/Hooks.h"
#include "engine/scene/Ref.h"

namespace Engine {

class Node;
class Routine;
class RoutineHandle;
class Value;

// A part of a node that the frame loop calls. Add it with node.Add<T>(), in scripts with node:AddComponent(name). It
// ends with its node.
//
// The hooks run in a fixed order: created and enabled while it is being added to an active node, start before the first
// frame hook, then fixed steps, frames and late frames, disabled and destroyed at the end. Created comes once, when the
// node is first active; destroyed only after created. An error that leaves a hook is logged and the frame goes on.
class Component : public Object {
 public:
  // The node that the component belongs to.
  Node& GetNode() const { return *m_node; }
  bool HasNode() const { return m_node; }         // false for the prototypes that are made to read a class's defaults
  std::string_view DisplayName() const override;  // its node's

  // The component's own flag. A disabled one gets no frames, but its routines and later calls go on.
  bool IsEnabled() const { return m_enabled; }
  void SetEnabled(bool enabled);
  // The component runs: it is enabled, and its node and all above that are active.
  bool IsActiveAndEnabled() const;

  // Override what the class needs; the defaults are never called.
  virtual void OnCreated() {}
  virtual void OnEnabled() {}
  virtual void OnStart() {}
  virtual void OnFixedStep() {}
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}
  virtual void OnDisabled() {}
  virtual void OnDestroyed() {}
  virtual void OnPaused(bool /*paused*/) {}
  virtual void OnQuitting() {}
  virtual void OnRectangleChanged() {}
  virtual void OnGui() {}
  // Late frame hooks run in this order, then in the order of adding.
  virtual int LateOrder() const { return 0; }

  // A routine ends when the component's node is hidden. With KeepWhileHidden it starts and goes on even then.
  enum class RoutineOptions : uint8_t { None, KeepWhileHidden };
  // Runs work that is spread over frames, up to its first wait. It ends with the component, and when the node is hidden
  // unless the option says otherwise.
  RoutineHandle StartRoutine(Routine routine, RoutineOptions options = RoutineOptions::None);
  // Starts the routine of that name, with an argument.
  RoutineHandle StartRoutine(std::string_view method, const Value& argument,
                             RoutineOptions options = RoutineOptions::None);
  // Ends a routine that StartRoutine has returned.
  void StopRoutine(const RoutineHandle& routine);
  // Ends the routines that were started by that name.
  void StopRoutines(std::string_view method);
  // Ends all routines of the component.
  void StopAllRoutines();

  // Calls the component's method of that name after `delay` seconds, then every `period` seconds when that is above 0.
  // It goes on while the node is hidden; with `realTime` whatever the game's speed is.
  void CallLater(std::string_view method, double delay, double period = 0, bool realTime = false);
  // Ends what CallLater began for that method.
  void CancelCalls(std::string_view method);
  // Ends all that CallLater began.
  void CancelCalls();
  // Whether CallLater still has a call of that method to make.
  bool IsCalling(std::string_view method) const;

 protected:
  Component() = default;
  ~Component() override;
  // Runs once, when the component is attached to its node and before all hooks, whether the node is active or not.
  virtual void AtJoining() {}

 private:
  friend class Node;
  friend class HookRunner;
  friend class Destruction;
  friend class NamedCalls;
  friend class RoutineRunner;

  // Flags for the component's lifecycle state, and for what it may have running.
  enum Life : uint8_t {
    Created = 1,
    On = 2,
    WaitsForStart = 4,
    Started = 8,
    Ended = 16,
    HasRoutines = 32,
    HasCalls = 64
  };
  bool Has(Life life) const { return m_life & life; }
  bool Has(Hook hook) const { return m_hooks >> static_cast<int>(hook) & 1; }

  uint16_t m_hooks = 0;  // the hooks that its class overrides
  uint8_t m_life = 0;
  bool m_enabled = true;
  Node* m_node = nullptr;
};

}  // namespace Engine
