#pragma once

#include <algorithm>
#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/animation/AnimatorController.h"

namespace Engine {

// Names are hashed, so that no strings are compared in each frame.
int32_t AnimatorHash(std::string_view name);

// A controller with its names resolved and its conditions parsed.
struct AnimatorPlan {
  static constexpr int32_t kNone = -1;

  struct Condition {
    enum class Test : uint8_t { Equal, Different, Above, Below };
    int32_t parameter;
    Test test;
    double value;
    bool Holds(const std::vector<double>& parameters) const;
  };

  struct Transition {
    int32_t to;
    std::vector<Condition> conditions;
    double exitTime;  // below 0 there is none
    double duration;
  };

  struct State {
    const ControllerState* source;
    int32_t nameHash, fullPathHash;
    int32_t speedParameter;
    std::vector<Transition> transitions;  // those from any state, too
    bool hasExitTimes;

    // The length has a minimum, so that a state cannot end endlessly often in one frame.
    double Length() const { return std::max<double>(source->clip ? source->clip->length : source->length, 0.001); }
    bool IsLooping() const { return source->clip ? source->clip->isLooping : source->isLooping; }
  };

  struct Layer {
    int32_t start;
    double weight;
    std::vector<State> states;
    int32_t FindState(int32_t hash) const;  // by the hash of the short name or of the full path
  };

  explicit AnimatorPlan(const AnimatorController& controller);
  int32_t FindParameter(std::string_view name) const;

  const std::vector<AnimatorParameter>& parameters;
  std::vector<Layer> layers;

 private:
  void AddStates(const ControllerLayer& source, const std::string& file);
  void AddTransitions(const ControllerLayer& source, const std::string& file);
  std::vector<Condition> ReadConditions(std::string_view text) const;  // throws FormatError
  Condition ReadCondition(std::string_view text) const;
};

}  // namespace Engine
