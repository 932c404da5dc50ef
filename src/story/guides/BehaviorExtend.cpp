/*
 * Finds a tree's guide task and attaches callbacks to the tree's end.
 */
#include "story/guides/BehaviorExtend.h"

#include <utility>

#include "engine/device/Log.h"

namespace BTGuide::BehaviorExtend {

GuideOpera* GetGuideOpera(const Engine::BehaviourTree& tree) {
  const std::vector<GuideOpera*> operas = tree.TasksOf<GuideOpera>();
  return operas.empty() ? nullptr : operas.front();
}

EndHandler AddBehaviorEnd(Engine::BehaviourTree& tree, EndHandler action) {
  // The tree holds this wrapper and not the action itself, so removal needs the returned handler.
  return tree.ended.Add([action = std::move(action)](Engine::BehaviourTree* ended) {
    // A dead callback is logged and skipped, but stays attached.
    if (action.IsDead()) return Engine::Log::Error("func has been disposed");
    action(ended);
  });
}

void RemoveBehaviorEnd(Engine::BehaviourTree& tree, const EndHandler& handler) {
  tree.ended.Remove(handler);
}

}  // namespace BTGuide::BehaviorExtend
