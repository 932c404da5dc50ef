#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Asset;
}

// How a load stands.
enum class SafeLoadStatus : int32_t { Loading, Interrupted, Finished, Failed };

// The handle of a load that its caller may cancel. While it is loading it is registered under its pool and path, so
// that ResMgr::SafeUnload finds it. A cancelled load still fills the pool, but calls nobody.
class SafeLoadParam {
 public:
  using Delivery = Engine::Callback<void(Engine::Asset*)>;

  static std::shared_ptr<SafeLoadParam> Make(std::string_view type, std::string_view path, Delivery callBack);
  static void CancelAll(std::string_view type, std::string_view path);

  // Gives the load up. Nothing happens when it has ended already.
  void Cancel();
  // Ends the load with what was loaded. Nothing happens when it has ended already.
  void Finish(Engine::Asset* obj);

  // Whether it has ended with an asset; a cancelled load never does.
  bool isDone() const { return _status == SafeLoadStatus::Finished; }
  void SetStatus(SafeLoadStatus status) { _status = status; }

  int32_t _seq = 0;
  std::string _type, _path;
  Delivery _callBack;
  SafeLoadStatus _status = SafeLoadStatus::Loading;

  static void Describe(Engine::TypeInfo<SafeLoadParam>& type);

 private:
  void Unregister();
};
