#include "engine/scene/SceneControl.h"

#include "engine/device/WorkControl.h"
#include "engine/scene/Destruction.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/NamedCalls.h"
#include "engine/scene/RoutineRunner.h"
#include "engine/scene/Scene.h"

namespace Engine {

int SceneControl::RoutinesOf(const Component& component) {
  return RoutineRunner::CountOf(component);
}
int SceneControl::CallsOf(const Component& component, std::string_view method) {
  return NamedCalls::CountOf(component, method);
}

void SceneControl::Reset() {
  RoutineRunner::Reset();
  // Nodes first, so that hooks run in order; then what nobody put into the scene. Hooks may make new ones.
  while (!Scene::Roots().empty()) DestroyNow(Scene::Roots().back());
  for (Object* object : ObjectMemory::All()) DestroyNow(object);
  NamedCalls::Reset();
  FrameLoop::Reset();
  Destruction::Reset();
  WorkControl::WaitForWorkers();  // they may be using a state
  FreshStates::ResetAll();
}

}  // namespace Engine
