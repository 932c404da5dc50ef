#include "story/graph/ComingEvents.h"

#include <algorithm>

#include "story/graph/StoryGraph.h"

namespace Story {
namespace {

void Append(std::vector<std::string>& all, const std::vector<std::string>& more) {
  all.insert(all.end(), more.begin(), more.end());
}

}  // namespace

ComingEvents::ComingEvents(const StoryGraph& graph) {
  for (const Engine::GraphNode* node : graph.Nodes()) {
    if (const auto* step = dynamic_cast<const StoryBaseNode*>(node)) Append(m_ofSteps, step->EventsToSend());
  }
  for (const StoryBaseNode* node : graph.RunningNodes()) {
    if (node) Reach(*node);
  }
  while (PassOne()) {
  }
}

bool ComingEvents::MayCome(const std::string& event) const {
  return std::ranges::count(m_coming, event) > 0 || std::ranges::count(m_ofSteps, event) == 0;
}

void ComingEvents::Reach(const StoryBaseNode& node) {
  if (std::ranges::count(m_reached, &node, &Step::node) == 0) m_reached.push_back({&node});
}

// False when the steps that are left wait for events that don't come.
bool ComingEvents::PassOne() {
  const auto step = std::ranges::find_if(m_reached, [&](const Step& reached) {
    return !reached.isPassed &&
           std::ranges::all_of(reached.node->AwaitedEvents(), [&](const std::string& event) { return MayCome(event); });
  });
  if (step == m_reached.end()) return false;
  step->isPassed = true;
  const StoryBaseNode& node = *step->node;
  Append(m_coming, node.EventsToSend());
  for (const StoryBaseNode* next : node.Successors()) Reach(*next);
  return true;
}

}  // namespace Story
