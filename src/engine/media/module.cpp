/*
 * Tells the type system which members of the media classes can be reached by name, and enters
 * these classes in the registry. Each Describe function lists the fields, properties and methods
 * of its class; DescribeMedia adds the classes and ties file extensions to the functions that load
 * them. The names given here as text are the ones content and scripts depend on, so renaming a C++
 * member leaves them as they are, but changing the text does not.
 */
#include "engine/media/module.h"

#include "engine/content/PartReader.h"
#include "engine/media/AudioListener.h"
#include "engine/media/AudioSource.h"
#include "engine/media/ParticleGraphic.h"
#include "engine/media/ParticleSystem.h"
#include "engine/media/SkeletonAnimation.h"
#include "engine/media/SkeletonGraphic.h"
#include "engine/media/VideoPlayer.h"
#include "engine/values/Curve.h"
#include "engine/values/Fields.h"

namespace Engine {

void AudioClip::Describe(TypeInfo<AudioClip>& type) {
  type.Base<Asset>().Property<&AudioClip::Length>("length");
}

void AudioListener::Describe(TypeInfo<AudioListener>& type) {
  type.Base<Component>();
}

void AudioSource::Describe(TypeInfo<AudioSource>& type) {
  type.Base<Component>();
  DescribeFields<&AudioSource::clip, &AudioSource::loop, &AudioSource::playOnAwake, &AudioSource::mute,
                 &AudioSource::volume, &AudioSource::spatialBlend, &AudioSource::dopplerLevel, &AudioSource::spread,
                 &AudioSource::rolloff, &AudioSource::minDistance, &AudioSource::maxDistance>(type);
  // A property with one accessor can only be read, as "isPlaying"; "time" has a setter as well.
  // Defaults belongs to the method entered just before it, here PlayOnce, so the two have to stay
  // together.
  type.Property<&AudioSource::IsPlaying>("isPlaying")
      .Property<&AudioSource::Time, &AudioSource::SetTime>("time")
      .Method<&AudioSource::Play>("Play")
      .Method<&AudioSource::PlayOnce>("PlayOnce")
      .Defaults(1.0f)
      .Method<&AudioSource::Pause>("Pause")
      .Method<&AudioSource::GoOn>("GoOn")
      .Method<&AudioSource::Stop>("Stop");
}

void VideoClip::Describe(TypeInfo<VideoClip>& type) {
  type.Base<Asset>();
  // VideoClip::Load fills these fields from the attributes of the description. The length is not
  // stored but worked out: 90 frames at a rate of 30 give 3 seconds.
  DescribeFields<&VideoClip::frameCount, &VideoClip::frameRate, &VideoClip::width, &VideoClip::height>(type);
  type.Property<&VideoClip::Length>("length");
}

void VideoPlayer::Describe(TypeInfo<VideoPlayer>& type) {
  // Names Component as the base and passes over AnimatedComponent, which only adds joining and
  // leaving the frames and has nothing to describe.
  type.Base<Component>();
  DescribeFields<&VideoPlayer::clip, &VideoPlayer::playOnAwake, &VideoPlayer::loop, &VideoPlayer::speed,
                 &VideoPlayer::target>(type);
  // The private field comes with its accessors because a new path has to go through SetPath, which
  // ends the running video and asks for the new one. Writing m_path alone would leave the old
  // format and position in force.
  type.Field<&VideoPlayer::m_path>("path")
      .Accessors<&VideoPlayer::Path, &VideoPlayer::SetPath>()
      .State<&VideoPlayer::prepared>("prepared")
      .State<&VideoPlayer::endReached>("endReached");
  type.Property<&VideoPlayer::GetTexture>("texture")
      .Property<&VideoPlayer::IsPrepared>("isPrepared")
      .Property<&VideoPlayer::IsPlaying>("isPlaying")
      .Property<&VideoPlayer::FrameCount>("frameCount")
      .Property<&VideoPlayer::FrameRate>("frameRate")
      .Property<&VideoPlayer::Length>("length")
      .Property<&VideoPlayer::Frame, &VideoPlayer::SetFrame>("frame")
      .Property<&VideoPlayer::Time, &VideoPlayer::SetTime>("time")
      .Method<&VideoPlayer::Prepare>("Prepare")
      .Method<&VideoPlayer::Play>("Play")
      .Method<&VideoPlayer::Pause>("Pause")
      .Method<&VideoPlayer::Stop>("Stop");
}

void SkeletonClip::Describe(TypeInfo<SkeletonClip>& type) {
  type.Field<&SkeletonClip::name>("name").Field<&SkeletonClip::length>("length");
}

void SkeletonData::Describe(TypeInfo<SkeletonData>& type) {
  type.Base<Asset>().Field<&SkeletonData::animations>("animations");
}

void SkeletonTrack::Describe(TypeInfo<SkeletonTrack>& type) {
  // Length is not among these, so a reader by name has to take animationEnd - animationStart. The
  // time may be greater than that, as it grows on over the passes.
  DescribeFields<&SkeletonTrack::name, &SkeletonTrack::loop, &SkeletonTrack::time, &SkeletonTrack::animationStart,
                 &SkeletonTrack::animationEnd>(type);
}

void SkeletonPlayer::Describe(TypeInfo<SkeletonPlayer>& type) {
  DescribeFields<&SkeletonPlayer::skeleton, &SkeletonPlayer::firstAnimation, &SkeletonPlayer::loop>(type);
  // The default 0 repeats that of Track's index in the class, because a pointer to a method does
  // not carry default arguments. Change both together.
  type.State<&SkeletonPlayer::completed>("completed")
      .Property<&SkeletonPlayer::AnimationName, &SkeletonPlayer::SetAnimationName>("animationName")
      .Method<&SkeletonPlayer::SetAnimation>("SetAnimation")
      .Method<&SkeletonPlayer::Track>("Track")
      .Defaults(0)
      .Method<&SkeletonPlayer::Advance>("Advance");
}

void SkeletonAnimation::Describe(TypeInfo<SkeletonAnimation>& type) {
  // Takes its members from two bases: the component side, and the player that it shares with
  // SkeletonGraphic. What is described for SkeletonPlayer therefore needs no second entry here.
  type.Base<Component>().Base<SkeletonPlayer>().Field<&SkeletonAnimation::colour>("colour");
}

void SkeletonGraphic::Describe(TypeInfo<SkeletonGraphic>& type) {
  type.Base<Graphic>().Base<SkeletonPlayer>();
}

// SkeletonPlayer has no entry of its own, as it is only a base; it is reached through
// SkeletonAnimation and SkeletonGraphic.
void DescribeMedia(ClassRegistry& registry) {
  registry.Add<ParticleValueMode>();
  registry.Add<ParticleValue>();
  registry.Add<ParticlePush>();
  registry.Add<ParticleShape>();
  registry.Add<ParticleSystem>();
  registry.Add<ParticleGraphic>();
  registry.Add<ParticlePicture>();
  registry.Add<SkeletonClip>();
  registry.Add<SkeletonData>();
  registry.Add<SkeletonTrack>();
  registry.Add<SkeletonAnimation>();
  registry.Add<SkeletonGraphic>();
  registry.Add<AudioRolloff>();
  registry.Add<AudioClip>();
  registry.Add<AudioListener>();
  registry.Add<AudioSource>();
  registry.Add<VideoClip>();
  registry.Add<VideoPlayer>();
  // One kind can have several extensions, parted by spaces.
  AssetKinds::Add({&ClassOf<AudioClip>, "wav ogg mp3 flac aiff", AudioClip::Load});
  // The extension is that of the description beside a video, not of the video file itself.
  AssetKinds::Add({&ClassOf<VideoClip>, "video", VideoClip::Load});
  // A skeleton is read field by field with the general loader, while VideoClip has its own to
  // check the values.
  AssetKinds::Add({&ClassOf<SkeletonData>, "skeleton", PartReader::LoadFields<SkeletonData>});
}

}  // namespace Engine
