/*
 * Every component is entered once into the lists of the stage hooks its class overrides, and bits
 * in m_life then decide whether a walk calls it. Activating nodes, enabling and finishing change
 * those bits; turning on also queues a component for its start hook. A frame calls BeginFrame
 * first, then RunStarts between the stages that Run walks, and RunMissedLateFrames for what came
 * too late for its stage. The lists and queues hold plain pointers, so ForgetEnded has to run
 * before destroyed components are freed.
 */
#include "engine/scene/HookRunner.h"

#include <algorithm>
#include <array>
#include <utility>
#include <vector>

#include "engine/device/Guarded.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/NamedCalls.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/ReusableList.h"
#include "engine/scene/RoutineRunner.h"
#include "engine/values/ClassInfo.h"

namespace Engine {
namespace {

// The components that have one hook, in the order in which it runs. A walk sees nothing of what is added meanwhile.
struct HookList {
  std::vector<Component*> components;
  // Enter appends here and not to `components`, so a hook that creates components cannot
  // reallocate the list that Walk is going through.
  std::vector<Component*> added;

  // For late order the old part must already be sorted, which holds because each call for that
  // list sorts. Both steps are stable: old orders 0, 5 and added 5, 0 become old 0, new 0, old 5,
  // new 5, so equal orders keep the order of adding.
  void TakeAdded(bool byLateOrder) {
    if (added.empty()) return;
    const auto middle = components.insert(components.end(), added.begin(), added.end());
    added.clear();
    if (!byLateOrder) return;
    const auto isBefore = [](const Component* a, const Component* b) { return a->LateOrder() < b->LateOrder(); };
    std::stable_sort(middle, components.end(), isBefore);
    std::inplace_merge(components.begin(), middle, components.end(), isBefore);
  }
};

// Gui is the last enumerator, with value 11, which makes 12 lists. A hook declared after it has to
// take its place here.
constexpr size_t kHooks = static_cast<size_t>(Hook::Gui) + 1;
std::array<HookList, kHooks> lists;
std::vector<Component*> waitingForStart;
std::vector<Component*> waitingForFrame;  // started after the frame hooks had run; their own come next frame
std::vector<Component*> missedLateFrame;  // started, or given work, after that stage, and wait for no frame hook
bool hasRunFrame = false;
bool hasEnded = false;

constexpr uint32_t Bit(Hook hook) {
  return 1u << static_cast<int>(hook);
}
// The hooks whose components are walked by a stage, and those that must wait for the start hook.
constexpr uint32_t kFrameHooks = Bit(Hook::FixedStep) | Bit(Hook::Frame) | Bit(Hook::LateFrame) | Bit(Hook::Gui);
// Paused and Quitting are walked as well, but they don't wait for the start hook.
constexpr uint32_t kListedHooks = kFrameHooks | Bit(Hook::Paused) | Bit(Hook::Quitting);

}  // namespace

void HookRunner::Enter(Component& component) {
  component.m_hooks = static_cast<uint16_t>(component.Class().hooks);
  uint32_t listed = component.m_hooks & kListedHooks;
  // Bit n leads to list n. A class with Frame (4) and LateFrame (5) gives 48; four shifts leave 3,
  // and the component joins lists 4 and 5.
  for (size_t hook = 0; listed; ++hook, listed >>= 1) {
    if (listed & 1) lists[hook].added.push_back(&component);
  }
}

// The passes are separate so that all created hooks have run before the first enabled hook, which
// may then rely on its neighbours.
void HookRunner::SwitchOn(std::span<Component* const> components) {
  for (Component* component : components) {
    if (component->Has(Component::Created) || component->Has(Component::Ended)) continue;
    if (!component->m_node->IsActiveInHierarchy()) continue;
    // Set before the hook runs, so that a nested SwitchOn from inside OnCreated does not run it
    // again.
    component->m_life |= Component::Created;
    if (component->Has(Hook::Created)) Guarded([&] { component->OnCreated(); });
  }
  for (Component* component : components) TurnOn(*component);
  // Tells of rectangle changes that happened while the node was hidden. The exchange clears the
  // mark, so a node with several components in the span is handled once.
  for (Component* component : components) {
    NodeRectangle* rectangle = component->m_node->Rect();
    if (rectangle && std::exchange(rectangle->m_hasUntoldChange, false)) RunRectangleChanged(*component->m_node);
  }
}

void HookRunner::SwitchOff(std::span<Component* const> components) {
  // Routines of all components stop before the first disabled hook runs.
  for (Component* component : components) RoutineRunner::StopHidden(*component);
  for (Component* component : components) {
    if (!component->m_node->IsActiveInHierarchy()) TurnOff(*component);  // an earlier hook may have activated it again
  }
}

// Can be called repeatedly: a component that is already on, not yet created, or ended is left
// alone.
void HookRunner::TurnOn(Component& component) {
  const bool isReady = component.Has(Component::Created) && !component.Has(Component::Ended);
  if (!isReady || component.Has(Component::On) || !component.IsActiveAndEnabled()) return;
  component.m_life |= Component::On;
  // A component with a frame hook but no start hook is queued, too, because the frame stages call
  // only what has the Started bit.
  const bool hasStart = component.m_hooks & (kFrameHooks | Bit(Hook::Start));
  // WaitsForStart keeps a component from being queued twice when it is switched off and on again
  // before RunStarts.
  if (hasStart && !component.Has(Component::Started) && !component.Has(Component::WaitsForStart)) {
    component.m_life |= Component::WaitsForStart;
    waitingForStart.push_back(&component);
    FrameLoop::NoteBeginning();
  }
  if (component.Has(Hook::Enabled)) Guarded([&] { component.OnEnabled(); });
}

void HookRunner::TurnOff(Component& component) {
  if (!component.Has(Component::On)) return;
  // Cleared before the hook, so a nested call returns at once and the walks skip the component
  // from here on.
  component.m_life &= ~Component::On;
  if (component.Has(Hook::Disabled)) Guarded([&] { component.OnDisabled(); });
}

void HookRunner::Refresh(Component& component) {
  if (component.m_enabled) {
    TurnOn(component);
  } else {
    TurnOff(component);
  }
}

void HookRunner::Finish(Component& component) {
  if (component.Has(Component::Ended)) return;
  // Set before any hook: from now on TurnOn refuses the component and NamedCalls::CallLater
  // ignores it, so OnDisabled cannot bring it back.
  component.m_life |= Component::Ended;
  hasEnded = true;
  TurnOff(component);
  RoutineRunner::StopAll(component);
  NamedCalls::CancelAll(component);
  if (component.Has(Component::Created) && component.Has(Hook::Destroyed)) Guarded([&] { component.OnDestroyed(); });
}

void HookRunner::LetHooksRun(Component& component) {
  component.m_life &= ~Component::WaitsForStart;
  component.m_life |= Component::Started;
}

void HookRunner::BeginFrame() {
  // Until the frame stage sets it again, RunStarts lets components begin with this frame's hooks.
  hasRunFrame = false;
  for (Component* component : std::exchange(waitingForFrame, {})) LetHooksRun(*component);
}

void HookRunner::RunStarts() {
  if (waitingForStart.empty()) return;
  // The queue is emptied first, so what start hooks enable lands in a new queue for the next call.
  std::vector<Component*> due = std::exchange(waitingForStart, {});
  // Start hooks run by ascending id, whatever the order of enabling was.
  std::sort(due.begin(), due.end(), [](const Component* a, const Component* b) { return a->Id() < b->Id(); });
  for (Component* component : due) {
    if (!component->Has(Component::On)) {  // it is queued again when it is re-enabled
      component->m_life &= ~Component::WaitsForStart;
      continue;
    }
    // OnStart still runs now, but Started is withheld until BeginFrame, so no later stage of this
    // frame reaches the component. WaitsForStart stays set meanwhile and prevents a second entry
    // in the queue.
    if (hasRunFrame && component->Has(Hook::Frame)) {
      waitingForFrame.push_back(component);
    } else {
      LetHooksRun(*component);
      if (component->Has(Hook::LateFrame)) missedLateFrame.push_back(component);
    }
    if (component->Has(Hook::Start)) Guarded([&] { component->OnStart(); });
  }
}

// The whole walk stands inside the try, so that a frame without errors pays nothing for it.
template <class Call>
void HookRunner::Walk(const std::vector<Component*>& components, int ready, const Call& call) {
  // `next` lives outside the try and is advanced before the call. If the component at index 2
  // throws, the outer loop goes on at index 3.
  for (size_t next = 0; next < components.size();) {
    try {
      while (next < components.size()) {
        Component& component = *components[next++];
        // All bits of `ready` are required, and they are read just before the call, so a component
        // that an earlier hook switched off is skipped.
        if ((component.m_life & ready) == ready) call(component);
      }
    } catch (const std::exception& error) {
      Log::Exception(error);
    }
  }
}

void HookRunner::Run(Hook hook) {
  HookList& list = lists[static_cast<size_t>(hook)];
  list.TakeAdded(hook == Hook::LateFrame);
  constexpr int hasStarted = Component::On | Component::Started;
  switch (hook) {
    case Hook::FixedStep:
      return Walk(list.components, hasStarted, [](Component& component) { component.OnFixedStep(); });
    case Hook::Frame:
      // Set before the walk, so components that start from here on wait for the next frame if they
      // have a frame hook.
      hasRunFrame = true;
      return Walk(list.components, hasStarted, [](Component& component) { component.OnFrame(); });
    case Hook::LateFrame:
      // The walk below reaches these anyway. Clearing comes first so that work noted during the
      // walk is kept for RunMissedLateFrames.
      missedLateFrame.clear();
      return Walk(list.components, hasStarted, [](Component& component) { component.OnLateFrame(); });
    case Hook::Gui:
      return Walk(list.components, hasStarted, [](Component& component) { component.OnGui(); });
    case Hook::Quitting:
      // Needs no start: a component that is on hears of the end even if its start hook is pending.
      return Walk(list.components, Component::On, [](Component& component) { component.OnQuitting(); });
    default:
      break;
  }
}

void HookRunner::NoteLateWork(Component& component) {
  missedLateFrame.push_back(&component);
  FrameLoop::NoteBeginning();
}

void HookRunner::RunMissedLateFrames() {
  if (missedLateFrame.empty()) return;
  // Late work that these hooks note goes to the fresh list and is not part of this walk.
  std::vector<Component*> missed = std::exchange(missedLateFrame, {});
  std::ranges::stable_sort(missed, {}, &Component::LateOrder);
  Walk(missed, Component::On, [](Component& component) { component.OnLateFrame(); });
}

void HookRunner::RunPaused(bool paused) {
  HookList& list = lists[static_cast<size_t>(Hook::Paused)];
  list.TakeAdded(false);
  Walk(list.components, Component::On, [&](Component& component) { component.OnPaused(paused); });
}

void HookRunner::RunRectangleChanged(Node& node) {
  // The listeners are copied first, because a hook may add components to the node and so change
  // the list being read.
  ReusableList<Component> components;
  for (Component* component : node.Components()) {
    if (!component->Has(Hook::RectangleChanged)) continue;
    components->push_back(component);
    // A component that was never active needs no notification.
    if (!node.IsActiveInHierarchy() && component->Has(Component::Created)) node.Rect()->m_hasUntoldChange = true;
  }
  Walk(*components, Component::On, [](Component& component) { component.OnRectangleChanged(); });
}

void HookRunner::ForgetEnded() {
  // Frames in which nothing ended skip the search. The erasing shifts entries, so this must not be
  // called from inside a walk.
  if (!std::exchange(hasEnded, false)) return;
  const auto isEnded = [](const Component* component) { return component->IsDestroyed(); };
  for (HookList& list : lists) {
    std::erase_if(list.components, isEnded);
    std::erase_if(list.added, isEnded);
  }
  std::erase_if(waitingForStart, isEnded);
  std::erase_if(waitingForFrame, isEnded);
  std::erase_if(missedLateFrame, isEnded);
}

}  // namespace Engine
