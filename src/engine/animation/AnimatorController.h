#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/animation/AnimationClip.h"

namespace Engine {

struct AnimatorPlan;

// A trigger is a bool that is reset by the transition that it starts.
enum class AnimatorParameterKind : int32_t { Float, Int, Bool, Trigger };

// A value that scripts set and transitions look at.
struct AnimatorParameter {
  std::string name;
  AnimatorParameterKind kind = AnimatorParameterKind::Trigger;
  float value = 0;  // the initial value
  static void Describe(TypeInfo<AnimatorParameter>& type);
};

// A state of the controller. Its speed is multiplied by the float parameter NAME_speed when there is one.
struct ControllerState {
  std::string name;
  Ref<AnimationClip> clip;
  float length = 1;        // in seconds; a clip has its own
  bool isLooping = false;  // a clip says so itself
  float speed = 1;
  static void Describe(TypeInfo<ControllerState>& type);
};

// Begins when all conditions hold: "go", "!dead", "speed > 0.5", "gun = 2, !busy". With an exit time, it waits until so
// much of the state is over, 1 being its end; a looping state offers it in every pass. A transition that names neither
// begins at the end.
struct ControllerTransition {
  std::string from;  // empty is any state; `to` itself is then restarted only by a trigger
  std::string to;
  std::string when;
  float exitTime = -1;
  float duration = 0;  // in seconds
  static void Describe(TypeInfo<ControllerTransition>& type);
};

// A set of states, of which one plays at a time. Higher layers are mixed over the lower ones by their weight.
struct ControllerLayer {
  std::string name;
  std::string start;  // without a name the first state
  float weight = 1;   // the first layer always has 1
  std::vector<ControllerState> states;
  std::vector<ControllerTransition> transitions;  // the first one whose conditions hold is taken
  static void Describe(TypeInfo<ControllerLayer>& type);
};

// An animation state machine; many animators share one. A file "NAME.controller"
// has clips of its own, or names those of files:
//
//   <AnimatorController>
//     <AnimationClip name="Show" length="0.5"><events><Event time="0.5" method="OnShown"/></events></AnimationClip>
//     <parameters><Parameter name="go" kind="Trigger"/></parameters>
//     <layers>
//       <Layer name="Base Layer">
//         <states>
//           <State name="Idle" clip="Animation/breathe"/>
//           <State name="Show" clip="Show"/>
//         </states>
//         <transitions><Transition from="Idle" to="Show" when="go" duration="0.2"/></transitions>
//       </Layer>
//     </layers>
//   </AnimatorController>
class AnimatorController final : public Asset {
 public:
  static void Describe(TypeInfo<AnimatorController>& type);
  static Asset* Load(AssetFile file);
  AnimatorController();
  ~AnimatorController() override;

  const std::vector<AnimatorParameter>& Parameters() const { return m_parameters; }
  const std::vector<ControllerLayer>& Layers() const { return m_layers; }
  // Its own in the order of the file, then others in the order of the states.
  std::vector<AnimationClip*> Clips() const;

  // The compiled form that animators play, built at the first use.
  const AnimatorPlan& Plan() const;
  void TakeContent(const Asset& original) override;

 protected:
  void AtDestruction() override;

 private:
  std::vector<AnimatorParameter> m_parameters;
  std::vector<ControllerLayer> m_layers;
  std::vector<Ref<AnimationClip>> m_ownClips;
  mutable std::unique_ptr<AnimatorPlan> m_plan;
};

}  // namespace Engine
