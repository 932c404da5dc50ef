#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "ui/legacy/widgets/Reward.h"

// Keeps a reward on a node, for the scripts that handle its clicks.
class RewardForm final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<RewardForm>& type);

  std::shared_ptr<Reward> m_reward;
};
