#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/scene/Assembly.h"
#include "engine/scene/Scene.h"

namespace Engine {

void Scene::Open(const Template& content) {
  Clear();
  Assembly assembly(content.Name());
  CopyOnto(content.Root(), assembly.Root());
  assembly.Finish();
}

}  // namespace Engine
