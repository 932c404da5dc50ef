#pragma once

#include <string>
#include <string_view>

#include "base/tween/Motion.h"

namespace TweenActions {

// Runs one motion on its node, in game time. A new one replaces the running one.
template <class Family>
class Tween : public Engine::Component {
 public:
  static void Run(Engine::Node* go, MotionPtr<Family> action, std::string_view tag = "");
  static void Stop(Engine::Node* go);
  static bool IsRunning(Engine::Node* go, std::string_view tag = "");

  void OnFrame() override;
  static void Describe(Engine::TypeInfo<Tween>& type);

 private:
  void Forget();

  MotionPtr<Family> m_currentAction;
  std::string m_tag;
};

}  // namespace TweenActions
