/*
 * Compiles a controller into the form that layers play, with names replaced by hashes and indices
 * and condition texts by comparisons. For each layer the states come first, because its
 * transitions are then looked up among them and stored with the state they leave. Mistakes in the
 * content are reported with the controller's name and don't stop the rest from being built. The
 * plan keeps pointers to the controller's states, so it must not outlive them.
 */
#include "engine/animation/AnimatorPlan.h"

#include <utility>

#include "engine/device/ContentMistakes.h"
#include "engine/device/Log.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"

namespace Engine {
namespace {

int32_t FindState(const AnimatorPlan::Layer& layer, std::string_view name) {
  return layer.FindState(AnimatorHash(name));
}

}  // namespace

int32_t AnimatorHash(std::string_view name) {
  uint32_t hash = 2166136261;
  // This is 32-bit FNV-1a. The unsigned type makes the multiplication wrap around, and the cast
  // gives bytes above 127 the same hash whether char is signed or not.
  for (const char character : name) hash = (hash ^ static_cast<uint8_t>(character)) * 16777619;
  return static_cast<int32_t>(hash);
}

bool AnimatorPlan::Condition::Holds(const std::vector<double>& parameters) const {
  const double now = parameters[static_cast<size_t>(parameter)];
  switch (test) {
    case Test::Equal:
      // Exact comparison suits whole numbers, switches and triggers; a computed fraction may miss
      // its value narrowly.
      return now == value;
    case Test::Different:
      return now != value;
    case Test::Above:
      return now > value;
    case Test::Below:
      return now < value;
  }
  return false;
}

int32_t AnimatorPlan::Layer::FindState(int32_t hash) const {
  // Either hash will do, so "Idle" and "Base Layer.Idle" find the same state. Of several matches
  // the first one wins.
  const auto state = std::ranges::find_if(
      states, [hash](const State& state) { return state.nameHash == hash || state.fullPathHash == hash; });
  return state == states.end() ? kNone : static_cast<int32_t>(state - states.begin());
}

int32_t AnimatorPlan::FindParameter(std::string_view name) const {
  const auto parameter = std::ranges::find(parameters, name, &AnimatorParameter::name);
  return parameter == parameters.end() ? kNone : static_cast<int32_t>(parameter - parameters.begin());
}

// The parameters are copied before the body runs, since states and transitions both look them up.
AnimatorPlan::AnimatorPlan(const AnimatorController& controller) : parameters(controller.Parameters()) {
  const std::string title = "Animator controller \"" + controller.Name() + "\": ";
  for (const ControllerLayer& layer : controller.Layers()) {
    AddStates(layer, title);
    AddTransitions(layer, title);
  }
}

void AnimatorPlan::AddStates(const ControllerLayer& source, const std::string& title) {
  Layer& layer = layers.emplace_back();
  // The new layer is already counted, so a size of 1 means the first one, whose own weight is
  // ignored.
  layer.weight = layers.size() == 1 ? 1 : source.weight;
  for (const ControllerState& state : source.states) {
    // A state "Run" looks for a parameter "Run_speed". One of another kind than Float is ignored
    // and the state keeps its plain speed.
    const int32_t speed = FindParameter(state.name + "_speed");
    const bool isFloat = speed != kNone && parameters[speed].kind == AnimatorParameterKind::Float;
    layer.states.push_back({.source = &state,
                            .nameHash = AnimatorHash(state.name),
                            .fullPathHash = AnimatorHash(source.name + "." + state.name),
                            .speedParameter = isFloat ? speed : kNone,
                            .transitions = {},
                            .hasExitTimes = false});
  }
  // The first state stays the start even if the named one turns out to be unknown, which is
  // reported below.
  layer.start = layer.states.empty() ? kNone : 0;
  if (source.start.empty()) return;
  const int32_t start = Engine::FindState(layer, source.start);
  if (start == kNone) return ReportMistake(title + "there is no state \"" + source.start + "\"");
  layer.start = start;
}

void AnimatorPlan::AddTransitions(const ControllerLayer& source, const std::string& title) {
  Layer& layer = layers.back();
  for (const ControllerTransition& transition : source.transitions) {
    // Each transition is tried by itself, so a faulty one is reported and left out while the
    // others remain.
    try {
      const int32_t from = Engine::FindState(layer, transition.from), to = Engine::FindState(layer, transition.to);
      if (to == kNone) throw FormatError("there is no state \"" + transition.to + "\"");
      if (from == kNone && !transition.from.empty()) {
        throw FormatError("there is no state \"" + transition.from + "\"");
      }
      const bool isPlain = transition.when.empty() && transition.exitTime < 0;
      const Transition planned{.to = to,
                               .conditions = ReadConditions(transition.when),
                               .exitTime = isPlain ? 1.0 : transition.exitTime,
                               .duration = transition.duration};
      const bool hasTrigger = std::ranges::any_of(planned.conditions, [this](const Condition& condition) {
        return parameters[condition.parameter].kind == AnimatorParameterKind::Trigger;
      });
      for (int32_t state = 0; std::cmp_less(state, layer.states.size()); ++state) {
        // Without a source, each state gets a copy. Among Idle, Run and Jump, one to Jump on
        // "dead" goes to Idle and Run; Jump gets it too if a trigger is involved, as a bool that
        // stays on would restart it again and again.
        if (from == kNone ? state == to && !hasTrigger : state != from) continue;
        // Appending keeps the order of the source, which decides between transitions that could
        // begin together.
        layer.states[state].transitions.push_back(planned);
        layer.states[state].hasExitTimes |= planned.exitTime >= 0;
      }
    } catch (const FormatError& error) {
      ReportMistake(title + error.Message());
    }
  }
}

std::vector<AnimatorPlan::Condition> AnimatorPlan::ReadConditions(std::string_view text) const {
  std::vector<Condition> conditions;
  // An empty text means no conditions rather than a single one without a name.
  if (Trim(text).empty()) return conditions;
  for (const std::string_view condition : Split(text, ",")) conditions.push_back(ReadCondition(Trim(condition)));
  return conditions;
}

AnimatorPlan::Condition AnimatorPlan::ReadCondition(std::string_view text) const {
  using Test = Condition::Test;
  // "!=" has to be tried before "=", which it contains: otherwise "gun != 2" would be split into
  // "gun !" and 2.
  constexpr std::pair<std::string_view, Test> kTests[] = {
      {"!=", Test::Different}, {"=", Test::Equal}, {">", Test::Above}, {"<", Test::Below}};
  const auto parameter = [this](std::string_view name) {
    const int32_t index = FindParameter(name);
    if (index == kNone) throw FormatError("there is no parameter \"" + std::string(name) + "\"");
    return index;
  };
  for (const auto& [sign, test] : kTests) {
    const size_t place = text.find(sign);
    if (place == text.npos) continue;
    const std::optional<double> value = ReadDouble(text.substr(place + sign.size()));
    if (!value) throw FormatError("\"" + std::string(text) + "\" does not compare with a number");
    // Parameters hold floats, so the threshold is rounded to a float as well.
    return {parameter(Trim(text.substr(0, place))), test, static_cast<float>(*value)};
  }
  const bool isOff = text.starts_with('!');
  // Without a sign the parameter is compared with 0: "go" holds when it differs from 0, "!dead"
  // when it equals 0.
  return {parameter(Trim(isOff ? text.substr(1) : text)), isOff ? Test::Equal : Test::Different, 0};
}

}  // namespace Engine
