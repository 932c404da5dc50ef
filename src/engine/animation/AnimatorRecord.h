#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/Animator.h"

namespace Engine {

// A record of the calls made to animators, for tests. Nothing is recorded until Begin is called.
class AnimatorRecord {
 public:
  enum class Kind : uint8_t { Play, SetTrigger, ResetTrigger };
  struct Entry {
    Ref<const Animator> animator;
    Kind kind;
    std::string name;  // of the state or trigger, whether the controller has it or not
  };
  static void Begin();  // clears the record
  static bool IsOn();
  // The names of one kind, of one animator or of all.
  static std::vector<std::string> Of(Kind kind, const Animator* animator = nullptr);

  static void Add(const Animator& animator, Kind kind, std::string_view name);
};

}  // namespace Engine
