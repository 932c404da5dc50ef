/*
 * Opens sound files that are held in memory and decodes them with libsndfile. A clip keeps the
 * encoded bytes, and each reader shares them but has its own position, so several can read one
 * clip at once. Load opens a reader just to learn the length, while Decode runs one to the end.
 * Damaged content surfaces as a FormatError.
 */
#include "engine/media/AudioClip.h"

#include <sndfile.h>

#include <algorithm>
#include <cstring>
#include <memory>
#include <string>

#include "engine/content/AssetKinds.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

constexpr int kLowestRate = 1'000, kHighestRate = 768'000;

// A file's bytes as libsndfile reads them.
struct Memory {
  const std::vector<uint8_t>& bytes;
  sf_count_t place = 0;
  sf_count_t Size() const { return static_cast<sf_count_t>(bytes.size()); }
};

sf_count_t SeekIn(sf_count_t offset, int from, void* user) {
  Memory& memory = *static_cast<Memory*>(user);
  const sf_count_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? memory.place : memory.Size();
  // The place stays between 0 and the size, which ReadFrom relies on for its subtraction. In 100
  // bytes, -10 from the end leads to 90.
  return memory.place = std::clamp<sf_count_t>(start + offset, 0, memory.Size());
}

sf_count_t ReadFrom(void* to, sf_count_t count, void* user) {
  Memory& memory = *static_cast<Memory*>(user);
  // Cut to what is left: at place 90 of 100 a request for 32 bytes yields 10. With nothing left
  // the copy is skipped, as an empty vector may have no data pointer.
  count = std::clamp<sf_count_t>(count, 0, memory.Size() - memory.place);
  if (count) std::memcpy(to, memory.bytes.data() + memory.place, static_cast<size_t>(count));
  memory.place += count;
  return count;
}

}  // namespace

// A sound file in memory, opened for reading.
struct AudioReader::File {
  std::shared_ptr<const std::vector<uint8_t>> bytes;
  Memory memory{*bytes};
  SF_INFO info{};
  std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> file{nullptr, sf_close};

  File(std::shared_ptr<const std::vector<uint8_t>> content, const std::string& name) : bytes(std::move(content)) {
    SF_VIRTUAL_IO reader = {[](void* user) { return static_cast<Memory*>(user)->Size(); }, SeekIn, ReadFrom,
                            [](const void*, sf_count_t, void*) -> sf_count_t { return 0; },
                            [](void* user) { return static_cast<Memory*>(user)->place; }};
    file.reset(sf_open_virtual(&reader, SFM_READ, &info, &memory));
    // A failed open leaves no handle, so the error is asked for with null.
    if (!file) throw FormatError(name + ": " + sf_strerror(nullptr));
    if (info.frames < 0 || info.frames == SF_COUNT_MAX) throw FormatError(name + ": its length is unknown");
    // A device converts to its own rate, so a damaged one would make hours of sound out of a small file.
    if (info.samplerate < kLowestRate || info.samplerate > kHighestRate) {
      throw FormatError(name + ": no sound has " + std::to_string(info.samplerate) + " samples a second");
    }
  }
};

AudioReader::AudioReader(std::shared_ptr<const std::vector<uint8_t>> file, const std::string& name)
    : m_file(std::make_unique<File>(std::move(file), name)), m_name(name) {}
AudioReader::AudioReader(AudioReader&&) noexcept = default;
AudioReader::~AudioReader() = default;

int32_t AudioReader::Channels() const {
  return m_file->info.channels;
}
int32_t AudioReader::Rate() const {
  return m_file->info.samplerate;
}
double AudioReader::Length() const {
  return static_cast<double>(m_file->info.frames) / m_file->info.samplerate;
}

// Counts single samples, not frames, and libsndfile wants a multiple of the channel count. A short
// count may mean the end or a fault, so the error is checked after each read.
size_t AudioReader::Read(std::span<float> samples) {
  const sf_count_t count = sf_read_float(m_file->file.get(), samples.data(), std::ssize(samples));
  if (sf_error(m_file->file.get())) throw FormatError(m_name + ": " + sf_strerror(m_file->file.get()));
  return static_cast<size_t>(count);
}

// Counts frames from the start: in stereo, frame 100 begins at sample 200.
void AudioReader::Seek(int64_t frame) {
  sf_seek(m_file->file.get(), frame, SEEK_SET);
}

Asset* AudioClip::Load(AssetFile file) {
  const auto bytes = std::make_shared<const std::vector<uint8_t>>(std::move(file.bytes));
  // The reader is opened before the clip is made, so a file that it refuses leaves no clip behind.
  AudioClip* clip = New<AudioClip>(AudioReader(bytes, file.path).Length());
  clip->m_file = bytes;
  return clip;
}

AudioReader AudioClip::Open() const {
  return {m_file, Name()};
}

AudioSamples AudioClip::Decode() const {
  if (!m_file) return {};
  AudioReader reader = Open();
  AudioSamples decoded{{}, reader.Channels(), reader.Rate()};
  // Read in blocks, because the length in the file's header may be a lie.
  std::vector<float> block(static_cast<size_t>(4096 * decoded.channels));
  while (const size_t count = reader.Read(block)) {
    decoded.samples.insert(decoded.samples.end(), block.begin(), block.begin() + static_cast<ptrdiff_t>(count));
  }
  return decoded;
}

}  // namespace Engine
