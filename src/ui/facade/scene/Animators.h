#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/scene/Effects.h"
#include "engine/animation/Animator.h"
#include "engine/media/SkeletonAnimation.h"
#include "engine/values/Callback.h"
#include "ui/root/paths/Rows.h"
#include "ui/widgets/pointer/MVUIController.h"

// Animators and skeletons. "InChildren" means the first active animator on or below the node. Names count without the
// blanks around them. The trigger operations fire a parameter or play a state, and give the seconds that a played
// state takes (see TriggerOrPlay); for a parameter that is not known, and they give 0.

namespace UiFacade {

// Either adds an animator to the node when there is none.
void LoadOwnController(Engine::Node& node, std::string_view controllerPath);
void LoadFirstController(Engine::Node& node, std::string_view controllerPath);

float TriggerAnimator(Engine::Animator& animator, std::string_view name);
void SetAnimatorParameter(Engine::Animator& animator, std::string_view name, int32_t value);
void SetSpeedOfAnimator(Engine::Animator& animator, float speed);     // of one that has a controller
void SeekAnimator(Engine::Animator& animator, float normalizedTime);  // within its current state
void SeekAnimators(Engine::Node& node, float normalizedTime, bool withChildren);
bool IsInState(Engine::Animator& animator, std::string_view state);
void PlaySkeleton(Engine::SkeletonAnimation& skeleton, std::string_view animation, bool loop);

// All that is active in the subtree begins anew.
void RestartParticles(Engine::Node& node);
void RestartSkeletons(Engine::Node& node);
void RestartAnimators(Engine::Node& node);
void RestartEffects(Engine::Node& node);  // all three

}  // namespace UiFacade

namespace MVUINew {

// Loads an animation controller by its path for the node's animator, which is added when it is missing.
inline constexpr At<UiFacade::LoadOwnController> SetAnimator;
// Loads an animation controller for the first active animator on or below the node; without one the node gets one.
inline constexpr At<UiFacade::LoadFirstController> SetAnimatorInChildren;

// Fires the parameter of that name, or plays the state of that name from its start when there is no such parameter.
// Returns the seconds that a played state takes, when its clip has the state's name; else 0. With `addEndEvent` the
// clip's end reaches the scripts as "action_anim_event", for all users of the clip; only the first clip that a node
// plays this way gets it.
float SetAnimatorTrigger(std::string_view name, Engine::Node* root, std::string_view path = {},
                         bool addEndEvent = false);
// SetAnimatorTrigger for the first active animator on or below the node.
inline constexpr AtFirst<UiFacade::TriggerAnimator> SetAnimatorTriggerInChildren;
// SetAnimatorTrigger for a node whose MVUIController loads its animation.
inline constexpr At<&MVUIController::SetTrigger> SetControllerTrigger;
using ::GetAnimatorStateSpeed;

// Sets an integer parameter of the node's animator. An unknown name changes nothing.
inline constexpr At<UiFacade::SetAnimatorParameter> SetAnimatorInteger;
// Sets an integer parameter of the first active animator on or below the node.
inline constexpr AtFirst<UiFacade::SetAnimatorParameter> SetAnimatorIntegerInChildren;
// How fast the first active animator on or below the node plays; 1 is as it was made, 0 stands still.
inline constexpr AtFirst<UiFacade::SetSpeedOfAnimator> SetAnimatorSpeedInChildren;
// Jumps within the state that plays now: 0 is its start, 1 its end. With `withChildren` all active animators on and
// below the node do so.
inline constexpr At<UiFacade::SeekAnimators> SetAnimationProgress;
// Jumps within the state that the first active animator on or below the node plays now: 0 is its start, 1 its end.
inline constexpr AtFirst<UiFacade::SeekAnimator> SetAnimatorNormalizedTime;
// Moves the first active animator on or below the node on by so many seconds, at once.
inline constexpr AtFirst<&Engine::Animator::Advance> SetAnimatorUpdate;
// By which clock the node's animator runs: 0 is game time, 1 the fixed steps of the physics, 2 real time, which goes on
// in a pause.
void SetAnimatorUpdateMode(int32_t mode, Engine::Node* root, std::string_view path = {});
// Whether the node's animator is in the state of that name now.
inline constexpr From<UiFacade::IsInState> GetAnimatorStateInfo;

// Plays an animation of the node's skeleton, endlessly with `loop`. `onComplete` is called with this name whenever the
// skeleton has completed any animation, and stays for later ones.
void SetSkeletonAnimationByAnimationName(std::string_view animation, bool loop, Engine::Node* root,
                                         std::string_view path = {},
                                         Engine::Callback<void(std::string animation)> onComplete = {});

// Starts all active particle effects on and below the node anew.
inline constexpr At<UiFacade::RestartParticles> ReplayAllParticle;
// Starts what the active skeletons on and below the node play anew.
inline constexpr At<UiFacade::RestartSkeletons> ReplayAllSkeletonAnimation;
// Starts the states that the active animators on and below the node are in anew, on the first layer of each.
inline constexpr At<UiFacade::RestartAnimators> ReplayAllAnimation;
// ReplayAllParticle, ReplayAllSkeletonAnimation and ReplayAllAnimation in one.
inline constexpr At<UiFacade::RestartEffects> ReplayAllEffect;

}  // namespace MVUINew

namespace MVUI {

inline constexpr At<UiFacade::LoadOwnController, "GetTrans trans null"> SetAnimator;
inline constexpr At<UiFacade::LoadFirstController, "GetTrans trans null"> SetAnimatorInChildren;

// These five report an animator without a controller like a missing one.
float SetAnimatorTrigger(std::string_view name, Engine::Node* root, std::string_view path = {});
float SetAnimatorTriggerInChildren(std::string_view name, Engine::Node* root, std::string_view path = {});
float SetAnimatorTriggerWithAnimator(Engine::Animator* animator, std::string_view name);  // takes the name as it is
void SetAnimatorSpeedInChildren(float speed, Engine::Node* root, std::string_view path = {});
bool GetAnimatorStateInfo(Engine::Node* root, std::string_view path, std::string_view state);
using ::GetAnimatorStateSpeed;

void SetAnimationProgress(float progress, bool withChildren, Engine::Node* root, std::string_view path = {});
inline constexpr AtFirst<UiFacade::SeekAnimator, "Get Trans Null", "Get Animator Component Null{name}/{path}">
    SetAnimatorNormalizedTime;
inline constexpr AtFirst<&Engine::Animator::Advance, "Get Trans Null", "Get Animator Component Null"> SetAnimatorUpdate;
void SetAnimatorUpdateMode(int32_t mode, Engine::Node* root, std::string_view path = {});

inline constexpr At<UiFacade::PlaySkeleton, "trans null", "SkeletonAnimation component null">
    SetSkeletonAnimationByAnimationName;

}  // namespace MVUI
