/*
 * Checks sound at two levels. One test plays a clip through a whole SoundDevice, with SDL writing
 * its output to a file, and counts the samples that have the expected level. The other drives a
 * Mixer by hand: Follow tells it the voices and their clocks, and Mix shows which frame it plays
 * next.
 */
#include <gmock/gmock.h>
#include <sndfile.h>

#include <chrono>
#include <thread>

#include "desktop/sound/SoundDevice.h"
#include "engine/content/Resources.h"
#include "engine/device/Files.h"
#include "engine/media/AudioSource.h"
#include "support/GameWorld.h"

using namespace Engine;

TEST(Sound, AClipIsHeardAtItsSourcesVolume) {
  GameWorld world;
  world.Write("resources/level.wav", "");
  SF_INFO format{0, 22050, 1, SF_FORMAT_WAV | SF_FORMAT_PCM_16, 0, 0};
  SNDFILE* file = sf_open((world.folder.Path() / "resources/level.wav").c_str(), SFM_WRITE, &format);
  const std::vector<float> level(22050, 0.8f);
  sf_write_float(file, level.data(), std::ssize(level));
  sf_close(file);
  const std::string output = world.folder.Path() / "heard.raw";
  // SDL reads these when sound is opened, so they must be set before the device is made.
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", output.c_str(), 1);
  Desktop::SoundDevice device;
  unsetenv("SDL_AUDIODRIVER");

  auto* source = world.Make("speaker")->Add<AudioSource>();
  source->clip = Resources::Load<AudioClip>("level");
  source->volume = 0.5f;
  source->Play();
  device.FollowGame();
  const auto heardSamples = [&] {
    const std::vector<uint8_t> bytes = Files::ReadBytes(output);
    // The file is still being written and may end in the middle of a sample; the extra one has
    // room for the rest.
    std::vector<float> samples(bytes.size() / sizeof(float) + 1);
    std::copy_n(bytes.begin(), bytes.size(), reinterpret_cast<uint8_t*>(samples.data()));
    // The clip's level of 0.8 at a volume of 0.5 is heard as 0.4.
    return std::ranges::count_if(samples, [](float sample) { return std::abs(sample - 0.4f) < 0.02f; });
  };
  for (int wait = 0; wait < 6000 && heardSamples() < 10000; ++wait)
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  EXPECT_GE(heardSamples(), 10000);
}

TEST(Sound, TheMixerFollowsTheSourcesClockOnlyWhenItHasDrifted) {
  using Desktop::Mixer;
  std::vector<float> ramp;
  for (int32_t frame = 0; frame < Mixer::kRate; ++frame)
    ramp.insert(ramp.end(), 2, static_cast<float>(frame) / Mixer::kRate);
  const auto samples = std::make_shared<Desktop::WholeSound>(ramp);
  Mixer mixer;
  // Each frame of the ramp holds its own number divided by kRate, so the first value put out tells
  // the frame. The 200 values are 100 stereo frames, by which each call moves a voice on.
  const auto nextFrameAfter = [&](std::vector<Mixer::Voice> voices) {
    mixer.Follow(std::move(voices));
    std::array<float, 200> output;
    mixer.Mix(output);
    return std::lround(output[0] * Mixer::kRate);
  };
  EXPECT_EQ(nextFrameAfter({{1, samples, 700}}), 0);
  EXPECT_EQ(nextFrameAfter({{1, samples, 1500}}), 100);
  EXPECT_EQ(nextFrameAfter({{1, samples, 47950, 1, true}}), 200);  // close by, across the loop's end
  EXPECT_EQ(nextFrameAfter({{1, samples, 30000}}), 30000);
  EXPECT_EQ(nextFrameAfter({{2, samples, 47950, 1, true}}), 47950);
  // From 47950, 100 frames lead past the loop's end at 48000 to frame 50, near enough to the
  // clock's 0 to be left alone.
  EXPECT_EQ(nextFrameAfter({{2, samples, 0, 1, true}}), 50);
  EXPECT_EQ(nextFrameAfter({}), 0);
}
