#pragma once

#include <string>
#include <vector>

#include "story/graph/StoryBaseNode.h"

namespace Story {

// The designers' events that a node still waits for. A name that is listed twice must arrive twice.
struct AwaitedEvents {
  std::vector<std::string> names;

  // Crosses the event off. False when it isn't awaited, as a value that is no string never is.
  bool Arrive(const Engine::Value& event);
};

}  // namespace Story

// A node with a gate, which opens when all its EnterEvents have arrived since its entry: at once when it has none. When
// it finishes it sends its SendEvents, after its successors have been entered, so that those can hear them.
class BaseEventNode : public StoryBaseNode {
 public:
  // The designers' events for which the step waits, and those that it sends at its end.
  std::vector<std::string> EnterEvents, SendEvents;

  void OnEnter() override;
  void OnFinish() override;
  void OnGlobalEvent(const Engine::Value& value) override;
  virtual void OnEnterConditionMet() {}
  std::vector<std::string> AwaitedEvents() const override;
  std::vector<std::string> EventsToSend() const override { return SendEvents; }

  static void Describe(Engine::TypeInfo<BaseEventNode>& type);

 protected:
  using StoryBaseNode::StoryBaseNode;
  void DispatchSendEvents() const;

  bool isEnter = false;  // the gate is open

 private:
  void OpenGate();

  Story::AwaitedEvents enterList;
};
