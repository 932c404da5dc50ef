#pragma once

#include <string>
#include <vector>

#include "story/graph/BaseEventNode.h"

namespace Engine {
class Node;
class Template;
}  // namespace Engine

// The nodes that put a template on the screen or into the scene. Without it they log an error and go on. So they do
// when somebody destroys the screen whose tap they wait for, or when nothing on it can be tapped.

// Shows its talk when the gate opens, until it is tapped.
class TalkNode final : public BaseEventNode {
 public:
  // The template of the talk.
  Engine::Ref<Engine::Template> talkContext;

  void OnEnter() override;
  void OnEnterConditionMet() override;
  void UpdateNode(float deltaTime) override;
  void Reset() override { curTalkGo = nullptr; }
  void OnFinish() override;

  static void Describe(Engine::TypeInfo<TalkNode>& type);

 private:
  Engine::Node* Shown() const override { return curTalkGo; }
  void OnTalkEnd(const Engine::Value& value);

  Engine::Ref<Engine::Node> curTalkGo;
};

// One of the answers that the player can choose.
struct OptionData {
  std::string Description;  // a designer's note: the choice's template has its own texts

  static void Describe(Engine::TypeInfo<OptionData>& type);
};

// Shows a choice, and goes on through the port "exitList N" of the chosen option. When nothing can be chosen it takes
// the first one that leads somewhere.
class OptionNode final : public StoryBaseNode {
 public:
  // The template of the choice.
  Engine::Ref<Engine::Template> UIPrefab;
  // The options, in their order.
  std::vector<OptionData> exitList;

  OptionNode() : StoryBaseNode(PortSet::EnterOnly) { AddOutputs("exitList"); }
  void Init() override;
  void OnEnter() override;
  void UpdateNode(float deltaTime) override;
  void Reset() override { curUIGo = nullptr; }

  static void Describe(Engine::TypeInfo<OptionNode>& type);

 private:
  Engine::Node* Shown() const override { return curUIGo; }
  void OnSelect(const Engine::Value& value);
  void TakeFirstOption();

  Engine::Ref<Engine::Node> curUIGo;
};

// Shows its screen from the entry until the gate opens, and lets a CloseAnimation on it play before it finishes.
// Without events it finishes before the screen is made, which then stays until the graph's exit.
class EventUINode final : public BaseEventNode {
 public:
  // The template of the screen.
  Engine::Ref<Engine::Template> UIPrefab;

  void OnEnter() override;
  void OnEnterConditionMet() override;
  void UpdateNode(float deltaTime) override;
  void Reset() override;
  void OnFinish() override;

  static void Describe(Engine::TypeInfo<EventUINode>& type);

 private:
  Engine::Ref<Engine::Node> ui;
  bool playing = false;  // the close animation
};

// Puts content into the scene when the gate opens. It stays until the graph's exit.
class LoadResNode final : public BaseEventNode {
 public:
  // The template of the content.
  Engine::Ref<Engine::Template> ResPrefab;

  void OnEnterConditionMet() override;

  static void Describe(Engine::TypeInfo<LoadResNode>& type);
};
