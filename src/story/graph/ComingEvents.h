#pragma once

#include <string>
#include <unordered_set>
#include <vector>

class StoryBaseNode;
class StoryGraph;

namespace Story {

// Whether links lead from the step to the end of the story, or to another one that follows.
bool IsOnWayToEnd(const StoryBaseNode& step);

// Which designers' events the steps of a running story can still send: those that run, and all that these lead to. It
// is hopeful about what it can't know: the player may choose any option, and an event that no step sends may always
// come, from a script or an animation.
class ComingEvents {
 public:
  explicit ComingEvents(const StoryGraph& graph);

  bool MayCome(const std::string& event) const;
  // The steps can reach the story's end.
  bool LeadToEnd() const;

 private:
  struct Step {
    const StoryBaseNode* node;
    bool isPassed = false;
  };
  void Reach(const StoryBaseNode& node);
  bool CanPass(const StoryBaseNode& node) const;

  std::vector<Step> m_reached;
  std::unordered_set<std::string> m_ofSteps, m_coming;
};

}  // namespace Story
