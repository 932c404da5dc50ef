#include "engine/media/AudioClip.h"

#include <sndfile.h>

#include <algorithm>
#include <cstring>
#include <memory>

#include "engine/content/AssetKinds.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

// A file's bytes as the library reads them.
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

}  // namespace

Asset* AudioClip::Load(AssetFile file) {
  SF_VIRTUAL_IO reader = {[](void* user) { return static_cast<Memory*>(user)->Size(); }, Seek, Read,
                          [](const void*, sf_count_t, void*) -> sf_count_t { return 0; },
                          [](void* user) { return static_cast<Memory*>(user)->place; }};
  Memory memory{file.bytes};
  SF_INFO info{};
  const std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> sound(sf_open_virtual(&reader, SFM_READ, &info, &memory), sf_close);
  if (!sound || info.samplerate <= 0 || info.frames < 0 || info.frames == SF_COUNT_MAX) {
    throw FormatError(file.path + ": " + (sound ? "its length is unknown" : sf_strerror(nullptr)));
  }
  return New<AudioClip>(static_cast<double>(info.frames) / info.samplerate);
}

}  // namespace Engine
