#pragma once

#include <string_view>

namespace Engine {
class AnimationClip;
class Animator;
}  // namespace Engine

namespace UiRoot {

struct PlayedClip {
  Engine::AnimationClip* clip = nullptr;
  float seconds = 0;  // at the state's speed
};

// One call for controllers that are built with triggers and for those built of plain states: fires the parameter of
// that name, else plays the state of that name from its start. Only a state whose clip has its name has a known
// duration. The controller's names count without the blanks around them; `name` is taken as it is.
PlayedClip TriggerOrPlay(Engine::Animator& animator, std::string_view name);

}  // namespace UiRoot
