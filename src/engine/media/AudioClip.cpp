#include "engine/media/AudioClip.h"

#include <sndfile.h>

#include <algorithm>
#include <cstring>
#include <memory>

#include "engine/content/AssetKinds.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

// A file's bytes as libsndfile reads them.
struct Memory {
  const std::vector<uint8_t>& bytes;
  sf_count_t place = 0;
  sf_count_t Size() const { return static_cast<sf_count_t>(bytes.size()); }
};

sf_count_t Seek(sf_count_t offset, int from, void* user) {
  Memory& memory = *static_cast<Memory*>(user);
  const sf_count_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? memory.place : memory.Size();
  return memory.place = std::clamp<sf_count_t>(start + offset, 0, memory.Size());
}

sf_count_t Read(void* to, sf_count_t count, void* user) {
  Memory& memory = *static_cast<Memory*>(user);
  count = std::clamp<sf_count_t>(count, 0, memory.Size() - memory.place);
  if (count) std::memcpy(to, memory.bytes.data() + memory.place, static_cast<size_t>(count));
  memory.place += count;
  return count;
}

// A sound file in memory, opened for reading.
struct OpenSound {
  Memory memory;
  SF_INFO info{};
  std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> file{nullptr, sf_close};

  OpenSound(const std::vector<uint8_t>& bytes, const std::string& name) : memory{bytes} {
    SF_VIRTUAL_IO reader = {[](void* user) { return static_cast<Memory*>(user)->Size(); }, Seek, Read,
                            [](const void*, sf_count_t, void*) -> sf_count_t { return 0; },
                            [](void* user) { return static_cast<Memory*>(user)->place; }};
    file.reset(sf_open_virtual(&reader, SFM_READ, &info, &memory));
    if (!file || info.samplerate <= 0 || info.frames < 0 || info.frames == SF_COUNT_MAX) {
      throw FormatError(name + ": " + (file ? "its length is unknown" : sf_strerror(nullptr)));
    }
  }
};

}  // namespace

Asset* AudioClip::Load(AssetFile file) {
  const SF_INFO info = OpenSound(file.bytes, file.path).info;
  AudioClip* clip = New<AudioClip>(static_cast<double>(info.frames) / info.samplerate);
  clip->m_file = std::move(file.bytes);
  return clip;
}

AudioSamples AudioClip::Decode() const {
  if (m_file.empty()) return {};
  OpenSound sound(m_file, Name());
  AudioSamples decoded{{}, sound.info.channels, sound.info.samplerate};
  // Read in blocks, because the length in the file's header may be a lie.
  std::vector<float> block(static_cast<size_t>(4096 * decoded.channels));
  while (const sf_count_t count = sf_read_float(sound.file.get(), block.data(), std::ssize(block))) {
    decoded.samples.insert(decoded.samples.end(), block.begin(), block.begin() + count);
  }
  if (sf_error(sound.file.get())) throw FormatError(Name() + ": " + sf_strerror(sound.file.get()));
  return decoded;
}

}  // namespace Engine
