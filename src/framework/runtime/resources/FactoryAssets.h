#pragma once

#include "assets/FightGameAssets.h"
#include "framework/runtime/resources/Resource.h"

namespace MavoGame {

// Lets ResMgr load the fight game's resources for other modes of the game.
class FactoryAssets : public FightGameAssets {
 public:
  void Load(int32_t id, Engine::Callback<void(bool isFound)> callback) override;
  Engine::Node* Instantiate(int32_t id) override;
  void Release(int32_t id) override;

 private:
  std::shared_ptr<Resource> Delivered(int32_t id) const;

  Engine::Dictionary<int32_t, std::weak_ptr<Resource>> m_delivered;  // the last one of each id
};

}  // namespace MavoGame
