#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/LoadRequest.h"

namespace Engine {

// Test control over loading: which loads run, when they end, and which of them fail.
class LoadControl {
 public:
  // The asynchronous loads in progress, by asset name or bundle path.
  static std::vector<std::string> Running();
  // Held loads end only when they are told to, in any order.
  static void Hold();
  static void Finish(std::string_view name);
  static void Release();  // finishes all held loads and stops holding

  // Makes the next load of that name (an asset's name or path, or a bundle's path) fail as damaged: a synchronous load
  // throws, an asynchronous one gives null.
  static void FailNext(std::string_view name);
  static void ThrowIfToFail(std::string_view name);  // for loaders

  // Names of the assets and bundles that were unloaded, in order.
  static const std::vector<std::string>& Unloaded();
  static void NoteUnloaded(std::string_view name);

 private:
  friend class LoadRequest;
  static void Enter(const std::shared_ptr<LoadRequest>& request);
};

}  // namespace Engine
