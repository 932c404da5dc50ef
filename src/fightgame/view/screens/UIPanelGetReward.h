#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Routine.h"
#include "engine/values/Dictionary.h"
#include "fightgame/view/panels/UIBase.h"

namespace MavoGame {

// The kinds of rewards that the screen can show.
enum class SLGRewardType : int32_t { Money = 1, Bullet = 2 };

// Rewards that rise and fade, one after another. Each child of "panel/dynamic" is the template of the kind whose number
// follows the first underscore of its name: "Reward_1". The copies are kept for later rewards.
class UIPanelGetReward final : public UIBase {
 public:
  using Nodes = std::vector<Engine::Ref<Engine::Node>>;

  void Init() override;
  void InitTemplate();
  void ShowPanel(bool toShow) override;  // a show plays money and then bullets

  void ShowRewardList(std::vector<SLGRewardType> rewards);
  Engine::Routine CoShowRewardList(std::vector<SLGRewardType> rewards);
  Engine::Node* GetReward(SLGRewardType type);  // null, with an error in the log, for a kind without a template

  void AddRewardToUnusedList(Engine::Node& node, SLGRewardType type);
  void AddRewardToUsingList(Engine::Node& node, SLGRewardType type);
  void RemoveRewardFromUnusedList(Engine::Node& node, SLGRewardType type);
  void RemoveRewardFromUsingList(Engine::Node& node, SLGRewardType type);

  static void Describe(Engine::TypeInfo<UIPanelGetReward>& type);

  Engine::Dictionary<int32_t, Engine::Ref<Engine::Node>> templates;
  Engine::Dictionary<int32_t, Nodes> unusedGOs, usingGOs;
  Engine::Ref<Engine::Node> dynamicRoot;
  Engine::Vector3 moveToDest{0, -200, 0};

 private:
  void Fly(Engine::Node& node, SLGRewardType type);
  void Land(Engine::Node& node, SLGRewardType type);
};

}  // namespace MavoGame
