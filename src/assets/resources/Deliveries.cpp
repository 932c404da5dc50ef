/*
 * Wraps the callbacks of loads, so that a loaded asset arrives as the object itself, a copy or a
 * node in the scene, and a dead callback is passed over. Wrappers for nodes can be nested: each
 * does its preparing step and then hands the node on through Tell. Instances are registered with
 * their pool under the path of their bundle and finished before the caller sees them.
 */
#include "assets/resources/Deliveries.h"

#include "assets/AssetsUi.h"
#include "assets/pools/ObjectPoolPro.h"
#include "core/device/DeviceManager.h"
#include "core/scene/Effects.h"
#include "core/scene/NodeWork.h"
#include "engine/content/Instantiate.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Guarded.h"
#include "engine/values/ClassInfo.h"

using Engine::Asset;
using Engine::Node;
using Engine::Value;

namespace {

// The components of the world map stand in a later folder, so they are known here by their described names.
std::vector<Engine::Component*> ComponentsNamed(Node& root, std::string_view className, bool withInactive) {
  // A class that isn't registered gives an empty list, so the callers simply have nothing to
  // switch off.
  const Engine::ClassInfo* wanted = Engine::ClassRegistry::Instance().Find(className);
  if (!wanted) return {};
  std::vector<Engine::Component*> found = root.GetAllBelow<Engine::Component>(withInactive);
  std::erase_if(found, [&](const Engine::Component* component) { return !component->Class().Is(*wanted); });
  return found;
}

// Runs `prepare` on an instance before the caller gets it.
ResMgr::NodeCallback Preparing(void (*prepare)(Node&), ResMgr::NodeCallback callback) {
  // A dead callback is returned unwrapped, so that whoever checks it later still sees that it is
  // dead.
  if (callback.IsDead()) return callback;
  return [prepare, callback = std::move(callback)](Value param, Node* node) {
    // A null node skips the preparation but is still passed on, so the caller hears of it.
    if (node) prepare(*node);
    Assets::Tell(callback, std::move(param), node);
  };
}

}  // namespace

namespace Assets {

ResMgr::AssetCallback DeliverObject(ResMgr::AssetCallback callback) {
  return [callback = std::move(callback)](Asset* object) {
    if (object) Assets::Tell(callback, object);
  };
}

ResMgr::AssetCallback DeliverCopy(ResMgr::CopyCallback callback) {
  return [callback = std::move(callback)](Asset* object) {
    // The callback is checked before the copy is made, so none is left without an owner. Unlike
    // Tell, this call has no guard, and an error in the callback goes on to the loader.
    if (object && IsUsable(callback) && callback) callback(Engine::Instantiate(static_cast<Engine::Object&>(*object)));
  };
}

ResMgr::NodeCallback WithLowProfile(ResMgr::NodeCallback callback) {
  // The device is asked when the callback is wrapped, not when the asset arrives.
  if (!ResMgr::IsLowProfileDevice()) return callback;
  return Preparing([](Node& node) { ResMgr::SetLowProfile(&node); }, std::move(callback));
}

ResMgr::NodeCallback WithStillShaders(ResMgr::NodeCallback callback) {
  if (!ResMgr::IsLowProfileDevice()) return callback;
  const auto stopShaderTime = [](Node& scene) {
    // Only setters on active nodes are looked for, and only the first of them is switched off.
    const auto setters = ComponentsNamed(scene, "ShaderSetGlobalVector", false);
    if (!setters.empty()) setters.front()->SetEnabled(false);
  };
  return Preparing(stopShaderTime, std::move(callback));
}

// Catches its own errors, since Preparing calls it without a guard: an effect that can't be
// adapted still reaches its callback.
void AdaptToWindow(Node& effect, Node* clipped) {
  Engine::Guarded([&] {
    AssetsUi::Current().AdaptEffect(effect);
    if (clipped) AssetsUi::Current().UpdateClip(*clipped);
  });
}

void ClipInKitPanel(Node& node) {
  Engine::Guarded([&] { AssetsUi::Current().UpdateKitClip(node); });
}

// Without a pool the instance is made all the same, but isn't registered.
Node* MakeInstance(ObjectPoolPro* pool, std::string_view path, Asset& original, Node* parent) {
  Node* instance = InstantiateUnder(parent, &original);
  instance->SetName(original.Name());
  if (pool) pool->AddTrans(path, instance);
  return instance;
}

}  // namespace Assets

// The load may answer after this call has ended, so the path is copied and the pool held weakly.
// If the pool has gone by then, lock gives null and MakeInstance leaves out the registration.
ResMgr::AssetCallback ResMgr::AddChildCallBack(ObjectPoolPro& pro, Text path, Node* parent, Value param,
                                               NodeCallback call_back) {
  return [pool = pro.weak_from_this(), path = std::string(path), parent = Engine::Ref<Node>(parent),
          param = std::move(param), call_back = std::move(call_back)](Asset* object) {
    // No instance is made for a caller who has gone.
    if (!object || !parent || !Assets::IsUsable(call_back)) return;
    // The pointer from lock lives until the end of this statement and keeps the pool alive during
    // the call.
    Node* instance = Assets::MakeInstance(pool.lock().get(), path, *object, parent);
    // Comes before the callback, so that the caller can still change what is shown.
    SplitTransLevel(instance);
    call_back(param, instance);
  };
}

ResMgr::AssetCallback ResMgr::PreLoadedCallBack(Value param, ParamCallback call_back) {
  return [param = std::move(param), call_back = std::move(call_back)](Asset* object) {
    if (object) Assets::Tell(call_back, param);
  };
}

ResMgr::NodeCallback ResMgr::LoadAdaptEffect(NodeCallback call_back) {
  // The effect's parent is what gets clipped, so the instance must already hang in its place when
  // this runs.
  return Preparing([](Node& effect) { Assets::AdaptToWindow(effect, effect.Parent()); }, std::move(call_back));
}

// For a null object the mistake is reported and the callback isn't called.
Node* ResMgr::InstantceCallBack(ObjectPoolPro& pro, Text path, Value param, NodeCallback call_back, Asset* obj,
                                Node* parent) {
  if (!obj) {
    Engine::ReportMistake("obj null" + std::string(path));
    return nullptr;
  }
  // Unlike the instances of AddChildCallBack it keeps the layers of its template.
  const Engine::Ref<Node> instance = Engine::Instantiate(OriginalNode(*obj), parent);
  pro.AddTrans(path, instance);
  instance->SetName(obj->Name());
  // The placement is reset before the callback runs; afterwards it would undo what the caller has
  // set.
  ResetPlacement(*instance);
  Assets::Tell(call_back, std::move(param), instance);
  return instance;
}

void ResMgr::SplitTransLevel(Node* node) {
  if (node && !DeviceManager::IsHighLevel()) SetActiveSelf(node->Find("high"), false);
}

// Drivers on inactive nodes are switched off as well, since they may be shown later. The "::" at
// the end picks the free function; without it the method would call itself.
void ResMgr::SetLowProfile(Node* node) {
  if (!node) return;
  for (const char* className : {"ParticleIgnoreTimeScale", "ParticleSystemUnscaledTime"}) {
    for (Engine::Component* driver : ComponentsNamed(*node, className, true)) driver->SetEnabled(false);
  }
  ::SetLowProfile(node);
}
