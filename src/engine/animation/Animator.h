#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "engine/scene/Component.h"

namespace Engine {

class AnimatorController;
template <class Class>
class TypeInfo;

enum class AnimatorUpdateMode : int32_t { Normal, Physics, Unscaled };

// What plays on a layer at one moment.
struct AnimatorState {
  int32_t nameHash = 0, fullPathHash = 0;  // of "Idle" and of "Base Layer.Idle"
  float normalizedTime = 0;                // 1 is the end of the first pass; it grows on
  float length = 0;                        // in seconds
  bool isLooping = false;

  bool IsName(std::string_view name) const;  // either form
  static void Describe(TypeInfo<AnimatorState>& type);
};

// Plays the states of a controller, which many animators may share. Parameters that were set start transitions when the
// animator is advanced; until a transition ends, the old state is the current one.
class Animator final : public Component {
 public:
  static void Describe(TypeInfo<Animator>& type);
  static int32_t Hash(std::string_view name);
  Animator();
  ~Animator() override;

  AnimatorController* Controller() const;
  void SetController(AnimatorController* controller);

  float speed = 1;
  AnimatorUpdateMode updateMode = AnimatorUpdateMode::Normal;
  bool animatesOffScreen = true;

  // Unknown parameters read false and 0, and setting them does nothing.
  bool GetBool(std::string_view name) const;
  int32_t GetInt(std::string_view name) const;
  float GetFloat(std::string_view name) const;
  void SetBool(std::string_view name, bool value);
  void SetInt(std::string_view name, int32_t value);
  void SetFloat(std::string_view name, float value);
  void SetTrigger(std::string_view name);
  void ResetTrigger(std::string_view name);

  // Without a time (below 0) a state that plays already goes on. Unknown states change nothing.
  void Play(std::string_view state, int32_t layer = -1, float normalizedTime = -1);
  void Play(int32_t stateHash, int32_t layer = -1, float normalizedTime = -1);
  bool HasState(int32_t layer, int32_t stateHash) const;
  AnimatorState CurrentState(int32_t layer = 0) const;
  bool IsInTransition(int32_t layer = 0) const;
  float LayerWeight(int32_t layer) const;
  void SetLayerWeight(int32_t layer, float weight);

  void Advance(float seconds);  // at once
  void Rebind();                // everything as in the beginning

 private:
  struct Playing;
  std::unique_ptr<Playing> m_playing;
};

}  // namespace Engine
