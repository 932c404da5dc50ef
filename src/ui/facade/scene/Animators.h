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

inline constexpr At<UiFacade::LoadOwnController> SetAnimator;
inline constexpr At<UiFacade::LoadFirstController> SetAnimatorInChildren;

// With `addEndEvent` the clip's end reaches the scripts as "action_anim_event". That event replaces all others of the
// clip, for all its users, and only the first clip that a node plays this way gets it.
float SetAnimatorTrigger(std::string_view name, Engine::Node* root, std::string_view path = {},
                         bool addEndEvent = false);
inline constexpr AtFirst<UiFacade::TriggerAnimator> SetAnimatorTriggerInChildren;
inline constexpr At<&MVUIController::SetTrigger> SetControllerTrigger;
using ::GetAnimatorStateSpeed;

inline constexpr At<UiFacade::SetAnimatorParameter> SetAnimatorInteger;
inline constexpr AtFirst<UiFacade::SetAnimatorParameter> SetAnimatorIntegerInChildren;
inline constexpr AtFirst<UiFacade::SetSpeedOfAnimator> SetAnimatorSpeedInChildren;
inline constexpr At<UiFacade::SeekAnimators> SetAnimationProgress;
inline constexpr AtFirst<UiFacade::SeekAnimator> SetAnimatorNormalizedTime;
inline constexpr AtFirst<&Engine::Animator::Advance> SetAnimatorUpdate;
void SetAnimatorUpdateMode(int32_t mode, Engine::Node* root, std::string_view path = {});
inline constexpr From<UiFacade::IsInState> GetAnimatorStateInfo;

// `onComplete` hears this animation's name whenever the skeleton completes any. Those of earlier calls stay.
void SetSkeletonAnimationByAnimationName(std::string_view animation, bool loop, Engine::Node* root,
                                         std::string_view path = {},
                                         Engine::Callback<void(std::string)> onComplete = {});

inline constexpr At<UiFacade::RestartParticles> ReplayAllParticle;
inline constexpr At<UiFacade::RestartSkeletons> ReplayAllSkeletonAnimation;
inline constexpr At<UiFacade::RestartAnimators> ReplayAllAnimation;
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
