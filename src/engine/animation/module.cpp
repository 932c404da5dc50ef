/*
 * Tells the registry about the animation and timeline classes: the names of their fields,
 * properties and methods, and the defaults of their arguments. DescribeAnimation is the way in: it
 * adds the classes and then enters three kinds of asset with their loaders. The Describe functions
 * chain calls on the TypeInfo that they get, where Hidden, Defaults and Accessors refine the entry
 * just before them. A member that is added to one of these classes has to be entered in its
 * Describe to be known by name.
 */
#include "engine/animation/module.h"

#include "engine/animation/Animation.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/animation/TimelineTracks.h"
#include "engine/content/PartReader.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"

namespace Engine {

// DescribeFields takes no names, so it serves where none has to be spelled out. Field, used
// further down, gives one that may differ from the member's, such as "loops" for isLooping.
void EventCall::Describe(TypeInfo<EventCall>& type) {
  DescribeFields<&EventCall::method, &EventCall::text, &EventCall::integer, &EventCall::number>(type);
}
void ClipEvent::Describe(TypeInfo<ClipEvent>& type) {
  type.Base<EventCall>().Constructor<>().Field<&ClipEvent::time>("time");
}
void ClipMove::Describe(TypeInfo<ClipMove>& type) {
  type.Base<Curve>();
  DescribeFields<&ClipMove::node, &ClipMove::component, &ClipMove::field>(type);
}
// The names in quotes stand apart from the members: renaming isLooping in C++ leaves "loops" as it
// is, while changing the string changes the name under which the field is known.
void AnimationClip::Describe(TypeInfo<AnimationClip>& type) {
  type.Base<Asset>()
      .Field<&AnimationClip::length>("length")
      .Field<&AnimationClip::isLooping>("loops")
      .Field<&AnimationClip::events>("events")
      .Field<&AnimationClip::moves>("moves");
}

void AnimatorParameter::Describe(TypeInfo<AnimatorParameter>& type) {
  type.Field<&AnimatorParameter::name>("name").Field<&AnimatorParameter::kind>("kind").Field<&AnimatorParameter::value>(
      "value");
}
void ControllerState::Describe(TypeInfo<ControllerState>& type) {
  type.Field<&ControllerState::name>("name")
      .Field<&ControllerState::clip>("clip")
      .Field<&ControllerState::length>("length")
      .Field<&ControllerState::isLooping>("loops")
      .Field<&ControllerState::speed>("speed");
}
void ControllerTransition::Describe(TypeInfo<ControllerTransition>& type) {
  DescribeFields<&ControllerTransition::from, &ControllerTransition::to, &ControllerTransition::when,
                 &ControllerTransition::exitTime, &ControllerTransition::duration>(type);
}
void ControllerLayer::Describe(TypeInfo<ControllerLayer>& type) {
  DescribeFields<&ControllerLayer::name, &ControllerLayer::start, &ControllerLayer::weight, &ControllerLayer::states,
                 &ControllerLayer::transitions>(type);
}
// Hidden applies to the field in front of it, so it has to follow each of the two. The methods
// Parameters and Clips are what remains for reading the controller.
void AnimatorController::Describe(TypeInfo<AnimatorController>& type) {
  // Read-only for scripts, because the animators that use it have already resolved its names.
  type.Base<Asset>()
      .Field<&AnimatorController::m_parameters>("parameters")
      .Hidden()
      .Field<&AnimatorController::m_layers>("layers")
      .Hidden()
      .Method<&AnimatorController::Parameters>("Parameters")
      .Method<&AnimatorController::Clips>("Clips");
}

void AnimatorState::Describe(TypeInfo<AnimatorState>& type) {
  DescribeFields<&AnimatorState::nameHash, &AnimatorState::fullPathHash, &AnimatorState::normalizedTime,
                 &AnimatorState::length, &AnimatorState::isLooping>(type);
  type.Method<&AnimatorState::IsName>("IsName");
}
// LayerCount is given as a getter without a setter, so layerCount can be read but not assigned.
void Animator::Describe(TypeInfo<Animator>& type) {
  type.Base<Component>()
      .Field<&Animator::m_controller>("controller")
      .Field<&Animator::speed>("speed")
      .Field<&Animator::updateMode>("updateMode")
      .Field<&Animator::animatesOffScreen>("animatesOffScreen")
      .Property<&Animator::LayerCount>("layerCount");
  type.Method<&Animator::Hash>("Hash")
      .Method<&Animator::GetBool>("GetBool")
      .Method<&Animator::GetInt>("GetInt")
      .Method<&Animator::GetFloat>("GetFloat")
      .Method<&Animator::SetBool>("SetBool")
      .Method<&Animator::SetInt>("SetInt")
      .Method<&Animator::SetFloat>("SetFloat")
      .Method<&Animator::SetTrigger>("SetTrigger")
      .Method<&Animator::ResetTrigger>("ResetTrigger")
      .Method<&Animator::Parameters>("Parameters")
      .Method<&Animator::HasParameter>("HasParameter");
  // Play is overloaded, taking a text or a number first, and the address of an overloaded method
  // is ambiguous until Pick names the signature. A pointer to a method carries no default
  // arguments either, so Defaults states them for the last parameters: -1 for the int32_t and
  // -1.0f for the float.
  type.Method<Pick<void(std::string_view, int32_t, float)>(&Animator::Play)>("Play")
      .Defaults(-1, -1.0f)
      .Method<Pick<void(int32_t, int32_t, float)>(&Animator::Play)>("Play")
      .Defaults(-1, -1.0f)
      .Method<&Animator::HasState>("HasState")
      .Method<&Animator::CurrentState>("CurrentState")
      .Defaults(0)
      .Method<&Animator::CurrentClips>("CurrentClips")
      .Defaults(0)
      .Method<&Animator::IsInTransition>("IsInTransition")
      .Defaults(0)
      .Method<&Animator::LayerWeight>("LayerWeight")
      .Method<&Animator::SetLayerWeight>("SetLayerWeight")
      .Method<&Animator::Advance>("Advance")
      .Method<&Animator::Rebind>("Rebind");
}

void AnimationState::Describe(TypeInfo<AnimationState>& type) {
  type.Field<&AnimationState::name>("name").Field<&AnimationState::length>("length").Field<&AnimationState::speed>(
      "speed");
}
void Animation::Describe(TypeInfo<Animation>& type) {
  type.Base<Component>()
      .Field<&Animation::m_clips>("clips")
      .Field<&Animation::m_playsAtStart>("playsAtStart")
      .Property<&Animation::Time>("time")
      .Method<&Animation::ClipCount>("ClipCount")
      .Method<&Animation::Clip>("Clip")
      .Method<&Animation::AddClip>("AddClip")
      .Method<&Animation::States>("States")
      .Method<&Animation::State>("State")
      .Method<&Animation::Play>("Play")
      .Defaults("")
      .Method<&Animation::Stop>("Stop")
      .Method<&Animation::IsPlaying>("IsPlaying")
      .Defaults("");
}

// The kinds of clip further down name this class as their Base and add just their own fields,
// ActivationClip none.
void TimelineClip::Describe(TypeInfo<TimelineClip>& type) {
  type.Base<Object>()
      .Field<&TimelineClip::m_name>("name")
      .Field<&TimelineClip::m_start>("start")
      .Field<&TimelineClip::m_duration>("duration");
}
void TimelineMarker::Describe(TypeInfo<TimelineMarker>& type) {
  type.Base<Object>().Field<&TimelineMarker::m_name>("name").Field<&TimelineMarker::m_time>("time");
}
void TimelineTrack::Describe(TypeInfo<TimelineTrack>& type) {
  type.Base<Object>().Field<&TimelineTrack::m_name>("name");
}
// Tracks are offered by a method and not as a field, and the asset is loaded by Timeline::Load
// rather than by the general loader that AnimationClip uses. The length is both a field and a
// method, and Hidden belongs to the field.
void Timeline::Describe(TypeInfo<Timeline>& type) {
  type.Base<Asset>()
      .Field<&Timeline::m_duration>("duration")
      .Hidden()
      .Method<&Timeline::Duration>("Duration")
      .Method<&Timeline::Tracks>("Tracks")
      .Method<&Timeline::FindTrack>("FindTrack");
}
// A class without fields of its own still names its base, from which it gets the name field.
void ActivationTrack::Describe(TypeInfo<ActivationTrack>& type) {
  type.Base<TimelineTrack>();
}
void ActivationClip::Describe(TypeInfo<ActivationClip>& type) {
  type.Base<TimelineClip>();
}
void AnimatorTrack::Describe(TypeInfo<AnimatorTrack>& type) {
  type.Base<TimelineTrack>();
}
// StatePlay copies both fields when a run begins, so a new value counts from the next run.
void AnimatorClip::Describe(TypeInfo<AnimatorClip>& type) {
  type.Base<TimelineClip>().Field<&AnimatorClip::state>("state").Field<&AnimatorClip::layer>("layer");
}
void AudioTrack::Describe(TypeInfo<AudioTrack>& type) {
  type.Base<TimelineTrack>();
}
void SoundClip::Describe(TypeInfo<SoundClip>& type) {
  type.Base<TimelineClip>().Field<&SoundClip::sound>("sound").Field<&SoundClip::isLooping>("loops");
}
void SignalTrack::Describe(TypeInfo<SignalTrack>& type) {
  type.Base<TimelineTrack>();
}
// Two bases: TimelineMarker gives the name and the time, EventCall the fields of the call that Run
// makes.
void Signal::Describe(TypeInfo<Signal>& type) {
  type.Base<TimelineMarker>().Base<EventCall>();
}

void TrackBinding::Describe(TypeInfo<TrackBinding>& type) {
  type.Field<&TrackBinding::track>("track").Field<&TrackBinding::node>("node");
}
// The accessors make an assignment of timeline go through SetTimeline, which stops the run in
// progress; writing the member directly would leave that run with the old plan. In the same way
// time is set by SetTime, which marks the jump for the next Move.
void TimelinePlayer::Describe(TypeInfo<TimelinePlayer>& type) {
  type.Base<Component>()
      .Field<&TimelinePlayer::m_timeline>("timeline")
      .Accessors<&TimelinePlayer::GetTimeline, &TimelinePlayer::SetTimeline>()
      .Field<&TimelinePlayer::m_playsAtStart>("playsAtStart")
      .Field<&TimelinePlayer::m_bindings>("bindings")
      .State<&TimelinePlayer::stopped>("stopped")
      .Property<&TimelinePlayer::Time, &TimelinePlayer::SetTime>("time")
      .Property<&TimelinePlayer::Duration>("duration");
  type.Method<&TimelinePlayer::Bind>("Bind")
      .Method<&TimelinePlayer::BoundTo>("BoundTo")
      .Method<&TimelinePlayer::Play>("Play")
      .Method<&TimelinePlayer::Pause>("Pause")
      .Method<&TimelinePlayer::Resume>("Resume")
      .Method<&TimelinePlayer::Stop>("Stop")
      .Method<&TimelinePlayer::IsPlaying>("IsPlaying")
      .Method<&TimelinePlayer::IsPaused>("IsPaused");
}

// Classes are added after those of their bases that belong to this module: EventCall before
// ClipEvent and Signal, TimelineClip before its three kinds of clip. A new class should keep to
// this order.
void DescribeAnimation(ClassRegistry& registry) {
  registry.Add<EventCall>();
  registry.Add<ClipEvent>();
  registry.Add<ClipMove>();
  registry.Add<AnimationClip>();
  registry.Add<AnimatorParameterKind>();
  registry.Add<AnimatorParameter>();
  registry.Add<ControllerState>();
  registry.Add<ControllerTransition>();
  registry.Add<ControllerLayer>();
  registry.Add<AnimatorController>();
  registry.Add<AnimatorUpdateMode>();
  registry.Add<AnimatorState>();
  registry.Add<Animator>();
  registry.Add<AnimationState>();
  registry.Add<Animation>();
  registry.Add<TimelineClip>();
  registry.Add<TimelineMarker>();
  registry.Add<TimelineTrack>();
  registry.Add<ActivationTrack>();
  registry.Add<ActivationClip>();
  registry.Add<AnimatorTrack>();
  registry.Add<AnimatorClip>();
  registry.Add<AudioTrack>();
  registry.Add<SoundClip>();
  registry.Add<SignalTrack>();
  registry.Add<Signal>();
  registry.Add<Timeline>();
  registry.Add<TrackBinding>();
  registry.Add<TimelinePlayer>();
  // Each entry joins a class with the name of its kind and a loader. AnimationClip uses the
  // general PartReader::LoadFields, while the other two bring a Load of their own.
  AssetKinds::Add({&ClassOf<AnimationClip>, "clip", PartReader::LoadFields<AnimationClip>});
  AssetKinds::Add({&ClassOf<AnimatorController>, "controller", AnimatorController::Load});
  AssetKinds::Add({&ClassOf<Timeline>, "timeline", Timeline::Load});
}

}  // namespace Engine
