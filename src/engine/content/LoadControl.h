#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/LoadRequest.h"

namespace Engine {

// The other side of all loading, for tests: which loads run, when they end, and which of them fail.
class LoadControl {
 public:
  // Later loads that run now, by name: of an asset, or the path of a bundle.
  static std::vector<std::string> Running();
  // Held loads end only when they are told to, in any order.
  static void Hold();
  static void SetProgress(std::string_view name, float progress);
  static void Finish(std::string_view name);
  static void Release();  // ends all and holds none any more

  // The next load of that name (an asset's, bare or with its path, or a bundle's path) finds damage: it throws, or gives
  // null when it comes later.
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
