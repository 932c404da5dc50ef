/*
 * Keeps a registry of the loads in flight, so that a load can be called off by pool and path as
 * well as through its handle. Make enters a weak reference under the key, and Cancel or Finish
 * takes it out again. Whichever of the two comes first wins, since both act only while the status
 * is Loading.
 */
#include "assets/resources/SafeLoadParam.h"

#include <vector>

#include "engine/scene/FreshState.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Text.h"

namespace {

// A load that fails is never finished: it ends with its last holder, so the registry holds none.
struct SafeLoadState {
  int32_t _safeLoadSeq = 0;
  Engine::Dictionary<std::string, std::vector<std::weak_ptr<SafeLoadParam>>> _safeLoadDict;
};

SafeLoadState& SafeLoads() {
  return Engine::FreshState<SafeLoadState>();
}

// The type keeps its case: "Map" and "A/B" give "Map:a/b".
std::string SafeLoadKey(std::string_view type, std::string_view path) {
  return std::string(type) + ":" + Engine::ToLower(path);
}

}  // namespace

std::shared_ptr<SafeLoadParam> SafeLoadParam::Make(std::string_view type, std::string_view path, Delivery callBack) {
  const auto load = std::make_shared<SafeLoadParam>();
  load->_seq = SafeLoads()._safeLoadSeq++;
  load->_type = type;
  load->_path = path;
  load->_callBack = std::move(callBack);
  auto& pending = SafeLoads()._safeLoadDict[SafeLoadKey(type, path)];
  std::erase_if(pending, [](const auto& other) { return other.expired(); });
  pending.push_back(load);
  return load;
}

void SafeLoadParam::CancelAll(std::string_view type, std::string_view path) {
  const auto* pending = SafeLoads()._safeLoadDict.Find(SafeLoadKey(type, path));
  if (!pending) return;
  // Walks a copy, because Cancel erases from the registered list and may remove its key.
  for (const auto& registered : std::vector(*pending)) {
    if (const auto load = registered.lock()) load->Cancel();
  }
}

void SafeLoadParam::Cancel() {
  if (_status != SafeLoadStatus::Loading) return;
  Unregister();
  _status = SafeLoadStatus::Interrupted;
}

void SafeLoadParam::Finish(Engine::Asset* obj) {
  if (_status != SafeLoadStatus::Loading) return;
  // Unregistered and marked before the callback runs, so a SafeUnload from inside it cannot cancel
  // this load.
  Unregister();
  _status = SafeLoadStatus::Finished;
  _callBack(obj);
}

void SafeLoadParam::Unregister() {
  const std::string key = SafeLoadKey(_type, _path);
  auto* pending = SafeLoads()._safeLoadDict.Find(key);
  if (!pending) return;
  std::erase_if(*pending, [this](const auto& other) { return other.expired() || other.lock().get() == this; });
  if (pending->empty()) SafeLoads()._safeLoadDict.Remove(key);
}
