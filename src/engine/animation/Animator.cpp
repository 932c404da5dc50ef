/*
 * Plays an AnimatorController on a node. The controller's plan is shared and fixed, while
 * parameter values, layers and the blend are kept in a Playing, which Current creates on demand
 * and replaces when it no longer fits. Each frame Move picks a clock and advances the layers that
 * nothing else steers; then the layers' poses are blended and written together. Passed events are
 * collected on the way and called only at the end, when the playback may be changed again.
 */
#include "engine/animation/Animator.h"

#include <algorithm>
#include <utility>

#include "engine/animation/AnimatorLayer.h"
#include "engine/animation/AnimatorRecord.h"
#include "engine/animation/LayerSteering.h"
#include "engine/animation/PoseBlend.h"
#include "engine/device/Clock.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"
#include "engine/scene/ReusableList.h"
#include "engine/values/Numbers.h"

namespace Engine {

// The playback state for one controller. It is rebuilt on access when the controller has been replaced.
struct Animator::Playing {
  // Parameters begin with the controller's values, in the plan's order, so an index from
  // FindParameter fits both lists.
  explicit Playing(const AnimatorController& controller) : controller(&controller), plan(controller.Plan()) {
    for (const AnimatorParameter& parameter : plan.parameters) values.values.push_back(parameter.value);
    for (const AnimatorPlan::Layer& layer : plan.layers) layers.emplace_back(layer);
  }
  // Null for an index out of range and also for a layer without a current state, so callers may
  // use Current() on the result unchecked.
  AnimatorLayer* Layer(int32_t layer) {
    const bool has = layer >= 0 && std::cmp_less(layer, layers.size()) && layers[layer].Current();
    return has ? &layers[layer] : nullptr;
  }

  // Keeps the controller alive for as long as the plan below refers to it.
  Ref<const AnimatorController> controller;
  const AnimatorPlan& plan;
  AnimatorValues values;
  std::vector<AnimatorLayer> layers;
  PoseBlend blend;
  // An animated setter may call back into the animator, which defers changes until this is false.
  bool isMoving = false;
  bool hasBegun = false;
  bool isOver = false;
};

bool AnimatorState::IsName(std::string_view name) const {
  const int32_t hash = Animator::Hash(name);
  // The first test keeps an empty state, as CurrentState gives for a missing layer, from matching
  // a name.
  return fullPathHash != 0 && (hash == nameHash || hash == fullPathHash);
}

int32_t Animator::Hash(std::string_view name) {
  return AnimatorHash(name);
}

// Constructor and destructor are defined here because Playing, which the animator owns, is
// complete only in this file.
Animator::Animator() = default;
Animator::~Animator() = default;

AnimatorController* Animator::Controller() const {
  return m_controller;
}
// Only stores the controller. The next call of Current sees the difference and starts a new
// playback, with fresh parameters and layers.
void Animator::SetController(AnimatorController* controller) {
  m_controller = controller;
}

Animator::Playing* Animator::Current() const {
  const AnimatorController* controller = m_controller;
  if (m_playing) {
    // During a move the old playback is kept even if it is over or its controller was replaced,
    // because AdvanceLayers is still going through its layers.
    if (m_playing->isMoving) return m_playing.get();
    if (controller && m_playing->controller.Get() == controller && !m_playing->isOver) return m_playing.get();
  }
  m_playing = controller ? std::make_unique<Playing>(*controller) : nullptr;
  return m_playing.get();
}

void Animator::Rebind() {
  // Marks the playback and doesn't delete it, so that this can be called from within a move. The
  // next access afterwards rebuilds it.
  if (m_playing) m_playing->isOver = true;
}

void Animator::OnDisabled() {
  AnimatedComponent::OnDisabled();
  // Disabling only the component keeps the playback, which goes on when it is enabled again.
  if (IsEnabled()) Rebind();  // its node was hidden
}

void Animator::Move(const FrameTimes& times) {
  // One steering that isn't paused is enough to go on; without any steerings the animator isn't
  // held up here.
  if (!m_steerings.empty() && std::ranges::all_of(m_steerings, &LayerSteering::isPaused)) return;
  const double seconds = updateMode == AnimatorUpdateMode::Normal    ? times.game
                         : updateMode == AnimatorUpdateMode::Physics ? times.fixed
                                                                     : times.unscaled;
  // A layer is left out while a steering is attached to it, and also for the rest of a frame in
  // which it was steered, or it would advance twice. AdvanceLayers asks this only once m_playing
  // exists.
  const auto isFree = [this](int32_t layer) {
    return m_playing->layers[layer].steeredFrame != Clock::FrameNumber() &&
           std::ranges::find(m_steerings, layer, &LayerSteering::Layer) == m_steerings.end();
  };
  // The events are called after AdvanceLayers has returned and isMoving is false again, so their
  // methods can play states or replace the controller.
  AdvanceLayers(seconds * speed, isFree).Call(*this);
}

void Animator::Advance(float seconds) {
  AdvanceLayers(double{seconds} * speed, [](int32_t) { return true; }).Call(*this);
}

template <class Chosen>
PassedEvents Animator::AdvanceLayers(double seconds, const Chosen& isChosen) {
  PassedEvents events;
  Playing* playing = Current();
  // A setter that calls back into the animator ends up here and gets no events, so moves never
  // nest.
  if (!playing || playing->isMoving) return events;
  playing->isMoving = true;
  // What was triggered before the first frame counts in it, also when that has no length.
  if (!std::exchange(playing->hasBegun, true) || seconds != 0) {
    int32_t index = 0;
    for (AnimatorLayer& layer : playing->layers) {
      // The index counts the skipped layers too, so it stays the layer's number.
      if (isChosen(index++)) layer.Advance(seconds, playing->plan, playing->values, events);
    }
  }
  // Still within the move, as writing the pose runs the animated setters.
  WritePose(*playing);
  playing->isMoving = false;
  return events;
}

PassedEvents Animator::AdvanceSteered(int32_t layer, double seconds) {
  PassedEvents events = AdvanceLayers(seconds * speed, [layer](int32_t index) { return index == layer; });
  if (m_playing && std::cmp_less(layer, m_playing->layers.size())) {
    // Tells Move that this layer has had its share of the frame, even if its steering is gone by
    // then.
    m_playing->layers[layer].steeredFrame = Clock::FrameNumber();
  }
  return events;
}

void Animator::WritePose(Playing& playing) {
  // Only the writing is saved here: the layers have already advanced, so an animator that comes
  // into view is at the right time.
  if (!animatesOffScreen && !IsSeen()) return;
  // The layers are blended together, so a single one whose pose isn't final makes all of them add
  // theirs again.
  if (std::ranges::all_of(playing.layers, &AnimatorLayer::IsPoseFinal)) return;
  playing.blend.BeginFrame();
  for (AnimatorLayer& layer : playing.layers) layer.AddPose(GetNode(), playing.blend);
  playing.blend.Write();
}

// An animator without renderers of its own may animate something else that is visible.
bool Animator::IsSeen() const {
  ReusableList<Renderer> renderers;
  GetNode().GetAllBelow(*renderers);
  return renderers->empty() || std::ranges::any_of(*renderers, &Renderer::IsVisible);
}

double Animator::Get(std::string_view parameter) const {
  const Playing* playing = Current();
  const int32_t index = playing ? playing->plan.FindParameter(parameter) : AnimatorPlan::kNone;
  // An unknown parameter reads as 0, as does every parameter while there is no controller.
  return index == AnimatorPlan::kNone ? 0 : playing->values.values[index];
}
void Animator::Set(std::string_view parameter, double value) {
  Playing* playing = Current();
  const int32_t index = playing ? playing->plan.FindParameter(parameter) : AnimatorPlan::kNone;
  // All kinds of parameters are stored as numbers: true and a set trigger are 1, false is 0. An
  // unknown name is ignored.
  if (index != AnimatorPlan::kNone) playing->values.Set(index, value);
}

bool Animator::GetBool(std::string_view name) const {
  return Get(name) != 0;
}
int32_t Animator::GetInt(std::string_view name) const {
  return ToInteger(Get(name));
}
float Animator::GetFloat(std::string_view name) const {
  return static_cast<float>(Get(name));
}
void Animator::SetBool(std::string_view name, bool value) {
  Set(name, value);
}
void Animator::SetInt(std::string_view name, int32_t value) {
  Set(name, value);
}
void Animator::SetFloat(std::string_view name, float value) {
  Set(name, value);
}
void Animator::SetTrigger(std::string_view name) {
  AnimatorRecord::Add(*this, AnimatorRecord::Kind::SetTrigger, name);
  Set(name, 1);
}
void Animator::ResetTrigger(std::string_view name) {
  AnimatorRecord::Add(*this, AnimatorRecord::Kind::ResetTrigger, name);
  Set(name, 0);
}

const std::vector<AnimatorParameter>& Animator::Parameters() const {
  // A list that outlives the call, since the function returns a reference.
  static const std::vector<AnimatorParameter> kNone;
  return m_controller ? m_controller->Parameters() : kNone;
}
bool Animator::HasParameter(std::string_view name) const {
  return m_controller && m_controller->Plan().FindParameter(name) != AnimatorPlan::kNone;
}

void Animator::Play(std::string_view state, int32_t layer, float normalizedTime) {
  AnimatorRecord::Add(*this, AnimatorRecord::Kind::Play, state);
  PlayState(Hash(state), layer, normalizedTime);
}
void Animator::Play(int32_t stateHash, int32_t layer, float normalizedTime) {
  // Finding the name means searching the layers, so it is done only while recording is on.
  if (AnimatorRecord::IsOn()) AnimatorRecord::Add(*this, AnimatorRecord::Kind::Play, NameOf(stateHash));
  PlayState(stateHash, layer, normalizedTime);
}

std::string Animator::NameOf(int32_t stateHash) const {
  if (m_controller) {
    for (const AnimatorPlan::Layer& layer : m_controller->Plan().layers) {
      const int32_t state = layer.FindState(stateHash);
      if (state != AnimatorPlan::kNone) return layer.states[state].source->name;
    }
  }
  // A hash that no layer knows is recorded as its number.
  return ToText(stateHash);
}

void Animator::PlayState(int32_t stateHash, int32_t layer, float normalizedTime) {
  Playing* playing = Current();
  if (!playing) return;
  // A negative layer means the first one that has the state: with -1 the search runs from layer 0
  // upwards. With 2 only layer 2 is tried, and a number past the last layer does nothing.
  for (int32_t index = std::max(layer, 0); std::cmp_less(index, playing->layers.size()); ++index) {
    const int32_t state = playing->plan.layers[index].FindState(stateHash);
    if (state != AnimatorPlan::kNone) {
      playing->layers[index].Play(state, normalizedTime);
      if (IsActiveAndEnabled()) NoteBeginning();
      return;
    }
    if (layer >= 0) return;
  }
}

bool Animator::HasState(int32_t layer, int32_t stateHash) const {
  // Unlike in Play, a negative layer here doesn't stand for any layer. The controller is asked
  // directly, so no playback is created.
  if (!m_controller || layer < 0) return false;
  const auto& layers = m_controller->Plan().layers;
  return std::cmp_less(layer, layers.size()) && layers[layer].FindState(stateHash) != AnimatorPlan::kNone;
}

AnimatorState Animator::CurrentState(int32_t layer) const {
  Playing* playing = Current();
  const AnimatorLayer* played = playing ? playing->Layer(layer) : nullptr;
  if (!played) return {};
  const AnimatorPlan::State& state = *played->Current();
  return {.nameHash = state.nameHash,
          .fullPathHash = state.fullPathHash,
          .normalizedTime = static_cast<float>(played->NormalizedTime()),
          .length = static_cast<float>(state.Length()),
          .isLooping = state.IsLooping()};
}

std::vector<AnimationClip*> Animator::CurrentClips(int32_t layer) const {
  Playing* playing = Current();
  const AnimatorLayer* played = playing ? playing->Layer(layer) : nullptr;
  // At most one clip is given, that of the layer's current state.
  AnimationClip* clip = played ? played->Current()->source->clip.Get() : nullptr;
  return clip ? std::vector{clip} : std::vector<AnimationClip*>();
}

bool Animator::IsInTransition(int32_t layer) const {
  Playing* playing = Current();
  const AnimatorLayer* played = playing ? playing->Layer(layer) : nullptr;
  return played && played->IsInTransition();
}

int64_t Animator::EndedTransitions(int32_t layer) const {
  Playing* playing = Current();
  const AnimatorLayer* played = playing ? playing->Layer(layer) : nullptr;
  return played ? played->EndedTransitions() : 0;
}

int32_t Animator::LayerCount() const {
  // Counts the controller's layers, including those without a current state, for which the other
  // queries give defaults.
  return m_controller ? static_cast<int32_t>(m_controller->Layers().size()) : 0;
}
float Animator::LayerWeight(int32_t layer) const {
  Playing* playing = Current();
  const AnimatorLayer* played = playing ? playing->Layer(layer) : nullptr;
  return played ? played->Weight() : 0;
}
void Animator::SetLayerWeight(int32_t layer, float weight) {
  Playing* playing = Current();
  // The weight of layer 0 can't be changed. For other layers 1.5 becomes 1 and -0.2 becomes 0.
  AnimatorLayer* played = playing && layer != 0 ? playing->Layer(layer) : nullptr;
  if (played) played->SetWeight(std::clamp(weight, 0.0f, 1.0f));
}

}  // namespace Engine
