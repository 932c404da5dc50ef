#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/graphs/GraphNode.h"
#include "engine/scene/Node.h"
#include "story/graph/NodeListeners.h"

class StoryGraph;

// How far a step of a story is.
enum class NodeStatus : int32_t { notEnter, Enter, Exit };

// A step of a story. Its graph enters it and updates it once a frame until it finishes, which it may do in its entry,
// in its update or in a listener. Its successors are entered inside that call, and may stop the graph or lead back to
// this very node: a kind does its own cleaning up before it finishes, or on values that it has taken before.
//
// A node that is running when its graph stops is abandoned instead: it enters nothing and sends nothing.
class StoryBaseNode : public Engine::GraphNode {
 public:
  using NodeList = std::vector<Engine::Ref<StoryBaseNode>>;

  // Whether the story has not reached the step yet, is in it, or has left it.
  NodeStatus curStatus = NodeStatus::notEnter;
  Engine::Ref<StoryGraph> curGraph;

  void Init() override;
  virtual void OnEnter();
  virtual void UpdateNode(float /*deltaTime*/) {}
  virtual void MoveNext() {}
  virtual void Reset() {}  // of the run-time fields
  virtual void OnFinish();
  void Abandon();

  // The designers' events without which the step doesn't end: those that are still missing, or before its entry all.
  virtual std::vector<std::string> AwaitedEvents() const { return {}; }
  // Those that it sends while it runs or at its end.
  virtual std::vector<std::string> EventsToSend() const { return {}; }
  virtual void OnGlobalEvent(const Engine::Value& /*event*/) {}
  // Whether the event was sent before the step was entered, and after it was left the last time.
  bool HasMissed(const std::string& event) const;
  // What the running step waits for when only a script can bring it. Empty when the player or time will end it.
  virtual std::string WaitsForScripts() const;

  // The player needs what lies in the scene, so the last picture of a video mustn't cover it.
  virtual bool NeedsScene() const { return false; }

  bool IsRunning() const;
  NodeList Successors() const;                    // of all output ports
  void LogError(std::string_view problem) const;  // with the graph's file and the node's name
  virtual std::string ToString() const;

  static void Describe(Engine::TypeInfo<StoryBaseNode>& type);

 protected:
  enum class PortSet : uint8_t { EnterAndExit, EnterOnly, ExitOnly };
  explicit StoryBaseNode(PortSet ports = PortSet::EnterAndExit);

  // Takes away what the node has made and the graph doesn't record.
  virtual void OnAbandoned() {}
  // Finishes with the nodes of one output port as the successors.
  void FinishThrough(const Engine::GraphPort& port);

  // False, with an error line, when the template or component that the node needs is missing. The node then ends, since
  // nothing would end it.
  bool Require(const Engine::Object* object, std::string_view what) const;

  // The screen or timeline that the running node shows and waits for.
  virtual Engine::Node* Shown() const { return nullptr; }
  // Whether an event names a screen or timeline that has gone since it was sent. That was another node's.
  static bool HasGone(const Engine::Value& shown);
  // False when the event that is being sent comes from what another node shows.
  bool TakesEvent() const;

  void AtDestruction() override;

  Story::NodeListeners m_listeners;  // removed when the node finishes or is abandoned

 private:
  void Leave(const NodeList* chosen);

  uint32_t m_entries = 0;
  uint32_t m_enteredAt = 0, m_leftAt = 0;  // by the count of the designers' events
};
