#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"

namespace MavoGame {

// For developers: in a scene that has it, it notes the resources that a fight loads although its scene was complete.
// They belong into the scene's preload lists.
class ResPreloadChecker final : public Engine::Component {
 public:
  static inline Engine::Ref<ResPreloadChecker> Instance;
  static ResPreloadChecker* GetInstance() { return Instance; }

  void OnCreated() override { Instance = this; }
  void StatisticResId(int32_t resId);
  void AddId2Dic(const std::string& kind, int32_t id);
  void DisplayAllResInfo() const;

  static void Describe(Engine::TypeInfo<ResPreloadChecker>& type);

 private:
  Engine::Dictionary<std::string, std::vector<int32_t>> allTypeResIDs;
};

}  // namespace MavoGame
