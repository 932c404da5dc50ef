#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "story/graph/Countdown.h"
#include "story/graph/StoryBaseNode.h"

// The nodes that show nothing: they begin, end, delay or hand over the story.

// Where a story begins.
class StartNode final : public StoryBaseNode {
 public:
  StartNode() : StoryBaseNode(PortSet::ExitOnly) {}
  void OnEnter() override;
  void MoveNext() override { OnFinish(); }
  std::string ToString() const override { return "节点StartNode"; }

  static void Describe(Engine::TypeInfo<StartNode>& type);
};

// Where a story ends.
class EndNode final : public StoryBaseNode {
 public:
  EndNode() : StoryBaseNode(PortSet::EnterOnly) {}
  void OnEnter() override;
  void MoveNext() override { OnFinish(); }

  static void Describe(Engine::TypeInfo<EndNode>& type);
};

// Ends its graph without a completion, and starts the other one. Without another one the story is complete.
class ChangeGraphNode final : public StoryBaseNode {
 public:
  // The story that goes on.
  Engine::Ref<StoryGraph> GraphPrefab;

  ChangeGraphNode() : StoryBaseNode(PortSet::EnterOnly) {}
  void OnEnter() override;

  static void Describe(Engine::TypeInfo<ChangeGraphNode>& type);
};

// How long a step of the story waits, and how much of that has passed.
struct WaitData {
  float waitTime = 0;    // seconds
  int32_t progress = 0;  // percent

  int32_t Progress() const { return progress; }
  static void Describe(Engine::TypeInfo<WaitData>& type);
};

// Does nothing for some time.
class WaitNode final : public StoryBaseNode {
 public:
  std::shared_ptr<WaitData> data;

  void OnEnter() override;
  void UpdateNode(float deltaTime) override;
  void Reset() override;
  void OnFinish() override;

  static void Describe(Engine::TypeInfo<WaitNode>& type);

 private:
  Story::Countdown<float> m_countdown;
};

// Starts a stage of the fight game and waits until it is over, whether it was won, lost or left. A story that ends
// before takes the stage along.
class FightGameNode final : public StoryBaseNode {
 public:
  // The stage, by its number in the table of maps.
  int32_t mapId = 0;

  void OnEnter() override;
  void Reset() override { m_isOver = false; }
  std::string WaitsForScripts() const override;
  bool NeedsScene() const override { return true; }

  static void Describe(Engine::TypeInfo<FightGameNode>& type);

 private:
  void OnAbandoned() override;
  void OnGameOver(const Engine::Value& result);

  bool m_isStarting = false, m_isOver = false;
};
