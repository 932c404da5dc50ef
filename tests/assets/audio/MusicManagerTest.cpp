/*
 * Checks the volumes, the running players and the current track of MusicManager, partly through
 * Lua and partly by direct calls. The fixture writes short sounds and starts Town as background
 * music; the tests then start fades or sounds, let simulated time pass and compare. Effects and
 * music have separate switches, and the music has to come through fades, changes of track and
 * prominent pieces.
 */
#include "assets/audio/MusicManager.h"

#include "assets/AssetsUi.h"
#include "assets/TestContent.h"
#include "assets/audio/AudioModel.h"
#include "core/bus/MsgManager.h"
#include "engine/values/EnumInfo.h"

namespace {

class MusicManagerTest : public testing::Test {
 protected:
  MusicManagerTest() {
    for (const std::string name : {"Town", "Wood", "Fanfare", "Click_Common", "Click_Gems", "Click_VIP"}) {
      world.Write("resources/Music/" + name + ".wav", WaveOf(1));
    }
    world.Run(
        "MusicManager.Init() MusicManager.InitBackgoundMusic({'Town', 'Wood'}) MusicManager.Play('Town', false, 1, "
        "true)");
  }
  // Frames of 0.025 seconds, so 0.5 seconds make 20; a remainder shorter than a frame is dropped.
  void Pass(double seconds) { world.Step(static_cast<int>(seconds / 0.025), 0.025); }
  static float Volume(std::string_view name) { return MusicManager::GetMusicVolume(name); }

  GameWorld world;
};

TEST_F(MusicManagerTest, EachKindObeysItsSwitchAndEndedPlayersGo) {
  AudioModel::Init();
  MsgManager::Broadcast("music:action_sound_switch_update", {{"turn_on", false}});
  // The two calls without restart get a player each and the third adds none, which makes 2.
  for (const bool restart : {false, false, true}) MusicManager::Play("a_normal_click", restart);
  EXPECT_EQ(MusicManager::GetPlayingDic().At("Click_Common").size(), 2u);
  EXPECT_EQ(Volume("Click_Common"), 0);
  EXPECT_EQ(Volume("Town"), 1);
  MusicManager::SetSoundSwitch(true);
  EXPECT_EQ(Volume("Click_Common"), 1);
  // Longer than the clicks of one second, so only Town's player is left.
  Pass(1.3);
  EXPECT_EQ(world.CountOf<Engine::AudioSource>(), 1);
  EXPECT_NE(world.ErrorOf("MusicManager.IsLoop('Click_Common')"), "");
}

TEST_F(MusicManagerTest, AChangeOfTrackLeavesTheOldOnePlayingSilently) {
  world.Run("MusicManager.DelayChangeBGM('Wood', 0.5, 0.5)");
  Pass(0.4);
  EXPECT_NEAR(Volume("Town"), 0.5, 0.1);
  EXPECT_FALSE(MusicManager::IsPlaying("Wood"));
  Pass(1.2);
  // The switch must bring back the current track alone; Town goes on playing but has to stay at 0.
  MusicManager::SetBackgoundSwitch(false);
  MusicManager::SetBackgoundSwitch(true);
  EXPECT_EQ(MusicManager::GetCurPlayingBGM(), "Wood");
  EXPECT_TRUE(MusicManager::IsPlaying("Town"));
  EXPECT_EQ(Volume("Town"), 0);
  EXPECT_EQ(Volume("Wood"), 1);

  MusicManager::DelayChangeBGM("Town", 0.5, 0.5);
  Pass(1.5);
  EXPECT_EQ(MusicManager::GetCurPlayingBGM(), "Town");
  EXPECT_EQ(Volume("Town"), 1);
  EXPECT_EQ(Volume("Wood"), 0);
}

TEST_F(MusicManagerTest, OfSeveralChangesTheLastHolds) {
  MusicManager::DelayChangeBGM("Wood", 0.5, 2);
  Pass(1);
  // Comes while the change to Wood is still under way, and is itself overtaken 0.2 seconds later.
  MusicManager::DelayChangeBGM("Fanfare", 0.5, 0.5);
  Pass(0.2);
  MusicManager::DelayChangeBGM("Town", 0.5, 0.5);
  Pass(3);
  EXPECT_FALSE(MusicManager::IsPlaying("Fanfare"));
  EXPECT_EQ(Volume("Town"), 1);
  EXPECT_EQ(Volume("Wood"), 0);
}

TEST_F(MusicManagerTest, RampsEndWithTheSwitchOrWhenTheyCannotMove) {
  MusicManager::DynamicAddMusicVolume("Town", 1, 1);
  MusicManager::DynamicAddMusicVolume("Town", 0.5, -1);
  Pass(0.5);
  EXPECT_EQ(Volume("Town"), 0.5);
  for (const float target : {0.25f, 0.0f}) {
    MusicManager::DynamicReduceMusicVolume("Town", target, 0);
    Pass(0.2);
    EXPECT_EQ(Volume("Town"), target);
  }

  MusicManager::DynamicAddMusicVolume("Town", 0, 1);
  Pass(0.5);
  // Cuts a rise short; its remaining steps must not lift the volume again.
  MusicManager::SetBackgoundSwitch(false);
  Pass(1);
  EXPECT_EQ(Volume("Town"), 0);
}

TEST_F(MusicManagerTest, TheMusicComesBackAfterTheLastProminentPiece) {
  MusicManager::StartPlayProminentMusic("Fanfare", 0, 0);
  Pass(0.75);
  // Fanfare ends after 1 second and Click_VIP after 1.75. At 1.65 the music must still be silent,
  // although the first piece is over, and at 2.25 it must be back.
  MusicManager::StartPlayProminentMusic("Click_VIP", 0, 0);
  Pass(0.9);
  EXPECT_EQ(Volume("Town"), 0);
  Pass(0.6);
  EXPECT_EQ(Volume("Town"), 1);
}

TEST_F(MusicManagerTest, ButtonsHaveTheirOwnSoundsInTheMainWindow) {
  struct Windows : AssetsUi {
    // Takes the parent's name as the window's, so a button made below "Main" counts as one in the
    // main window.
    std::string WindowName(Engine::Node& node) override { return node.Parent()->Name(); }
  };
  Plugged<Windows> windows;
  const char* const cases[][3] = {
      {"Main", "vip_btn", "Click_VIP"}, {"Shop", "vip_btn", "Click_Common"}, {"Shop", "gem_btn", "Click_Gems"}};
  for (const auto& [window, button, sound] : cases) {
    world.SetGlobal("button", world.Make(button, world.Make(window)));
    world.Run("AudioModel.HandleClickAudio(button, Enum_Music.a_normal_click)");
    EXPECT_THAT(MusicManager::GetPlayingDic().Keys(), testing::ElementsAre("Town", sound));
    // Otherwise the sound would still be among the keys that the next case compares.
    MusicManager::Stop(sound);
  }
  EXPECT_EQ(Engine::EnumOf<Enum_Music>().Members().size(), 166u);
}

}  // namespace
