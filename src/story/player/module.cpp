/*
 * Describes the story player to the class registry: its base, its shared instance, its fields and
 * the methods that can be called by name.
 */
#include "story/module.h"

#include "engine/content/Template.h"
#include "engine/controls/Button.h"
#include "engine/media/AudioClip.h"
#include "engine/media/AudioSource.h"
#include "engine/media/VideoPlayer.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"
#include "story/graph/StoryGraph.h"
#include "story/player/StoryGameMgr.h"

void StoryGameMgr::Describe(Engine::TypeInfo<StoryGameMgr>& type) {
  using M = StoryGameMgr;
  // curGraph is described as read-only, because a plain write would skip the OnExit and StartPlay
  // that ChangeGraph runs.
  type.Base<Engine::Component>().State<&M::instance>("instance").State<&M::curGraph>("curGraph").ReadOnly();
  // May be left unset: OnStart looks for the three nodes by name, and the player does without the
  // others.
  Engine::DescribeFields<&M::videoPlayer, &M::audio, &M::uiRoot, &M::AVProImage, &M::videoRoot, &M::skip>(type);
  // The strings are the names given out, apart from the C++ ones. HasVideo, HasVideoFailed,
  // ShowsEndedVideo, MusicNumber and EndMusic are not described here.
  type.Method<&M::Play>("Play")
      .Method<&M::UnInit>("UnInit")
      .Method<&M::StartStory>("StartStory")
      .Method<&M::StopStory>("StopStory")
      .Method<&M::ChangeGraph>("ChangeGraph")
      .Method<&M::Skip>("Skip")
      .Method<&M::ShowSkipBtn>("ShowSkipBtn")
      .Method<&M::LoadUIPrefab>("LoadUIPrefab")
      .Method<&M::LoadGamePrefab>("LoadGamePrefab")
      .Method<&M::LoadTimelinePrefab>("LoadTimelinePrefab")
      .Method<&M::PlayAVProVideo>("PlayAVProVideo")
      .Method<&M::ShowAVProVideo>("ShowAVProVideo")
      .Method<&M::StopVideo>("StopVideo")
      .Method<&M::GetAVProVideoTime>("GetAVProVideoTime")
      .Method<&M::SetVideoLoop>("SetVideoLoop")
      .Method<&M::SetPlaybackSpeed>("SetPlaybackSpeed")
      .Method<&M::PlaySoundEffect>("PlaySoundEffect")
      .Method<&M::PlayBGM>("PlayBGM")
      .Method<&M::StopBGM>("StopBGM");
}

void DescribeStoryPlayer(Engine::ClassRegistry& registry) {
  registry.Add<StoryGameMgr>();
}
