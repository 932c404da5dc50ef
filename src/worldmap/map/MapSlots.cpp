#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "assets/resources/Deliveries.h"
#include "assets/resources/ResMgr.h"
#include "engine/content/Template.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "ui/widgets/older/MVItemPool.h"
#include "worldmap/map/MVMapUtil.h"
#include "worldmap/map/MapNodes.h"

using Engine::Node;
using Engine::Ref;

namespace {

constexpr std::string_view kActionFolder = "PrefabAction/", kWildFolder = "PrefabWild/", kAnimFolder = "PrefabAnim/";

std::string MapTemplatePath(std::string_view folder, std::string_view name) {
  return std::string("UI/Scene/WorldMap/").append(folder).append(name);
}

// A template that is being loaded for a slot. Slots are reused while the map scrolls, so when a download ends the slot
// may be meant to show something else.
struct SlotRequest {
  Ref<Node> slot;
  std::string name;
  bool isWanted = true;
};

struct MapSlotState {
  MVItemPool mapPool;  // only its parent is used
  MVItemPool serverMapPool;
  std::vector<std::weak_ptr<SlotRequest>> requests;  // each is owned by the callback of its load
};
MapSlotState& MapSlots() {
  return Engine::FreshState<MapSlotState>();
}

std::shared_ptr<SlotRequest> BeginSlotRequest(Node& slot, std::string_view name) {
  auto request = std::make_shared<SlotRequest>(SlotRequest{&slot, std::string(name)});
  MapSlots().requests.push_back(request);
  return request;
}

// Of the loads under way for a slot, only those of this name still count.
void ReviseSlotRequests(const Node& slot, std::string_view wanted) {
  std::erase_if(MapSlots().requests, [](const auto& request) { return request.expired(); });
  for (const auto& entry : MapSlots().requests) {
    if (const auto request = entry.lock(); request->slot.Get() == &slot) request->isWanted = request->name == wanted;
  }
}

void MoveToOriginOf(Node* parent, const Ref<Node>& node) {
  node->SetParent(parent);
  if (node) node->SetLocalPosition({});  // its hooks may have destroyed it
}

// Out of its slot and out of sight, wherever the pool's parent may stand.
void Retire(const MVItemPool& pool, const Ref<Node>& object) {
  MoveToOriginOf(pool.GetParent(), object);
  if (object) object->SetActive(false);
}

// It leaves the slot at once, although it is only destroyed at the end of the frame.
void DestroyMapObject(Node& object) {
  Engine::Destroy(&object);
  Retire(MapSlots().mapPool, &object);
}

void PoolServerMapObject(Node& object) {
  MapSlots().serverMapPool.AddItem(&object, true);
  Retire(MapSlots().serverMapPool, &object);
}

// The slot rule: a first child of the wanted name stays and is reported, any other is retired. Returns whether the
// caller has to fill the slot.
bool VacateSlot(Node& slot, std::string_view wanted, void (*retire)(Node&), const MVMapUtil::Loaded& loaded = {}) {
  ReviseSlotRequests(slot, wanted);
  if (slot.ChildCount() > 0) {
    Node& child = *slot.Child(0);
    if (child.Name() == wanted) {
      if (Assets::IsUsable(loaded)) loaded(&child);
      return false;
    }
    retire(child);
  }
  return !wanted.empty();
}

// Null when the template is not at hand.
Node* AddActionChild(Node& slot, const std::string& name) {
  const std::string path = MapTemplatePath(kActionFolder, name);
  Node* copy = name.empty() ? nullptr : MVMapUtil::AddChild(&slot, ResMgr::GetPrefab(path), path);
  if (copy) copy->SetName(name);
  return copy;
}

void LoadIntoSlot(Node& slot, std::string_view folder, std::string_view name, const MVMapUtil::Loaded& loaded) {
  if (!VacateSlot(slot, name, DestroyMapObject, loaded)) return;
  const auto report = [loaded, request = BeginSlotRequest(slot, name)](Engine::Value, Node* object) {
    if (!request->isWanted) return DestroyMapObject(*object);
    // The same template may have been asked for twice during its download.
    if (Node* shown = request->slot ? request->slot->Find(object->Name()) : nullptr; shown && shown != object) {
      DestroyMapObject(*std::exchange(object, shown));
    }
    if (Assets::IsUsable(loaded)) loaded(object);
  };
  ResMgr::LoadPrefab(MapTemplatePath(folder, name), report, {}, &slot);
}

// False when the pool has nothing of that name, or its nodes went with the last scene.
bool ShowPooledObject(Node& slot, std::string_view name) {
  MVItemPool& pool = MapSlots().serverMapPool;
  Node* item = pool.HasItem(name) ? pool.GetItem(name, 0, true) : nullptr;
  if (item) MoveToOriginOf(&slot, item);
  return item;
}

}  // namespace

void MVMapUtil::InitPrefabRoot(Node* root) {
  MapSlots().mapPool.Init(root);
}

void MVMapUtil::SetActionPrefab(Node& root_trans, Text prefab_name, Loaded loaded_func, Text default_name) {
  if (!VacateSlot(root_trans, prefab_name, DestroyMapObject, loaded_func)) return;
  Node* copy = AddActionChild(root_trans, std::string(prefab_name));
  if (!copy) copy = AddActionChild(root_trans, std::string(default_name));
  if (copy && Assets::IsUsable(loaded_func)) loaded_func(copy);
}

void MVMapUtil::SetWildPrefab(Node* root_trans, Text prefab_name, Loaded loaded_func, Text path) {
  LoadIntoSlot(WorldMap::RequireNode(root_trans, path), kWildFolder, prefab_name, loaded_func);
}

void MVMapUtil::SetAnimPrefab(Node* root_trans, Text prefab_name, Loaded loaded_func, Text path) {
  LoadIntoSlot(WorldMap::RequireNode(root_trans, path), kAnimFolder, prefab_name, loaded_func);
}

void MVMapUtil::GetPrefab(Node& root_trans, Text prefab_name, Engine::Callback<void(Engine::Asset*)> load_func,
                          Text assets_name, Text default_name) {
  ReviseSlotRequests(root_trans, {});
  if (root_trans.ChildCount() > 0) DestroyMapObject(*root_trans.Child(0));
  if (ResMgr::GetPrefab(MapTemplatePath(kWildFolder, prefab_name), std::move(load_func), assets_name)) return;
  if (default_name.empty()) return;
  AddWildChild(&root_trans, ResMgr::GetPrefab(MapTemplatePath(kWildFolder, default_name)), default_name);
}

Node* MVMapUtil::AddChild(Node* parent, Engine::Object* obj, Text path) {
  return ResMgr::AddChild(POOL_TYPE::Prefab, path, parent, obj);
}

Node* MVMapUtil::AddWildChild(Node* parent, Engine::Object* obj, Text name) {
  return AddChild(parent, obj, MapTemplatePath(kWildFolder, name));
}

void MVSvrMapUtil::InitPrefabRoot(Node* root) {
  MapSlots().serverMapPool.Init(root);
}

void MVSvrMapUtil::SetPrefab(Node& root_trans, std::string_view path, std::string_view prefab_name) {
  if (!VacateSlot(root_trans, prefab_name, PoolServerMapObject) || ShowPooledObject(root_trans, prefab_name)) return;
  const auto show = [request = BeginSlotRequest(root_trans, prefab_name)](Engine::Value, Node* object) {
    PoolServerMapObject(*object);
    Node* slot = request->isWanted ? request->slot.Get() : nullptr;
    if (slot && !slot->Find(object->Name())) ShowPooledObject(*slot, object->Name());
  };
  ResMgr::LoadPrefab(std::string(path).append(prefab_name), show, {}, MapSlots().serverMapPool.GetParent());
}
