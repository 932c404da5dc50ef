#include "engine/media/module.h"

#include "engine/content/AssetKinds.h"
#include "engine/media/AudioListener.h"
#include "engine/media/ParticleGraphic.h"
#include "engine/media/ParticleSystem.h"
#include "engine/media/SkeletonAnimation.h"
#include "engine/media/SkeletonGraphic.h"
#include "engine/media/SoundRecord.h"
#include "engine/media/VideoPlayer.h"
#include "engine/scene/SceneControl.h"
#include "engine/values/Curve.h"
#include "engine/values/TypeInfo.h"

namespace Engine {

void AudioClip::Describe(TypeInfo<AudioClip>& type) {
  type.Base<Asset>().Property<&AudioClip::Length>("length");
}

void AudioListener::Describe(TypeInfo<AudioListener>& type) {
  type.Base<Component>();
}

void AudioSource::Describe(TypeInfo<AudioSource>& type) {
  type.Base<Component>()
      .Field<&AudioSource::clip>("clip")
      .Field<&AudioSource::loop>("loop")
      .Field<&AudioSource::playOnAwake>("playOnAwake")
      .Field<&AudioSource::mute>("mute")
      .Field<&AudioSource::volume>("volume")
      .Field<&AudioSource::spatialBlend>("spatialBlend")
      .Field<&AudioSource::dopplerLevel>("dopplerLevel")
      .Field<&AudioSource::spread>("spread")
      .Field<&AudioSource::rolloff>("rolloff")
      .Field<&AudioSource::minDistance>("minDistance")
      .Field<&AudioSource::maxDistance>("maxDistance");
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
  type.Base<Asset>()
      .Field<&VideoClip::frameCount>("frameCount")
      .Field<&VideoClip::frameRate>("frameRate")
      .Field<&VideoClip::width>("width")
      .Field<&VideoClip::height>("height")
      .Property<&VideoClip::Length>("length");
}

void VideoPlayer::Describe(TypeInfo<VideoPlayer>& type) {
  type.Base<Component>()
      .Field<&VideoPlayer::clip>("clip")
      .Field<&VideoPlayer::playOnAwake>("playOnAwake")
      .Field<&VideoPlayer::loop>("loop")
      .Field<&VideoPlayer::speed>("speed")
      .Field<&VideoPlayer::target>("target")
      .Field<&VideoPlayer::m_path>("path")
      .Through<&VideoPlayer::Path, &VideoPlayer::SetPath>()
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
  type.Field<&SkeletonTrack::name>("name")
      .Field<&SkeletonTrack::loop>("loop")
      .Field<&SkeletonTrack::time>("time")
      .Field<&SkeletonTrack::animationStart>("animationStart")
      .Field<&SkeletonTrack::animationEnd>("animationEnd");
}

void SkeletonPlayer::Describe(TypeInfo<SkeletonPlayer>& type) {
  type.Field<&SkeletonPlayer::skeleton>("skeleton")
      .Field<&SkeletonPlayer::firstAnimation>("firstAnimation")
      .Field<&SkeletonPlayer::loop>("loop")
      .State<&SkeletonPlayer::completed>("completed")
      .Property<&SkeletonPlayer::AnimationName, &SkeletonPlayer::SetAnimationName>("animationName")
      .Method<&SkeletonPlayer::SetAnimation>("SetAnimation")
      .Method<&SkeletonPlayer::Track>("Track")
      .Defaults(0)
      .Method<&SkeletonPlayer::Advance>("Advance");
}

void SkeletonAnimation::Describe(TypeInfo<SkeletonAnimation>& type) {
  type.Base<Component>().Base<SkeletonPlayer>().Field<&SkeletonAnimation::colour>("colour");
}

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
  AssetKinds::Add({&ClassOf<AudioClip>, "wav ogg mp3 flac aiff", AudioClip::Load});
  AssetKinds::Add({&ClassOf<VideoClip>, "video", VideoClip::Load});
  AssetKinds::Add({&ClassOf<SkeletonData>, "skeleton", SkeletonData::Load});
  SceneControl::AtReset(SoundRecord::End);
}

}  // namespace Engine
