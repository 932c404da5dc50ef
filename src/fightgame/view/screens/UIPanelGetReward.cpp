/*
 * Plays rewards as nodes that rise and fade on a panel, and keeps the nodes for reuse. A show
 * starts a coroutine that takes an idle node for each kind, or copies the kind's template, and
 * sends it flying. The nodes move between an idle and a flying list, both keyed by the kind's
 * number. The end of the fade returns a node to the idle list, and so does a hide. InitTemplate
 * has to run before the first show, as it collects the templates.
 */
#include "fightgame/view/screens/UIPanelGetReward.h"

#include <utility>

#include "engine/canvas/CanvasGroup.h"
#include "engine/content/Instantiate.h"
#include "engine/device/ContentMistakes.h"
#include "engine/motion/Tweens.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"

namespace MavoGame {
namespace {

constexpr float kRewardPhaseSeconds = 0.3f;  // it rises, stays and fades for this long each
constexpr double kSecondsBetweenRewards = 0.6;
constexpr Engine::Vector3 kRewardStart{0, -300, 0};

int32_t KeyOfReward(SLGRewardType type) {
  return static_cast<int32_t>(type);
}

Engine::TweenHandle FadeReward(Engine::CanvasGroup* group, float alpha) {
  return Engine::Tweens::To<float>({group, &Engine::CanvasGroup::Alpha}, {group, &Engine::CanvasGroup::SetAlpha}, alpha,
                                   kRewardPhaseSeconds)
      ->SetEase(Engine::Ease::Linear)
      ->SetTarget(group);
}

}  // namespace

void UIPanelGetReward::Init() {
  UIBase::Init();
  InitTemplate();
}

void UIPanelGetReward::InitTemplate() {
  if (!FindParts({{"panel/dynamic", dynamicRoot}})) return;
  for (Engine::Node* child : std::vector(dynamicRoot->Children())) {
    child->SetActive(false);
    // "Reward_1" splits into "Reward" and "1" and becomes the template of kind 1. A child without
    // a number there is hidden all the same but is no template.
    const std::vector<std::string_view> words = Engine::Split(child->Name(), "_");
    if (const auto kind = words.size() > 1 ? Engine::ReadInt32(words[1]) : std::nullopt) templates.Set(*kind, child);
  }
}

void UIPanelGetReward::ShowPanel(bool toShow) {
  UIBase::ShowPanel(toShow);
  if (toShow) return ShowRewardList({SLGRewardType::Money, SLGRewardType::Bullet});
  for (const int32_t kind : usingGOs.Keys()) {
    // The list is emptied before the loop, so nothing has to be erased from it node by node.
    const Nodes flying = std::exchange(usingGOs[kind], {});
    for (auto node = flying.rbegin(); node != flying.rend(); ++node) {
      if (!*node) continue;
      // Both tweens have to stop, or the fade's end would call Land and put the node into the idle
      // list a second time.
      Engine::Tweens::Kill(*node);
      if (auto* group = (*node)->Get<Engine::CanvasGroup>()) Engine::Tweens::Kill(group);
      AddRewardToUnusedList(**node, static_cast<SLGRewardType>(kind));
    }
  }
}

void UIPanelGetReward::ShowRewardList(std::vector<SLGRewardType> rewards) {
  StartRoutine(CoShowRewardList(std::move(rewards)));
}

// The list is taken by value because the coroutine goes on after its caller has returned. A kind
// without a template is skipped without a wait.
Engine::Routine UIPanelGetReward::CoShowRewardList(std::vector<SLGRewardType> rewards) {
  for (const SLGRewardType type : rewards) {
    Engine::Node* node = GetReward(type);
    if (!node) continue;
    Fly(*node, type);
    co_await Engine::Seconds(kSecondsBetweenRewards);
  }
}

void UIPanelGetReward::Fly(Engine::Node& node, SLGRewardType type) {
  auto* group = node.GetOrAdd<Engine::CanvasGroup>();
  node.SetLocalPosition(kRewardStart);
  group->SetAlpha(0);
  FadeReward(group, 1);
  const Engine::Callback<void()> land{this, [this, &node, type] { Land(node, type); }};
  Engine::Tweens::MoveLocalTo(&node, moveToDest, kRewardPhaseSeconds)
      ->SetEase(Engine::Ease::OutQuad)
      ->OnComplete({group, [group, land] { FadeReward(group, 0)->SetDelay(kRewardPhaseSeconds)->OnComplete(land); }});
}

void UIPanelGetReward::Land(Engine::Node& node, SLGRewardType type) {
  AddRewardToUnusedList(node, type);
  RemoveRewardFromUsingList(node, type);
}

Engine::Node* UIPanelGetReward::GetReward(SLGRewardType type) {
  Nodes& idle = unusedGOs[KeyOfReward(type)];
  // References to destroyed nodes compare equal to null and are dropped before one is chosen.
  std::erase(idle, nullptr);
  Engine::Node* node = idle.empty() ? nullptr : idle.front().Get();
  if (node) {
    RemoveRewardFromUnusedList(*node, type);
  } else if (const auto* original = templates.Find(KeyOfReward(type)); original && *original) {
    node = Engine::Instantiate(**original, dynamicRoot);
  } else {
    Engine::ReportMistake(Engine::Format("UIPanelGetReward: the reward kind {0} has no template", KeyOfReward(type)));
    return nullptr;
  }
  // Templates and idle nodes are inactive, so a copy and a reused node both need this.
  node->SetActive(true);
  AddRewardToUsingList(*node, type);
  return node;
}

void UIPanelGetReward::AddRewardToUnusedList(Engine::Node& node, SLGRewardType type) {
  node.SetActive(false);
  unusedGOs[KeyOfReward(type)].push_back(&node);
}

void UIPanelGetReward::AddRewardToUsingList(Engine::Node& node, SLGRewardType type) {
  usingGOs[KeyOfReward(type)].push_back(&node);
}

void UIPanelGetReward::RemoveRewardFromUnusedList(Engine::Node& node, SLGRewardType type) {
  // Find avoids making a list for a kind that has none. Erasing a node that is not in the list
  // does nothing.
  if (Nodes* idle = unusedGOs.Find(KeyOfReward(type))) std::erase(*idle, &node);
}

void UIPanelGetReward::RemoveRewardFromUsingList(Engine::Node& node, SLGRewardType type) {
  if (Nodes* flying = usingGOs.Find(KeyOfReward(type))) std::erase(*flying, &node);
}

}  // namespace MavoGame
