/*
 * Empties the scene, copies the template's nodes onto a new root, and finishes the builder once
 * the tree is complete.
 */
#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TreeBuilder.h"

namespace Engine {

void Scene::Open(const Template& content) {
  Clear();
  TreeBuilder builder(content.Name());
  CopyOnto(content.Root(), builder.Root());
  builder.Finish();
}

}  // namespace Engine
