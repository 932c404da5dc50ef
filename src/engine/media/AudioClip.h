#pragma once

#include <cstdint>
#include <vector>

#include "engine/content/Asset.h"

namespace Engine {

// A decoded sound, with the samples of its channels interleaved.
struct AudioSamples {
  std::vector<float> samples;
  int32_t channels = 1, rate = 0;
};

// A sound from a file. It keeps the file's bytes, and is decoded only for a device that plays it.
class AudioClip final : public Asset {
 public:
  static void Describe(TypeInfo<AudioClip>& type);
  static Asset* Load(AssetFile file);
  explicit AudioClip(double length = 0) : m_length(length) {}

  double Length() const { return m_length; }  // in seconds
  // No samples for a clip that no file made. Throws FormatError when the file is damaged.
  AudioSamples Decode() const;

 private:
  double m_length;
  std::vector<uint8_t> m_file;
};

}  // namespace Engine
