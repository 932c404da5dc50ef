#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/media/AudioSource.h"

namespace Engine {

// What is heard. A sound device asks Playing after each frame; tests record how sounds begin and end.
class SoundRecord {
 public:
  enum class Kind : uint8_t { Started, StartedOnce, Paused, WentOn, Stopped, Ended };
  struct Entry {
    Kind kind;
    std::string clip;  // its name
    Ref<AudioSource> source;
  };
  // Nothing is recorded until Begin is called.
  static void Begin();  // clears the record
  static const std::vector<Entry>& Entries();
  static void Add(Kind kind, AudioSource& source, const AudioClip* clip);

  // What all sources play at this moment.
  static std::vector<PlayingSound> Playing();
};

}  // namespace Engine
