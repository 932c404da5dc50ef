#pragma once

#include <string>
#include <string_view>

#include "base/tween/Motion.h"
#include "engine/scene/Component.h"

namespace TweenActions {

// Runs one motion on its node, in game time. A new one replaces the running one.
template <class Family>
class Tween : public Engine::Component {
 public:
  // Starts a motion on the node, in place of the one that runs there. The tag is for IsRunning.
  static void Run(Engine::Node* go, MotionPtr<Family> action, std::string_view tag = "");
  // Ends the node's motion where it is.
  static void Stop(Engine::Node* go);
  // Whether a motion with that tag moves the node; without a tag, whether one does that was run without.
  static bool IsRunning(Engine::Node* go, std::string_view tag = "");

  void OnFrame() override;
  static void Describe(Engine::TypeInfo<Tween>& type);

 private:
  void Forget();

  MotionPtr<Family> m_currentAction;
  std::string m_tag;
};

}  // namespace TweenActions
