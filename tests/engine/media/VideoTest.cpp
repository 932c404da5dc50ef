/*
 * Checks the video player from preparing to the end of the film. Setting a path or calling Play
 * only asks for the preparation, which is done in a later step of the world; until then there are
 * no frames, no texture and no playing. The fixture writes down the prepared and endReached events
 * in order, and Told hands them out.
 */
#include "engine/device/Files.h"
#include "engine/media/MediaWorld.h"
#include "engine/media/VideoPlayer.h"

namespace Engine {
namespace {

class VideoTest : public MediaTest {
 protected:
  VideoTest() {
    // This description serves for intro.mp4, which itself is never written: 60 frames at 30 a
    // second, so 2 seconds.
    Files::Write(world.folder / "intro.video", R"(<VideoClip frameCount="60" frameRate="30" width="64" height="32"/>)");
    Files::Write(world.folder / "broken.video", R"(<VideoClip frameCount="0"/>)");
    Files::Write(world.folder / "unknown.mp4", "pictures");
    player = Add<VideoPlayer>();
    player->playOnAwake = false;
    player->prepared.Add(this, [this](VideoPlayer*) { told += "prepared "; });
    player->endReached.Add(this, [this](VideoPlayer*) { told += "end "; });
  }
  std::string File(const std::string& name) const { return world.folder / name; }
  // Empties the text as well, so each check sees only what happened since the one before.
  std::string Told() { return std::exchange(told, {}); }
  VideoPlayer* player;
  std::string told;
};

TEST_F(VideoTest, PreparesLaterAndPlaysToItsEnd) {
  player->SetPath(File("intro.mp4"));
  EXPECT_EQ(player->FrameCount(), 0);
  EXPECT_FALSE(player->GetTexture());
  world.Step();
  EXPECT_EQ(Told(), "prepared ");
  EXPECT_EQ(player->FrameCount(), 60);
  EXPECT_EQ(player->FrameRate(), 30);
  EXPECT_EQ(player->GetTexture()->Width(), 64);
  EXPECT_FALSE(player->IsPlaying());

  // Videos run on real time: with the game at rest, 1.5 seconds still give 45 frames.
  Clock::SetTimeScale(0);
  player->Play();
  world.Step(3, 0.5);
  EXPECT_EQ(player->Frame(), 45);
  EXPECT_EQ(Told(), "");
  world.Step(2, 0.5);
  EXPECT_EQ(Told(), "end ");
  EXPECT_FALSE(player->IsPlaying());
  player->Play();
  EXPECT_EQ(player->Frame(), 0);
  EXPECT_TRUE(player->IsPlaying());
}

TEST_F(VideoTest, PlaysAClipInALoopAtItsSpeed) {
  ReadResources();
  player->clip = Resources::Load<VideoClip>("intro");
  player->loop = true;
  player->speed = 2;
  // Play before the preparation is remembered and takes effect once the player is prepared.
  player->Play();
  EXPECT_FALSE(player->IsPlaying());
  world.Step();
  EXPECT_TRUE(player->IsPlaying());
  // 2.25 seconds at double speed are 4.5 seconds of film: two ends and 0.5 of the third pass.
  world.Step(1, 2.25);
  EXPECT_EQ(Told(), "prepared end end ");
  EXPECT_NEAR(player->Time(), 0.5, 1e-5);
  player->Pause();
  world.Step(1, 5);
  EXPECT_NEAR(player->Time(), 0.5, 1e-5);
  // Another clip needs its own preparation, so Play has to wait for a step again.
  player->clip = New<VideoClip>();
  player->Play();
  EXPECT_FALSE(player->IsPlaying());
  world.Step(2);
  EXPECT_EQ(player->FrameCount(), 30);
  EXPECT_TRUE(player->IsPlaying());
  player->Stop();
  EXPECT_FALSE(player->IsPrepared());
}

TEST_F(VideoTest, ALoopOfNearlyNoLengthGoesOn) {
  ReadResources();
  player->clip = Resources::Load<VideoClip>("intro");
  player->loop = true;
  // Each step would hold a huge number of passes, and must return all the same.
  player->speed = 1e30f;
  player->Play();
  world.Step(3);
  EXPECT_TRUE(player->IsPlaying());
}

TEST_F(VideoTest, TheSamePathPreparesAgain) {
  for (int i = 0; i < 2; ++i) {
    player->SetPath(File("intro.mp4"));
    player->Prepare();
    world.Step(2);
    EXPECT_EQ(Told(), "prepared ");
    player->Play();
    // Disabling also discards the preparation. Enabling prepares again, but does not play, since
    // playOnAwake is off.
    player->SetEnabled(false);
    EXPECT_FALSE(player->IsPlaying());
    player->SetEnabled(true);
    world.Step();
    EXPECT_EQ(Told(), "prepared ");
    EXPECT_FALSE(player->IsPlaying());
  }
}

TEST_F(VideoTest, SaysWhatItCannotShow) {
  // One has no file at all, the other a description without frames. Each gives a single error,
  // although Play follows SetPath.
  for (const char* name : {"nowhere.mp4", "broken.mp4"}) {
    world.log.Clear();
    player->SetPath(File(name));
    player->Play();
    world.Step(2);
    EXPECT_EQ(Told(), "") << name;
    EXPECT_FALSE(player->IsPlaying());
    EXPECT_EQ(world.log.Texts(LogType::Error).size(), 1) << name;
  }
  // The film is there but has no description; it is still prepared and comes to an end.
  player->SetPath(File("unknown.mp4"));
  player->Play();
  world.Step(4, 0.5);
  EXPECT_EQ(Told(), "prepared end ");
}

}  // namespace
}  // namespace Engine
