/*
 * Carries a step through its life: an entry stamps and resets it, a finish hands it to the graph,
 * which enters the successors, and abandoning ends it without any. The stamps are counts of the
 * stories' events, from which HasMissed tells whether an event fell between two visits. When
 * several running nodes show something, TakesEvent settles whose event it is. A node counts as
 * running only while its graph lists it.
 */
#include "story/graph/StoryBaseNode.h"

#include <algorithm>

#include "engine/device/ContentMistakes.h"
#include "engine/device/Log.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"
#include "story/graph/StoryGraph.h"

namespace {

void AddStoryNodes(const Engine::GraphPort& port, StoryBaseNode::NodeList& nodes) {
  for (const Engine::GraphPort::Connection& connection : port.connections) {
    // Connections to nodes of another kind fail the cast and are left out.
    if (auto* node = dynamic_cast<StoryBaseNode*>(connection.node.Get())) nodes.emplace_back(node);
  }
}

}  // namespace

StoryBaseNode::StoryBaseNode(PortSet ports) {
  if (ports != PortSet::ExitOnly) AddInput("enter");
  if (ports != PortSet::EnterOnly) AddOutput("exit");
}

void StoryBaseNode::Init() {
  curStatus = NodeStatus::notEnter;
  GraphNode::Init();
  curGraph = dynamic_cast<StoryGraph*>(GetGraph());
  if (!curGraph) Engine::ReportMistake("graph不是相应的类型  检查是否用错了位置");
}

void StoryBaseNode::OnEnter() {
  ++m_entries;
  m_enteredAt = EventManager::GetInstance()->EventCount();
  curStatus = NodeStatus::Enter;
  Reset();
  Engine::Log::Info("节点开始" + ToString());
}

void StoryBaseNode::OnFinish() {
  Leave(nullptr);
}

void StoryBaseNode::FinishThrough(const Engine::GraphPort& port) {
  NodeList chosen;
  AddStoryNodes(port, chosen);
  Leave(&chosen);
}

// Without a chosen list the graph enters the nodes of all output ports. After the graph's call
// this node may have been entered again or the run may be over, so nothing here may rely on the
// old state.
void StoryBaseNode::Leave(const NodeList* chosen) {
  const uint32_t entries = m_entries;
  // Stamped before the successors run, so that events they send count as sent after this node was
  // left.
  m_leftAt = EventManager::GetInstance()->EventCount();
  curStatus = NodeStatus::Exit;
  if (curGraph) curGraph->OnNodePlayFinish(*this, chosen);
  // When the successors have led back here, the listeners belong to the new entry.
  if (m_entries == entries) m_listeners.Clear();
}

void StoryBaseNode::Abandon() {
  curStatus = NodeStatus::Exit;
  // Removed before OnAbandoned, whose own events could otherwise come back to this node and finish
  // it.
  m_listeners.Clear();
  OnAbandoned();
  Reset();
}

void StoryBaseNode::AtDestruction() {
  if (IsRunning()) Abandon();
  // A node that is no longer running can still have listeners while its successors are being
  // entered.
  m_listeners.Clear();
}

bool StoryBaseNode::IsRunning() const {
  return curGraph && curGraph->IsRunning(*this);
}

StoryBaseNode::NodeList StoryBaseNode::Successors() const {
  NodeList nodes;
  for (const Engine::GraphPort& port : Ports()) {
    if (port.direction == Engine::GraphPort::Direction::Out) AddStoryNodes(port, nodes);
  }
  return nodes;
}

std::string StoryBaseNode::ToString() const {
  return Engine::Value(const_cast<StoryBaseNode*>(this)).Text();
}

std::string StoryBaseNode::WaitsForScripts() const {
  const Engine::Node* shown = Shown();
  if (shown && !shown->IsActiveInHierarchy()) return "\"" + shown->Name() + "\", which is hidden";
  const std::vector<std::string> events = AwaitedEvents();
  return events.empty() ? "" : "the event \"" + Engine::Join(events, "\", \"") + "\"";
}

bool StoryBaseNode::HasMissed(const std::string& event) const {
  const uint32_t sent = EventManager::GetInstance()->LastEvent(event);
  // Left at 4 and entered at 9, the node has missed an event numbered 6, but not 3 or 10. The
  // number 0 is never a miss.
  return sent > m_leftAt && sent <= m_enteredAt;
}

bool StoryBaseNode::HasGone(const Engine::Value& shown) {
  return shown.GetKind() == Engine::Value::Kind::Object && !shown.AsObject();
}

bool StoryBaseNode::TakesEvent() const {
  EventManager& bus = *EventManager::GetInstance();
  const Engine::Node* source = bus.Source();
  const auto shows = [&](const StoryBaseNode* node) {
    const Engine::Node* shown = node ? node->Shown() : nullptr;
    return source && shown && source->IsBelow(*shown);
  };
  // An event from this node's own screen is taken. Any other is accepted only if nobody has taken
  // it and no running node shows its source, and it stays untaken, so several nodes may react to
  // it.
  if (!shows(this)) return !bus.IsTaken() && curGraph && std::ranges::none_of(curGraph->RunningNodes(), shows);
  bus.Take();
  return true;
}

void StoryBaseNode::LogError(std::string_view problem) const {
  const std::string_view graph = curGraph ? std::string_view(curGraph->Path()) : "";
  Engine::ReportMistake(Engine::Format("In the story graph \"{0}\" the node \"{1}\" {2}.", graph, Name(), problem));
}

bool StoryBaseNode::Require(const Engine::Object* object, std::string_view what) const {
  if (!object) LogError(std::string("has no ").append(what));
  return object;
}
