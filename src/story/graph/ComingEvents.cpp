/*
 * Works out which events a running story can still send and whether it can still end. Starting
 * from the running nodes, the constructor passes each step whose awaited events may all come,
 * collects what it sends and reaches its successors, until a round changes nothing. The queries
 * then read these finished sets without looking at the graph again.
 */
#include "story/graph/ComingEvents.h"

#include <algorithm>

#include "story/graph/FlowNodes.h"
#include "story/graph/StoryGraph.h"

namespace Story {
namespace {

std::unordered_set<std::string> SetOf(const std::vector<std::string>& events) {
  return {events.begin(), events.end()};
}

bool IsEnd(const StoryBaseNode* step) {
  return dynamic_cast<const EndNode*>(step) || dynamic_cast<const ChangeGraphNode*>(step);
}

}  // namespace

bool IsOnWayToEnd(const StoryBaseNode& step) {
  std::vector<const StoryBaseNode*> reached{&step};
  for (size_t index = 0; index < reached.size(); ++index) {
    if (IsEnd(reached[index])) return true;
    for (const StoryBaseNode* next : reached[index]->Successors()) {
      // Adding each step once makes the search end even where links form a circle.
      if (std::ranges::count(reached, next) == 0) reached.push_back(next);
    }
  }
  return false;
}

ComingEvents::ComingEvents(const StoryGraph& graph) {
  for (const Engine::GraphNode* node : graph.Nodes()) {
    const auto* step = dynamic_cast<const StoryBaseNode*>(node);
    if (step) m_ofSteps.merge(SetOf(step->EventsToSend()));
  }
  for (const StoryBaseNode* node : graph.RunningNodes()) {
    if (node) Reach(*node);
  }
  // Again and again, because a step may send what another one waits for.
  for (bool hasChanged = true; hasChanged;) {
    hasChanged = false;
    // Goes by index, because Reach may append to m_reached and move its entries. The reference to
    // the node stays valid, since the entries hold only pointers to it.
    for (size_t index = 0; index < m_reached.size(); ++index) {
      const StoryBaseNode& node = *m_reached[index].node;
      if (m_reached[index].isPassed || !CanPass(node)) continue;
      m_reached[index].isPassed = hasChanged = true;
      m_coming.merge(SetOf(node.EventsToSend()));
      for (const StoryBaseNode* next : node.Successors()) Reach(*next);
    }
  }
}

bool ComingEvents::MayCome(const std::string& event) const {
  // Say a step sends "door": it may come only once that step has been passed. If no step sends
  // "door", the answer is yes from the start.
  return m_coming.contains(event) || !m_ofSteps.contains(event);
}

bool ComingEvents::LeadToEnd() const {
  return std::ranges::any_of(m_reached, IsEnd, &Step::node);
}

void ComingEvents::Reach(const StoryBaseNode& node) {
  if (std::ranges::count(m_reached, &node, &Step::node) == 0) m_reached.push_back({&node});
}

bool ComingEvents::CanPass(const StoryBaseNode& node) const {
  return std::ranges::all_of(node.AwaitedEvents(), [&](const std::string& event) { return MayCome(event); });
}

}  // namespace Story
