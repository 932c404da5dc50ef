#pragma once

#include <atomic>
#include <condition_variable>
#include <thread>

#include "desktop/sound/Mixer.h"
#include "engine/media/AudioClip.h"

struct _SDL_AudioStream;

namespace Desktop {

// A short sound, decoded whole.
class WholeSound final : public Mixer::Sound {
 public:
  explicit WholeSound(std::vector<float> samples) : m_samples(std::move(samples)) {}
  size_t Frames() const override { return m_samples.size() / Mixer::kChannels; }
  size_t Read(size_t frame, std::span<float> output) override;

 private:
  const std::vector<float> m_samples;
};

// Changes samples of a file to those of the mixer. Throws FormatError.
class Converter {
 public:
  Converter(int32_t channels, int32_t rate);
  void Put(std::span<const float> samples);
  void End();  // no more samples follow
  std::vector<float> Take();

 private:
  std::unique_ptr<_SDL_AudioStream, void (*)(_SDL_AudioStream*)> m_stream;
};

// Music, decoded while it plays: its first moment stays in memory, and from there on a few seconds ahead of the voice.
// One voice plays it.
class StreamedSound final : public Mixer::Sound {
 public:
  StreamedSound(Engine::AudioReader reader);
  size_t Frames() const override { return m_frames; }
  size_t Read(size_t frame, std::span<float> output) override;
  // Decodes the next piece. False when enough is there.
  bool Fill();

 private:
  std::vector<float> Decode();
  size_t Copy(const std::vector<float>& from, size_t first, size_t frame, std::span<float> output) const;

  Engine::AudioReader m_reader;
  Converter m_converter;
  std::atomic<size_t> m_frames;  // as the file says, until its end was reached
  std::vector<float> m_beginning;
  std::mutex m_lock;  // guards the rest
  std::vector<float> m_ahead;
  size_t m_aheadFrom;  // the number of its first frame
  size_t m_wanted = 0;
  bool m_hasEnded = false;
};

// The thread that keeps streamed sounds filled.
class SoundFeeder {
 public:
  ~SoundFeeder();
  void Add(std::weak_ptr<StreamedSound> sound);

 private:
  void Run();

  std::mutex m_lock;  // guards the rest
  std::condition_variable m_isNeeded;
  std::vector<std::weak_ptr<StreamedSound>> m_sounds;
  bool m_isEnding = false;
  std::thread m_thread;
};

}  // namespace Desktop
