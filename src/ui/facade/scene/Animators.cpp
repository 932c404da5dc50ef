/*
 * Controls animators, skeleton animations and particle systems on nodes: it loads controllers,
 * starts triggers and states, seeks, and restarts effects. The UiFacade functions act on a
 * component or node in hand. The MVUINew and MVUI functions look theirs up by root and path and
 * then use the same helpers. They differ in strictness: most MVUI ones go through
 * RequireControlled, which demands an animator with a controller and reports its absence, while
 * the MVUINew ones just need the component. Functions that start an animation by trigger return
 * its seconds, or 0 when there is no usable animator.
 */
#include "ui/facade/scene/Animators.h"

#include "assets/resources/ResMgr.h"
#include "engine/animation/AnimationClip.h"
#include "engine/animation/AnimatorController.h"
#include "engine/media/ParticleSystem.h"
#include "engine/values/Text.h"
#include "ui/root/paths/Components.h"
#include "ui/root/paths/Subtree.h"
#include "ui/root/paths/TriggerOrPlay.h"
#include "ui/widgets/pictures/AnimationHelpers.h"

using Engine::Animator;
using Engine::Node;
using UiRoot::ForEach;
using UiRoot::Reach;
using UiRoot::Scope;

namespace {

void LoadControllerInto(Animator& animator, Node& user, std::string_view path) {
  // If the load gives null or something other than an AnimatorController, the cast gives null and
  // the animator loses the controller it had.
  animator.SetController(dynamic_cast<Engine::AnimatorController*>(ResMgr::GetController(path, &user)));
}

// Gives an animator only if it also has a controller, so callers can use it without further
// checks. A missing node is reported by the lookup, and a missing animator or controller by
// `noAnimator`, the same text for both.
Animator* RequireControlled(Node* root, std::string_view path, Reach reach,
                            std::string_view noAnimator = "GetComponent Animator null{name}") {
  const Node* node = MVUI::Locate(root, path, "GetTrans trans null");
  if (!node) return nullptr;
  Animator* animator = reach == Reach::Own ? node->Get<Animator>() : node->GetBelow<Animator>();
  if (animator && animator->Controller()) return animator;
  UiRoot::SystemManner::Report(noAnimator, node, path);
  return nullptr;
}

bool SetUpdateModeOf(Engine::Object* component, int32_t mode) {
  // The cast turns both null and a component of another type into null, which makes the result
  // false. `mode` has to be a value of AnimatorUpdateMode, as it is converted unchecked.
  auto* animator = dynamic_cast<Animator*>(component);
  if (animator) animator->updateMode = static_cast<Engine::AnimatorUpdateMode>(mode);
  return animator;
}

}  // namespace

namespace UiFacade {

void LoadOwnController(Node& node, std::string_view controllerPath) {
  LoadControllerInto(*node.GetOrAdd<Animator>(), node, controllerPath);
}

void LoadFirstController(Node& node, std::string_view controllerPath) {
  auto* first = node.GetBelow<Animator>();
  // An animator that is already there gets the controller, even if it sits on a child. Only when
  // there is none does the node itself get a new one.
  LoadControllerInto(first ? *first : *node.GetOrAdd<Animator>(), node, controllerPath);
}

float TriggerAnimator(Animator& animator, std::string_view name) {
  return UiRoot::TriggerOrPlay(animator, Engine::Trim(name)).seconds;
}

void SetAnimatorParameter(Animator& animator, std::string_view name, int32_t value) {
  for (const Engine::AnimatorParameter& parameter : animator.Parameters()) {
    // Spaces around either name are ignored in the comparison, but the value is set under the
    // parameter's own untrimmed name, the one the animator knows: "count" finds "count " and sets
    // "count ". Without a match nothing happens.
    if (Engine::Trim(parameter.name) == Engine::Trim(name)) animator.SetInt(parameter.name, value);
  }
}

void SetSpeedOfAnimator(Animator& animator, float speed) {
  if (animator.Controller()) animator.speed = speed;
}

void SeekAnimator(Animator& animator, float normalizedTime) {
  // Playing the current state again by its hash moves it to another time without changing the
  // state. The time is a share of its length on layer 0, so 0.5 is the middle.
  animator.Play(animator.CurrentState().nameHash, 0, normalizedTime);
}

void SeekAnimators(Node& node, float normalizedTime, bool withChildren) {
  // Without children only the node's own animators are moved, and with them those of the active
  // nodes in the subtree.
  ForEach<Animator>(node, withChildren ? Scope::Active : Scope::Own,
                    [&](Animator& animator) { SeekAnimator(animator, normalizedTime); });
}

bool IsInState(Animator& animator, std::string_view state) {
  // The controller is tested first, so the current state isn't asked for when there is none.
  return animator.Controller() && animator.CurrentState().IsName(state);
}

void PlaySkeleton(Engine::SkeletonAnimation& skeleton, std::string_view animation, bool loop) {
  // The flag goes first so that it already holds when the name starts the animation.
  skeleton.loop = loop;
  skeleton.SetAnimationName(std::string(animation));
}

void RestartParticles(Node& node) {
  ForEach<Engine::ParticleSystem>(node, Scope::Active, [](Engine::ParticleSystem& particles) {
    // False keeps each call to this one system. The loop reaches nested systems itself, and they
    // would otherwise restart several times.
    particles.Stop(false);
    particles.Play(false);
  });
}

void RestartSkeletons(Node& node) {
  ForEach<Engine::SkeletonAnimation>(node, Scope::Active, [](Engine::SkeletonAnimation& skeleton) {
    const auto track = skeleton.Track();
    // The track's own name and loop flag are used again, so a looping animation goes on looping. A
    // skeleton with no track, or a nameless one, is left alone.
    if (track && !track->name.empty()) skeleton.SetAnimation(0, track->name, track->loop);
  });
}

void RestartAnimators(Node& node) {
  ForEach<Animator>(node, Scope::Active, [](Animator& animator) {
    // Time 0 is the start of the current state. An animator that plays no clip has nothing to
    // restart.
    if (!animator.CurrentClips().empty()) SeekAnimator(animator, 0);
  });
}

void RestartEffects(Node& node) {
  // The three steps visit active nodes only, so an effect has to be shown before it can be
  // restarted.
  RestartParticles(node);
  RestartSkeletons(node);
  RestartAnimators(node);
}

}  // namespace UiFacade

float MVUINew::SetAnimatorTrigger(std::string_view name, Node* root, std::string_view path, bool addEndEvent) {
  auto* animator = Locate<Animator>(root, path);
  if (!animator) return 0;
  const UiRoot::PlayedClip played = UiRoot::TriggerOrPlay(*animator, Engine::Trim(name));
  // The component also serves as the mark that the end event is set up, so a node goes through
  // this once, however often its triggers are fired.
  if (addEndEvent && played.clip && !animator->GetNode().Get<MVAnimatorEvent>()) {
    Engine::ClipEvent end;
    end.method = "TriggerEvent";
    end.time = played.clip->length;
    // The list is replaced and not extended: the clip is left with this one event at its very end,
    // at 1.5 for a clip of length 1.5.
    played.clip->events = {end};
    animator->GetNode().Add<MVAnimatorEvent>();
  }
  return played.seconds;
}

void MVUINew::SetAnimatorUpdateMode(int32_t mode, Node* root, std::string_view path) {
  // The result is dropped, so a missing animator goes unreported here, while the MVUI function of
  // the same name reports it.
  SetUpdateModeOf(GetComponent("Animator", root, path), mode);
}

void MVUINew::SetSkeletonAnimationByAnimationName(std::string_view animation, bool loop, Node* root,
                                                  std::string_view path,
                                                  Engine::Callback<void(std::string)> onComplete) {
  auto* skeleton = Locate<Engine::SkeletonAnimation>(root, path);
  if (!skeleton) return;
  UiFacade::PlaySkeleton(*skeleton, animation, loop);
  if (!onComplete) return;
  // The handler keeps its own copy of the name, because the view passed in may be gone by the time
  // the animation completes. The callback receives the name that was asked for, not one read from
  // the track.
  skeleton->completed.Add(
      [onComplete, name = std::string(animation)](const Engine::SkeletonTrack&) { onComplete(name); });
}

float MVUI::SetAnimatorTrigger(std::string_view name, Node* root, std::string_view path) {
  Animator* animator = RequireControlled(root, path, Reach::Own);
  return animator ? UiFacade::TriggerAnimator(*animator, name) : 0;
}

float MVUI::SetAnimatorTriggerInChildren(std::string_view name, Node* root, std::string_view path) {
  Animator* animator = RequireControlled(root, path, Reach::FirstBelow);
  return animator ? UiFacade::TriggerAnimator(*animator, name) : 0;
}

float MVUI::SetAnimatorTriggerWithAnimator(Animator* animator, std::string_view name) {
  // The name is passed on untrimmed, unlike in the two functions above, so surrounding spaces
  // count.
  if (animator && animator->Controller()) return UiRoot::TriggerOrPlay(*animator, name).seconds;
  ReportError("Animator is null");
  return 0;
}

void MVUI::SetAnimatorSpeedInChildren(float speed, Node* root, std::string_view path) {
  if (Animator* animator = RequireControlled(root, path, Reach::FirstBelow)) animator->speed = speed;
}

bool MVUI::GetAnimatorStateInfo(Node* root, std::string_view path, std::string_view state) {
  Animator* animator = RequireControlled(root, path, Reach::Own, "GetComponent Animator null");
  // False can mean another state as well as a missing node, animator or controller. Only the
  // missing ones are reported.
  return animator && UiFacade::IsInState(*animator, state);
}

void MVUI::SetAnimationProgress(float progress, bool withChildren, Node* root, std::string_view path) {
  Node* node = Locate(root, path, "setProgress trans null");
  if (!node) return;
  // An animator on the node is demanded only when it is the sole target. With children, a subtree
  // without animators is accepted and nothing moves.
  if (!withChildren && !node->Get<Animator>()) return ReportError("SetAnimationProgress Animator null");
  UiFacade::SeekAnimators(*node, progress, withChildren);
}

void MVUI::SetAnimatorUpdateMode(int32_t mode, Node* root, std::string_view path) {
  if (!SetUpdateModeOf(GetComponent("Animator", root, path), mode)) ReportError("Get Animator Component Null");
}
