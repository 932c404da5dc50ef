/*
 * Checks how SoundManager mixes music and effects, and when it lets go of their bundles. The
 * sounds are published as content packages, so the content has to be started before ResMgr and
 * SoundManager are initialized. The tests start tracks and effects, move real time on, and read
 * the volumes from the players on the manager object. Expected fades rest on the sounds' length of
 * four seconds.
 */
#include "assets/audio/SoundManager.h"

#include "assets/TestContent.h"
#include "assets/resources/ResMgr.h"
#include "core/bus/Manager.h"
#include "engine/media/AudioClip.h"
#include "engine/media/AudioSource.h"

using Engine::AudioSource;
using testing::ElementsAre;
using testing::FloatNear;
using testing::IsEmpty;

namespace {

class SoundManagerTest : public testing::Test {
 protected:
  SoundManagerTest() {
    for (const std::string name : {"Town", "Wood", "Horn"})
      content.Ship("music/Music/" + name + ".assetbundle/" + name + ".wav", WaveOf(4));
    content.Start();
    ResMgr::Init();
    SoundManager::Init();
  }
  // One entry for each player that is running the clip, so a comparison also checks how many there
  // are.
  static std::vector<float> Volumes(std::string_view clip) {
    std::vector<float> volumes;
    for (const AudioSource* player : Manager::GetManagerObj()->GetAll<AudioSource>()) {
      if (player->clip && player->clip->Name() == clip && player->IsPlaying()) volumes.push_back(player->volume);
    }
    return volumes;
  }
  static auto Is(float volume) { return ElementsAre(FloatNear(volume, 1e-4f)); }
  void Pass(double seconds) {
    // Eight frames a second, of 0.125 each, with no game time: fades that followed game time would
    // not move.
    world.Step(static_cast<int>(seconds * 8), 0, 0.125);
  }  // while the game's time stands still

  GameWorld world;
  TestContent content{world};
};

TEST_F(SoundManagerTest, AnEffectLowersTheMusicWhileItPlays) {
  world.Run("SoundManager.PlayBG('Town') SoundManager.Play('Horn', false, false, 1)");
  // Town sinks from 1 to 0.05 within the fade of one second, with 0.525 half way. The Horn lasts 4
  // seconds, so the rise begins at 3 and is complete at 4.
  const std::pair<double, float> steps[] = {{0.5, 0.525f}, {0.5, 0.05f}, {2, 0.05f}, {0.5, 0.525f}, {0.5, 1}};
  for (const auto& [seconds, volume] : steps) {
    Pass(seconds);
    EXPECT_THAT(Volumes("Town"), Is(volume));
  }
  Pass(0.25);
  EXPECT_FALSE(SoundManager::IsPlaying("Horn"));
  EXPECT_EQ(world.CountOf<AudioSource>(), 1);
}

TEST_F(SoundManagerTest, TracksCrossFadeAndTheOldOneIsUnloaded) {
  SoundManager::PlayBG("Town");
  SoundManager::Play("Horn", false, false, 3);  // whose fade back must not bring the old track back
  SoundManager::PlayBG("Wood", 2);
  Pass(1.5);
  // 1.5 of the 2 seconds are over, which leaves Town a quarter of its volume.
  EXPECT_THAT(Volumes("Town"), Is(0.25));
  EXPECT_THAT(Volumes("Wood"), Is(0.7f));
  Pass(3);
  EXPECT_FALSE(SoundManager::IsPlaying("Town"));
  EXPECT_THAT(content.OpenBundles(), ElementsAre("music%horn", "music%wood"));
  EXPECT_FALSE(SoundManager::PlayBG("None"));
  // The Horn has ended by now, but its bundle stays open until this call; Wood is playing and
  // keeps its own.
  SoundManager::ClearAll();
  EXPECT_THAT(content.OpenBundles(), ElementsAre("music%wood"));
}

TEST_F(SoundManagerTest, StopEndsAllPlayersOfANameAndAFadeEndsItsOwnPlayer) {
  for (const bool reset : {false, false, true}) SoundManager::Play("Horn", reset, true, 0, 0.5);
  EXPECT_THAT(Volumes("Horn"), ElementsAre(0.5, 0.5));
  SoundManager::Stop("Horn");
  EXPECT_THAT(Volumes("Horn"), IsEmpty());

  SoundManager::PlayBG("Town");
  SoundManager::Stop("Town", 1);
  // Starts a second player while the first still fades. The fade must take only its own player
  // away, which leaves one at 1 after a full second.
  SoundManager::PlayBG("Town");
  Pass(0.5);
  EXPECT_THAT(Volumes("Town"), ElementsAre(0.5, 1));
  Pass(0.5);
  EXPECT_THAT(Volumes("Town"), Is(1));
}

TEST_F(SoundManagerTest, MusicThatIsSwitchedOffStaysSilent) {
  SoundManager::PlayBG("Town");
  SoundManager::Play("Horn", false, false, 1);
  Pass(2);
  SoundManager::SetSoundSwitch(false, true);
  SoundManager::Play("Horn", true, false, 1);
  // Outlasts the Horn with its fades, whose end must not lift the music that is switched off.
  Pass(6);
  EXPECT_THAT(Volumes("Town"), Is(0));
  SoundManager::Play("Wood", false, true);
  SoundManager::SetSoundSwitch(true, false);
  EXPECT_TRUE(SoundManager::Play("Horn"));
  SoundManager::SetSoundSwitch(true, true);
  EXPECT_THAT(Volumes("Town"), Is(1));
  EXPECT_THAT(Volumes("Wood"), Is(0));
  EXPECT_THAT(Volumes("Horn"), IsEmpty());
}

TEST_F(SoundManagerTest, OnlyTheTrackThatWasAskedForLastStarts) {
  world.Run(
      "SoundManager.PlayBGAsync('Town') SoundManager.PlayBGAsync('Wood') "
      "SoundManager.PlayAsync('Horn') SoundManager.PlayAsync('Horn')");
  Pass(1);
  EXPECT_THAT(Volumes("Town"), IsEmpty());
  EXPECT_THAT(Volumes("Wood"), Is(1));
  EXPECT_THAT(Volumes("Horn"), Is(1));

  SoundManager::ClearAll();
  SoundManager::PlayBGAsync("Town");
  // Overtakes the pending load of Town, which must not start when it arrives.
  SoundManager::PlayBG("Wood", 1);
  Pass(2);
  EXPECT_THAT(Volumes("Town"), IsEmpty());
  EXPECT_THAT(Volumes("Wood"), Is(1));
}

TEST_F(SoundManagerTest, AFailedLoadAndAReloadForgetTheTrack) {
  SoundManager::PlayBGAsync("Late");
  Pass(2);
  EXPECT_FALSE(SoundManager::PlayBG("Late"));

  SoundManager::PlayBG("Town");
  SoundManager::UnInit();
  Manager::DestroyManagerObj();
  world.Step();
  EXPECT_FALSE(SoundManager::PlayBG("Town"));
  SoundManager::Init();
  SoundManager::PlayBG("Town");
  EXPECT_THAT(Volumes("Town"), Is(1));
}

TEST_F(SoundManagerTest, ACallerGetsAPlayerOfHisOwn) {
  world.Run("handle = SoundManager.AsyncGetAudioSource('Horn', function(source) player = source end)");
  Pass(1);
  EXPECT_EQ(world.Run("return handle.isDone and player.volume == 1 and not SoundManager.IsPlaying('Horn')"), "True");
  // The caller's player holds its bundle, so ClearAll leaves it open until StopAudioSource has
  // been called.
  SoundManager::ClearAll();
  EXPECT_THAT(content.OpenBundles(), ElementsAre("music%horn"));
  world.Run("SoundManager.StopAudioSource(player)");
  EXPECT_EQ(world.CountOf<AudioSource>(), 0);
  SoundManager::ClearAll();
  EXPECT_THAT(content.OpenBundles(), IsEmpty());
}

}  // namespace
