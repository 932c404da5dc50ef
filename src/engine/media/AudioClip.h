#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/content/Asset.h"

namespace Engine {

// A decoded sound, with the samples of its channels interleaved.
struct AudioSamples {
  std::vector<float> samples;
  int32_t channels = 1, rate = 0;
};

// Decodes a clip piece by piece. Any thread may have one, and it may outlive the clip.
class AudioReader {
 public:
  AudioReader(std::shared_ptr<const std::vector<uint8_t>> file, const std::string& name);
  AudioReader(AudioReader&&) noexcept;
  ~AudioReader();
  int32_t Channels() const;
  int32_t Rate() const;
  double Length() const;  // in seconds
  // Fills the span with interleaved samples; fewer at the end. Throws FormatError when the file is damaged.
  size_t Read(std::span<float> samples);
  void Seek(int64_t frame);

 private:
  struct File;
  std::unique_ptr<File> m_file;
  std::string m_name;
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
  AudioReader Open() const;  // of a clip that a file made

 private:
  double m_length;
  std::shared_ptr<const std::vector<uint8_t>> m_file;
};

}  // namespace Engine
