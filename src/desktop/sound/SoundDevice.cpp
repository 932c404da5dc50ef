#include "desktop/sound/SoundDevice.h"

#include <SDL2/SDL.h>
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <stdexcept>

#include "engine/device/Log.h"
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
  int m_original = dup(STDERR_FILENO);
};

Mixer::Samples ConvertForMixer(const Engine::AudioSamples& sound) {
  if (sound.samples.empty()) return {};
  const auto channels = static_cast<Uint8>(std::min(sound.channels, 255));
  const std::unique_ptr<SDL_AudioStream, void (*)(SDL_AudioStream*)> stream(
      SDL_NewAudioStream(AUDIO_F32SYS, channels, sound.rate, AUDIO_F32SYS, Mixer::kChannels, Mixer::kRate),
      SDL_FreeAudioStream);
  const auto bytes = static_cast<int>(sound.samples.size() * sizeof(float));
  if (!stream || SDL_AudioStreamPut(stream.get(), sound.samples.data(), bytes) != 0 ||
      SDL_AudioStreamFlush(stream.get()) != 0) {
    throw Engine::FormatError(SDL_GetError());
  }
  const int converted = SDL_AudioStreamAvailable(stream.get());
  Mixer::Samples samples(static_cast<size_t>(converted) / sizeof(float));
  SDL_AudioStreamGet(stream.get(), samples.data(), converted);
  return samples;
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
  m_device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  if (m_device == 0) {
    const std::runtime_error error(SDL_GetError());
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    throw error;
  }
  SDL_PauseAudioDevice(m_device, 0);
}

SoundDevice::~SoundDevice() {
  SDL_CloseAudioDevice(m_device);
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

const std::shared_ptr<const Mixer::Samples>& SoundDevice::SamplesOf(Engine::AudioClip& clip) {
  const auto [entry, isNew] = m_clips.try_emplace(clip.Id(), DecodedClip{&clip, nullptr});
  try {
    if (isNew) entry->second.samples = std::make_shared<const Mixer::Samples>(ConvertForMixer(clip.Decode()));
  } catch (const Engine::FormatError& error) {
    Engine::Log::Error("The sound \"" + clip.Name() + "\" cannot be played: " + error.what());
  }
  return entry->second.samples;
}

void SoundDevice::FollowGame() {
  std::erase_if(m_clips, [](const auto& entry) { return !entry.second.clip; });
  std::vector<Mixer::Voice> voices;
  for (const Engine::PlayingSound& sound : Engine::SoundRecord::Playing()) {
    const auto& samples = SamplesOf(*sound.clip);
    const auto frame = static_cast<size_t>(std::max(0.0, sound.time) * Mixer::kRate);
    if (samples) voices.push_back({sound.id, samples, frame, sound.volume > 0 ? sound.volume : 0, sound.loops});
  }
  m_mixer.Follow(std::move(voices));
}

}  // namespace Desktop
