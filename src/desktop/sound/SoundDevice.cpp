/*
 * Opens the system's audio output and keeps the mixer in line with the game. After each frame
 * FollowGame walks through the playing sounds, gets a decoded or streamed sound for each from
 * SoundOf, and hands the mixer the complete list of voices. The device's callback pulls the mix
 * from there on its own thread. Short clips are shared between voices, while a long one is
 * streamed for each voice separately.
 */
#include "desktop/sound/SoundDevice.h"

#include <SDL2/SDL.h>
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <stdexcept>

#include "engine/device/ContentMistakes.h"
#include "engine/media/SoundRecord.h"
#include "engine/values/Error.h"

namespace Desktop {
namespace {

// The system's sound library explains a missing device in many lines on standard error; the program says it in one.
// The device is opened before any thread that logs has started.
class MutedStandardError {
 public:
  MutedStandardError() {
    const int nowhere = open("/dev/null", O_WRONLY);
    dup2(nowhere, STDERR_FILENO);
    close(nowhere);
  }
  ~MutedStandardError() {
    dup2(m_original, STDERR_FILENO);
    close(m_original);
  }

 private:
  // Initialised before the constructor's body runs, so it still refers to the real standard error
  // when that is replaced.
  int m_original = dup(STDERR_FILENO);
};

// Longer clips are decoded while they play.
constexpr double kLongestWhole = 10;

std::shared_ptr<Mixer::Sound> DecodeWhole(const Engine::AudioClip& clip) {
  const Engine::AudioSamples sound = clip.Decode();
  if (sound.samples.empty()) return nullptr;
  Converter converter(sound.channels, sound.rate);
  converter.Put(sound.samples);
  // Without this the converter may hold back the last samples, and Take would miss the end of the
  // clip.
  converter.End();
  return std::make_shared<WholeSound>(converter.Take());
}

}  // namespace

SoundDevice::SoundDevice() {
  const MutedStandardError muted;
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) throw std::runtime_error(SDL_GetError());
  SDL_AudioSpec wanted{};
  wanted.freq = Mixer::kRate;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = Mixer::kChannels;
  wanted.samples = 1024;
  wanted.userdata = &m_mixer;
  wanted.callback = [](void* mixer, Uint8* output, int bytes) {
    static_cast<Mixer*>(mixer)->Mix({reinterpret_cast<float*>(output), static_cast<size_t>(bytes) / sizeof(float)});
  };
  // The last 0 allows no deviation from the wanted format, so SDL converts where the hardware
  // differs and the callback can rely on stereo floats.
  m_device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  if (m_device == 0) {
    // The message is copied first, because shutting the subsystem down may change what
    // SDL_GetError returns.
    const std::runtime_error error(SDL_GetError());
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    throw error;
  }
  SDL_PauseAudioDevice(m_device, 0);
}

SoundDevice::~SoundDevice() {
  // Once this returns the callback no longer runs, so the mixer it points to can be destroyed
  // after it.
  SDL_CloseAudioDevice(m_device);
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

std::shared_ptr<Mixer::Sound> SoundDevice::SoundOf(const Engine::PlayingSound& playing) {
  Engine::AudioClip& clip = *playing.clip;
  const bool isLong = clip.Length() > kLongestWhole;
  // A stream has only one reading position, so two voices with the same long clip need one each.
  const int64_t key = isLong ? playing.id : clip.Id();
  const auto [entry, isNew] = (isLong ? m_music : m_clips).try_emplace(key, Decoded{&clip, nullptr});
  Decoded& decoded = entry->second;
  decoded.isPlaying = true;
  // An entry without a sound is returned too, so a damaged file is neither decoded nor reported
  // again each frame.
  if (!isNew && decoded.clip.Get() == &clip) return decoded.sound;
  decoded = {&clip, nullptr, true};
  try {
    if (isLong) {
      const auto music = std::make_shared<StreamedSound>(clip.Open());
      m_feeder.Add(music);
      decoded.sound = music;
    } else {
      decoded.sound = DecodeWhole(clip);
    }
  } catch (const Engine::FormatError& error) {
    Engine::ReportMistake("The sound \"" + clip.Name() + "\" cannot be played: " + error.what());
  }
  return decoded.sound;
}

void SoundDevice::FollowGame() {
  std::erase_if(m_clips, [](const auto& entry) { return !entry.second.clip; });
  for (auto& [id, music] : m_music) music.isPlaying = false;
  std::vector<Mixer::Voice> voices;
  for (const Engine::PlayingSound& playing : Engine::SoundRecord::Playing()) {
    const std::shared_ptr<Mixer::Sound> sound = SoundOf(playing);
    const auto frame = static_cast<size_t>(std::max(0.0, playing.time) * Mixer::kRate);
    // The comparison also turns a volume that is not a number into 0.
    if (sound) voices.push_back({playing.id, sound, frame, playing.volume > 0 ? playing.volume : 0, playing.loops});
  }
  // The mixer's old list may still hold a stream erased here; Follow lets go of it.
  std::erase_if(m_music, [](const auto& entry) { return !entry.second.isPlaying; });
  m_mixer.Follow(std::move(voices));
}

}  // namespace Desktop
