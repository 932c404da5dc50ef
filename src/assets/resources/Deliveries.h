#pragma once

#include <utility>

#include "assets/resources/ResMgr.h"
#include "engine/device/Guarded.h"
#include "engine/device/Log.h"

// The ways in which a loaded asset reaches its caller, beside those that ResMgr shows to scripts.
namespace Assets {

// Whether a callback may be called. One whose script state was closed is reported.
template <class Callback>
bool IsUsable(const Callback& callback) {
  if (callback.IsDead() && callback.Script()) Engine::Log::Error("func has been disposed");
  return !callback.IsDead();
}

// Calls it unless it is dead. An error is logged: the same load may also answer later, when the caller is gone.
template <class Callback, class... Args>
void Tell(const Callback& callback, Args&&... args) {
  if (IsUsable(callback)) Engine::Guarded([&] { callback(std::forward<Args>(args)...); });
}

// The object itself, and a plain copy of it.
ResMgr::AssetCallback DeliverObject(ResMgr::AssetCallback callback);
ResMgr::AssetCallback DeliverCopy(ResMgr::CopyCallback callback);

// On a device of the low level these make an instance cheaper before the callback gets it.
ResMgr::NodeCallback WithLowProfile(ResMgr::NodeCallback callback);
ResMgr::NodeCallback WithStillShaders(ResMgr::NodeCallback callback);

// Fits an effect into the sorting of its window, and clips what lies below `clipped`. An error is only logged.
void AdaptToWindow(Engine::Node& effect, Engine::Node* clipped);
void ClipInKitPanel(Engine::Node& node);

// An instance that is named like its template and registered as a user of its bundle.
Engine::Node* MakeInstance(ObjectPoolPro* pool, std::string_view path, Engine::Asset& original, Engine::Node* parent);

}  // namespace Assets
