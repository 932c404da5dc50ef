#pragma once

#include "assets/resources/ResMgr.h"
#include "core/device/LevelFollowers.h"

namespace Assets {

// Keeps ResMgr's resource level in step with the device level that the scripts set.
class ResourceLevelFollower final : public LevelFollowers {
 public:
  void InitResourceLevel() override { ResMgr::InitResourceLevel(); }
};

}  // namespace Assets
