#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Node.h"

namespace Engine {

class Template;

// Finding, opening and destroying nodes. There is one scene; nodes outlive the opening of another only when they are
// marked.
class Scene {
 public:
  static const std::vector<Node*>& Roots();
  // The path's first segment is the first active node of that name at any depth; the others are direct children. Nodes
  // marked for destruction are skipped.
  static Node* Find(std::string_view path);
  static Node* FindById(int32_t id);
  template <class T>
  static std::vector<T*> FindAll() {  // active nodes only
    std::vector<T*> found;
    for (Node* root : Roots()) root->GetAllBelow(found);
    return found;
  }

  // Destroys all but the marked nodes, makes the template's and restarts the time since the scene was loaded.
  static void Open(const Template& content);
  // The first half of Open: destroys all but the marked nodes.
  static void Clear();
  static void KeepThroughScenes(Node& node);

  // -1 for an unknown name, the empty text for an unnamed layer.
  static int LayerByName(std::string_view name);
  static std::string LayerName(int layer);
  // Sorting layers have no names but their numbers; any other text is layer 0.
  static int SortingLayerByName(std::string_view name);
  static std::string SortingLayerName(int layer);

 private:
  friend class Node;
  static std::vector<Node*>& TopNodes();
  static void CollectKept(const std::vector<Node*>& nodes, std::vector<Node*>& kept);
};

// Destroys at the end of the frame, or after `seconds` of game time. Until then nothing changes: the object stays in
// place and usable, and a child that moves out of a doomed node survives. Null and doomed objects are harmless.
void Destroy(Object* object, double seconds = 0);
// Destroys at once: the hooks run inside the call, then every Ref reads null. The memory lives on until the frame ends.
void DestroyNow(Object* object);
bool IsDoomed(const Object& object);

}  // namespace Engine
