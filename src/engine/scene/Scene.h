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
  // The nodes at the top of the scene.
  static const std::vector<Node*>& Roots();
  // The node at a path such as "MVUIManager/UICamera", or nil. The first name is looked for at any depth among active
  // nodes; the others are active direct children.
  static Node* Find(std::string_view path);
  // The node with that id, or nil.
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
  // Keeps a node when another scene is opened.
  static void KeepThroughScenes(Node& node);

  // The number of the engine layer of that name; -1 for an unknown one.
  static int LayerByName(std::string_view name);
  // The name of an engine layer; "" for one without.
  static std::string LayerName(int layer);
  // Sorting layers have no names but their numbers; any other text is layer 0.
  static int SortingLayerByName(std::string_view name);
  static std::string SortingLayerName(int layer);

 private:
  friend class Node;
  static std::vector<Node*>& TopNodes();
  static void CollectKept(const std::vector<Node*>& nodes, std::vector<Node*>& kept);
};

// Destroys a node, component or asset at the end of the frame, or after `seconds` of game time. Until then it is
// usable, but a node takes no more taps, and isn't seen beside something new.
void Destroy(Object* object, double seconds = 0);
// Destroys a node, component or asset at once. From the next line on it is gone.
void DestroyNow(Object* object);
bool IsDoomed(const Object& object);

}  // namespace Engine
