/*
 * Checks how audio sources keep time, report their volume and load their clips. A test makes a
 * source on a node of the fixture's world, moves time on with world.Step and then asks the source
 * or SoundRecord what is heard. No sound needs to be listened to: volumes and lengths are compared
 * as numbers. For the loading test, WaveFile builds small files in memory.
 */
#include <cstring>

#include "engine/device/Files.h"
#include "engine/media/AudioListener.h"
#include "engine/media/MediaWorld.h"
#include "engine/media/SoundRecord.h"

namespace Engine {
namespace {

class AudioTest : public MediaTest {
 protected:
  // Playing on awake is the default, yet the source stays silent until Play, since it gets its
  // clip only after it was added.
  AudioSource* AddSource(double length) {
    auto* source = Add<AudioSource>();
    source->clip = New<AudioClip>(length);
    source->clip->SetName("bell");
    return source;
  }
};

// As many samples of silence as it says.
std::string WaveFile(uint32_t samples, uint32_t rate = 8000) {
  // The four dots hold the place of the size, which is known and written over them only at the
  // end.
  std::string file = "RIFF....WAVEfmt ";
  // The type of the argument sets the width of the field, so each number has to be passed with its
  // exact type.
  const auto add = [&](auto number) {
    char bytes[sizeof number];
    std::memcpy(bytes, &number, sizeof number);
    file.append(bytes, sizeof number);
  };
  // Format block of 16 bytes: PCM, one channel, rate, bytes a second, and 2 bytes for each sample.
  add(uint32_t{16}), add(uint16_t{1}), add(uint16_t{1}), add(rate), add(2 * rate), add(uint16_t{2});
  add(uint16_t{16});
  file += "data";
  add(samples * 2);
  file.append(samples * 2, '\0');
  // The size leaves out the first 8 bytes: 12000 samples make 44 + 24000 bytes, so 24036 is
  // written.
  const auto size = static_cast<uint32_t>(file.size() - 8);
  std::memcpy(file.data() + 4, &size, sizeof size);
  return file;
}

TEST_F(AudioTest, SoundsEndInRealTimeWhateverTheGameDoes) {
  for (const float scale : {1.0f, 0.0f, 5.0f}) {
    Clock::SetTimeScale(scale);
    AudioSource* source = AddSource(2);
    EXPECT_FALSE(source->IsPlaying());
    source->Play();
    // This stops at 1.9 of 2 seconds and the next steps reach 2.1, so rounding cannot decide the
    // result.
    world.Step(19, 0.1);
    EXPECT_TRUE(source->IsPlaying()) << scale;
    EXPECT_NEAR(source->Time(), 1.9, 1e-5);
    world.Step(2, 0.1);
    EXPECT_FALSE(source->IsPlaying()) << scale;
  }
}

TEST_F(AudioTest, PausesAndGoesOn) {
  AudioSource* source = AddSource(2);
  source->Play();
  world.Step(1, 1.5);
  source->Pause();
  EXPECT_FALSE(source->IsPlaying());
  // Time that passes during the pause must not count: 1.5 + 0.6 seconds then pass the end at 2.
  world.Step(1, 10);
  source->GoOn();
  EXPECT_TRUE(source->IsPlaying());
  EXPECT_NEAR(source->Time(), 1.5, 1e-5);
  world.Step(1, 0.6);
  EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioTest, ALoopEndsWithItsPassWhenItIsSwitchedOff) {
  AudioSource* source = AddSource(2);
  source->loop = true;
  source->Play();
  // Five seconds are two whole passes and one second of the third, which may still finish after
  // the loop is switched off.
  world.Step(5, 1);
  EXPECT_TRUE(source->IsPlaying());
  EXPECT_NEAR(source->Time(), 1, 1e-5);
  source->loop = false;
  world.Step(1, 0.9);
  EXPECT_TRUE(source->IsPlaying());
  world.Step(1, 0.2);
  EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioTest, OnlyEnabledSourcesAreHeard) {
  AudioSource* source = AddSource(2);
  source->SetEnabled(false);
  source->Play();
  EXPECT_FALSE(source->IsPlaying());
  source->SetEnabled(true);  // it plays when it awakes
  EXPECT_TRUE(source->IsPlaying());
  source->GetNode().SetActive(false);
  EXPECT_FALSE(source->IsPlaying());
  source->playOnAwake = false;
  source->GetNode().SetActive(true);
  EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioTest, TellsWhatWouldBeHeard) {
  // Recording begins before anything plays, so that the start of the bell is among the entries.
  SoundRecord::Begin();
  AudioSource* source = AddSource(2);
  source->volume = 0.5;
  source->Play();
  auto* ring = New<AudioClip>(1.0);
  ring->SetName("ring");
  // The volume given here is multiplied by that of the source: 0.5 * 0.5 gives the 25 below.
  source->PlayOnce(ring, 0.5);

  const auto heard = [] {
    std::string all;
    for (const PlayingSound& sound : SoundRecord::Playing()) {
      all += sound.clip->Name() + " " + std::to_string(static_cast<int>(sound.volume * 100)) + ";";
    }
    return all;
  };
  EXPECT_EQ(heard(), "bell 50;ring 25;");
  // Muted sounds stay in the list with volume 0 and run on, so the ring of one second is gone
  // after 1.5.
  source->mute = true;
  EXPECT_EQ(heard(), "bell 0;ring 0;");
  world.Step(1, 1.5);
  EXPECT_EQ(heard(), "bell 0;");
  source->Stop();

  using Kind = SoundRecord::Kind;
  // The ring ran out by itself, which leaves no entry; only the call of Stop does.
  std::vector<std::pair<Kind, std::string>> told;
  for (const SoundRecord::Entry& entry : SoundRecord::Entries()) told.emplace_back(entry.kind, entry.clip);
  EXPECT_EQ(told, (std::vector<std::pair<Kind, std::string>>{
                      {Kind::Started, "bell"}, {Kind::StartedOnce, "ring"}, {Kind::Stopped, "bell"}}));
}

TEST_F(AudioTest, SoundsOfTheSceneGetQuieterWithTheirDistance) {
  AudioSource* source = AddSource(2);
  source->Play();
  source->GetNode().SetPosition({0, 0, 40});
  const auto hear = [source](float blend, AudioRolloff rolloff, float min, float max) {
    source->spatialBlend = blend;
    source->rolloff = rolloff;
    source->minDistance = min;
    source->maxDistance = max;
    return source->Sounds().at(0).volume;
  };
  EXPECT_FLOAT_EQ(hear(1, AudioRolloff::Linear, 0, 60), 1) << "there is nobody to be far from";

  auto* listener = Add<AudioListener>();
  // Linear falls from 1 at the minimum to 0 at the maximum: 1 - 40 / 60. A blend of 0.5 lies
  // halfway between that and 1.
  EXPECT_FLOAT_EQ(hear(1, AudioRolloff::Linear, 0, 60), 1.0f / 3);
  EXPECT_FLOAT_EQ(hear(0.5, AudioRolloff::Linear, 0, 60), 2.0f / 3);
  EXPECT_FLOAT_EQ(hear(0, AudioRolloff::Linear, 0, 60), 1);
  EXPECT_FLOAT_EQ(hear(1, AudioRolloff::Linear, 0, 30), 0);
  EXPECT_FLOAT_EQ(hear(1, AudioRolloff::Linear, 50, 60), 1);
  // Logarithmic is minimum / distance, 10 / 40 here. Beyond the maximum the distance counts as 20,
  // which gives 10 / 20.
  EXPECT_FLOAT_EQ(hear(1, AudioRolloff::Logarithmic, 10, 500), 0.25);
  EXPECT_FLOAT_EQ(hear(1, AudioRolloff::Logarithmic, 10, 20), 0.5) << "it gets no quieter from there on";

  // This one stands where the source is, so it would hear full volume if it counted.
  auto* other = Add<AudioListener>();
  other->GetNode().SetPosition({0, 0, 40});
  EXPECT_FLOAT_EQ(hear(1, AudioRolloff::Linear, 0, 60), 1.0f / 3) << "the first listener counts";
  listener->SetEnabled(false);
  EXPECT_FLOAT_EQ(hear(1, AudioRolloff::Linear, 0, 60), 1);
}

TEST_F(AudioTest, ReadsLengthsFromFiles) {
  // 12000 samples at 8000 a second last 1.5 seconds.
  Files::Write(world.folder / "bell.wav", WaveFile(12000));
  Files::Write(world.folder / "broken.wav", "RIFF");
  Files::Write(world.folder / "slow.wav", WaveFile(12000, 2));  // a device would make 100 minutes of it
  Files::Write(world.folder / "fast.wav", WaveFile(12000, 10'000'000));
  ReadResources();
  const auto* clip = Resources::Load<AudioClip>("bell");
  ASSERT_TRUE(clip);
  EXPECT_EQ(clip->Length(), 1.5);
  EXPECT_EQ(clip->Name(), "bell");
  for (const char* name : {"broken", "slow", "fast"}) {
    // Cleared for each name, so that the message about one file cannot pass for that of the next.
    world.log.Clear();
    EXPECT_FALSE(Resources::Load<AudioClip>(name));
    EXPECT_FALSE(world.log.Lines().empty()) << name;
  }
}

}  // namespace
}  // namespace Engine
