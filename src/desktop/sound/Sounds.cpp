/*
 * Supplies the mixer with samples at its own rate and channel count, either from memory or decoded
 * during play. A StreamedSound decodes its beginning when it is made and keeps it; what follows
 * lies in a moving window that Fill extends and Read copies from. Read leaves word of the frame it
 * wants, and Fill, called on the feeder's thread, goes there. The feeder holds its sounds weakly,
 * so they end with their other owners.
 */
#include "desktop/sound/Sounds.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <chrono>
#include <cmath>

#include "engine/device/Log.h"
#include "engine/values/Error.h"

namespace Desktop {
namespace {

constexpr size_t kBeginning = Mixer::kRate / 2, kAhead = 3 * Mixer::kRate;  // frames
constexpr size_t kBlock = 8192;                                             // frames of the file

}  // namespace

size_t WholeSound::Read(size_t frame, std::span<float> output) {
  // A frame past the end is cut back to it, which gives a count of 0.
  const size_t from = std::min(frame * Mixer::kChannels, m_samples.size());
  const size_t count = std::min(output.size(), m_samples.size() - from);
  std::copy_n(m_samples.begin() + static_cast<ptrdiff_t>(from), count, output.begin());
  return count / Mixer::kChannels;
}

Converter::Converter(int32_t channels, int32_t rate)
    : m_stream(SDL_NewAudioStream(AUDIO_F32SYS, static_cast<Uint8>(std::min(channels, 255)), rate, AUDIO_F32SYS,
                                  Mixer::kChannels, Mixer::kRate),
               SDL_FreeAudioStream) {
  if (!m_stream) throw Engine::FormatError(SDL_GetError());
}

void Converter::Put(std::span<const float> samples) {
  if (SDL_AudioStreamPut(m_stream.get(), samples.data(), static_cast<int>(samples.size_bytes())) != 0) {
    throw Engine::FormatError(SDL_GetError());
  }
}

void Converter::End() {
  if (SDL_AudioStreamFlush(m_stream.get()) != 0) throw Engine::FormatError(SDL_GetError());
}

std::vector<float> Converter::Take() {
  const int bytes = SDL_AudioStreamAvailable(m_stream.get());
  std::vector<float> samples(static_cast<size_t>(bytes) / sizeof(float));
  SDL_AudioStreamGet(m_stream.get(), samples.data(), bytes);
  return samples;
}

StreamedSound::StreamedSound(Engine::AudioReader reader)
    : m_reader(std::move(reader)),
      m_converter(m_reader.Channels(), m_reader.Rate()),
      m_frames(static_cast<size_t>(m_reader.Length() * Mixer::kRate)) {
  while (m_beginning.size() < kBeginning * Mixer::kChannels && !m_hasEnded) {
    const std::vector<float> piece = Decode();
    m_beginning.insert(m_beginning.end(), piece.begin(), piece.end());
  }
  m_aheadFrom = m_beginning.size() / Mixer::kChannels;
  // The length given by the reader was an estimate in frames; a sound that ends this early has
  // been counted exactly.
  if (m_hasEnded) m_frames = m_aheadFrom;
}

std::vector<float> StreamedSound::Decode() {
  std::vector<float> block(kBlock * static_cast<size_t>(m_reader.Channels()));
  block.resize(m_reader.Read(block));
  m_hasEnded = block.empty();
  // At the end of the file the converter is flushed, so even an empty block can yield a last
  // piece.
  m_hasEnded ? m_converter.End() : m_converter.Put(block);
  return m_converter.Take();
}

size_t StreamedSound::Copy(const std::vector<float>& from, size_t first, size_t frame, std::span<float> output) const {
  // If frame is less than first this wraps around, which is harmless because the next line returns
  // before it is used.
  const size_t at = (frame - first) * Mixer::kChannels;
  if (frame < first || at >= from.size()) return 0;
  const size_t count = std::min(output.size(), from.size() - at);
  std::copy_n(from.begin() + static_cast<ptrdiff_t>(at), count, output.begin());
  return count / Mixer::kChannels;
}

size_t StreamedSound::Read(size_t frame, std::span<float> output) {
  const size_t count = Copy(m_beginning, 0, frame, output);
  // The device's thread must not wait for Fill. When the lock is taken, the beginning can still be
  // played, as it is not changed after construction.
  const std::unique_lock lock(m_lock, std::try_to_lock);
  if (!lock) return count;
  m_wanted = frame + count;
  return count ? count : Copy(m_ahead, m_aheadFrom, frame, output);
}

// Adds at most one piece and returns true if it did, so the caller repeats it until the window
// reaches far enough or the sound ends.
bool StreamedSound::Fill() {
  size_t from;
  bool jumps;
  {
    const std::lock_guard lock(m_lock);
    // While the beginning plays, the window is prepared from where it ends. A loop that returns to
    // frame 0 thus has about half a second to cover the seek.
    const size_t wanted = std::max(m_wanted, m_beginning.size() / Mixer::kChannels);
    const size_t end = m_aheadFrom + m_ahead.size() / Mixer::kChannels;
    // With a window from 100000 to 150000, wanting 120000 drops the first 20000 frames, and
    // wanting 150000 just goes on; 90000 or 160000 needs a seek.
    jumps = wanted < m_aheadFrom || wanted > end;
    if (!jumps) {
      if (m_hasEnded || end >= wanted + kAhead) return false;
      m_ahead.erase(m_ahead.begin(),
                    m_ahead.begin() + static_cast<ptrdiff_t>((wanted - m_aheadFrom) * Mixer::kChannels));
      m_aheadFrom = wanted;
    } else {
      if (wanted >= m_frames) return false;
      m_ahead.clear();
      m_aheadFrom = wanted;
      m_hasEnded = false;
    }
    from = wanted;
  }
  if (jumps) {
    // From the mixer's rate to the file's: at 44100, frame 96000 becomes 88200. The new converter
    // drops what the old one still held from the previous place.
    m_reader.Seek(std::llround(static_cast<double>(from) * m_reader.Rate() / Mixer::kRate));
    m_converter = Converter(m_reader.Channels(), m_reader.Rate());
  }
  // Decoded without the lock, so that Read can go on copying. Only Fill moves the window, so the
  // piece still fits its end.
  const std::vector<float> piece = Decode();
  const std::lock_guard lock(m_lock);
  m_ahead.insert(m_ahead.end(), piece.begin(), piece.end());
  if (m_hasEnded) m_frames = m_aheadFrom + m_ahead.size() / Mixer::kChannels;
  return true;
}

SoundFeeder::~SoundFeeder() {
  {
    const std::lock_guard lock(m_lock);
    // Set under the lock, so that Run cannot miss the wake-up between its check and its wait.
    m_isEnding = true;
  }
  m_isNeeded.notify_all();
  if (m_thread.joinable()) m_thread.join();
}

void SoundFeeder::Add(std::weak_ptr<StreamedSound> sound) {
  {
    const std::lock_guard lock(m_lock);
    m_sounds.push_back(std::move(sound));
  }
  // The thread starts with the first sound. This looks at m_thread outside the lock, so calls to
  // Add must not overlap.
  if (!m_thread.joinable()) m_thread = std::thread([this] { Run(); });
  m_isNeeded.notify_all();
}

void SoundFeeder::Run() {
  constexpr auto kPause = std::chrono::milliseconds(100);
  std::unique_lock lock(m_lock);
  while (!m_isEnding) {
    std::erase_if(m_sounds, [](const auto& sound) { return sound.expired(); });
    if (m_sounds.empty()) {
      m_isNeeded.wait(lock);
      continue;
    }
    // A copy, so that Add can get the lock while this thread decodes.
    const std::vector<std::weak_ptr<StreamedSound>> sounds = m_sounds;
    lock.unlock();
    for (const auto& sound : sounds) {
      try {
        for (std::shared_ptr<StreamedSound> alive = sound.lock(); alive && alive->Fill();) continue;
      } catch (const Engine::Error& error) {
        Engine::Log::Error("Music stops: " + error.Message());
      }
    }
    lock.lock();
    // The end may have been announced while the lock was free, so it is checked again before
    // waiting. A pause of 100 milliseconds is short against the three seconds kept ahead.
    if (!m_isEnding) m_isNeeded.wait_for(lock, kPause);
  }
}

}  // namespace Desktop
