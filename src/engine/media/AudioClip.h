#pragma once

#include "engine/content/Asset.h"

namespace Engine {

// A sound from a file. Nobody hears it yet, so only its length is kept.
class AudioClip final : public Asset {
 public:
  static void Describe(TypeInfo<AudioClip>& type);
  static Asset* Load(AssetFile file);
  explicit AudioClip(double length = 0) : m_length(length) {}

  double Length() const { return m_length; }  // in seconds

 private:
  double m_length;
};

}  // namespace Engine
