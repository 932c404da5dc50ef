#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/motion/AnimatedComponent.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

class AnimationClip;
class AnimatorController;
struct AnimatorParameter;
class LayerSteering;
class PassedEvents;

// The clock by which an animator runs: game time, the fixed steps, or real time.
enum class AnimatorUpdateMode : int32_t { Normal, Physics, Unscaled };

// What plays on a layer at one moment.
struct AnimatorState {
  int32_t nameHash = 0;      // of the state's name, such as "Idle"
  int32_t fullPathHash = 0;  // of the name with its layer's, such as "Base Layer.Idle"
  float normalizedTime = 0;  // 1 is the end of the first pass; it keeps growing after it, looping or not
  float length = 0;          // in seconds
  bool isLooping = false;

  bool IsName(std::string_view name) const;  // matches the short name or the full path
  static void Describe(TypeInfo<AnimatorState>& type);
};

// Plays the states of a controller, which many animators may share. Parameters that were set start transitions when the
// animator is advanced; until a transition ends, the old state is the current one. Hiding its node resets it; a
// disabled animator only pauses.
class Animator final : public AnimatedComponent {
 public:
  static void Describe(TypeInfo<Animator>& type);
  // The number by which states are found, of a state's name.
  static int32_t Hash(std::string_view name);
  Animator();
  ~Animator() override;
  void OnDisabled() override;

  // The states, transitions and parameters that the animator plays.
  AnimatorController* Controller() const;
  void SetController(AnimatorController* controller);

  // How fast it plays; 1 is as it was made, 0 stands still.
  float speed = 1;
  // Which clock it follows: the game's, the fixed steps', or real time, which goes on in a pause.
  AnimatorUpdateMode updateMode = AnimatorUpdateMode::Normal;
  // If false, no field is animated while there are renderers below and no camera sees one; states still advance.
  bool animatesOffScreen = true;

  // Unknown parameters read false and 0, and setting them does nothing. A trigger reads true until it is used up.
  bool GetBool(std::string_view name) const;
  // The whole number of that parameter; 0 for an unknown one.
  int32_t GetInt(std::string_view name) const;
  // The number of that parameter; 0 for an unknown one.
  float GetFloat(std::string_view name) const;
  // Switches a parameter, which may start a transition.
  void SetBool(std::string_view name, bool value);
  // Sets a whole number, which may start a transition.
  void SetInt(std::string_view name, int32_t value);
  // Sets a number, which may start a transition.
  void SetFloat(std::string_view name, float value);
  // Fires a trigger: the transition that waits for it uses it up.
  void SetTrigger(std::string_view name);
  // Takes back a trigger that no transition has used yet.
  void ResetTrigger(std::string_view name);
  const std::vector<AnimatorParameter>& Parameters() const;  // of the controller, in its order
  // Whether the controller has a parameter of that name.
  bool HasParameter(std::string_view name) const;

  // Without a time (below 0) a state that plays already goes on. Unknown states change nothing. Without a layer (below
  // 0) it is the first one that has the state.
  void Play(std::string_view state, int32_t layer = -1, float normalizedTime = -1);
  void Play(int32_t stateHash, int32_t layer = -1, float normalizedTime = -1);
  // Whether a layer (from 0) has the state of that number, which Hash gives.
  bool HasState(int32_t layer, int32_t stateHash) const;
  // What plays on a layer, from 0. During a transition that is still the old state.
  AnimatorState CurrentState(int32_t layer = 0) const;
  std::vector<AnimationClip*> CurrentClips(int32_t layer = 0) const;  // none when the state has no clip
  // Whether a layer, from 0, is on its way from one state to another.
  bool IsInTransition(int32_t layer = 0) const;
  // How many transitions of the layer have ended since the last rebind. It also reveals those that were too short to be
  // seen.
  int64_t EndedTransitions(int32_t layer = 0) const;
  // How many layers the controller has.
  int32_t LayerCount() const;
  // How much a layer, from 0, adds to those below it; 0 to 1.
  float LayerWeight(int32_t layer) const;
  // How much a layer, from 0, adds to those below it; 0 to 1. The first one always has 1.
  void SetLayerWeight(int32_t layer, float weight);

  void Advance(float seconds);  // at once, multiplied by the speed
  void Rebind();                // resets states and parameters

 private:
  friend class LayerSteering;
  struct Playing;

  void Move(const FrameTimes& times) override;
  // Advances the layers whose index is chosen, and returns what they have passed.
  template <class Chosen>
  PassedEvents AdvanceLayers(double seconds, const Chosen& isChosen);
  PassedEvents AdvanceSteered(int32_t layer, double seconds);
  void PlayState(int32_t stateHash, int32_t layer, float normalizedTime);
  std::string NameOf(int32_t stateHash) const;
  void WritePose(Playing& playing);
  bool IsSeen() const;
  // Null without a controller.
  Playing* Current() const;
  double Get(std::string_view parameter) const;
  void Set(std::string_view parameter, double value);

  Ref<AnimatorController> m_controller;
  mutable std::unique_ptr<Playing> m_playing;
  std::vector<LayerSteering*> m_steerings;  // in the order in which they began
};

}  // namespace Engine
