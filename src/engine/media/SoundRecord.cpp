#include "engine/media/SoundRecord.h"

#include "engine/scene/ObjectMemory.h"

namespace Engine {
namespace {

std::vector<SoundRecord::Entry> entries;
bool isOn = false;

}  // namespace

void SoundRecord::Begin() {
  entries.clear();
  isOn = true;
}

void SoundRecord::End() {
  entries.clear();
  isOn = false;
}

const std::vector<SoundRecord::Entry>& SoundRecord::Entries() {
  return entries;
}

void SoundRecord::Add(Kind kind, AudioSource& source, const AudioClip* clip) {
  if (isOn) entries.push_back({kind, clip ? clip->Name() : "", Ref<AudioSource>(&source)});
}

std::vector<PlayingSound> SoundRecord::Playing() {
  std::vector<PlayingSound> playing;
  for (Object* object : ObjectMemory::All()) {
    if (const auto* source = dynamic_cast<AudioSource*>(object)) {
      const std::vector<PlayingSound> sounds = source->Sounds();
      playing.insert(playing.end(), sounds.begin(), sounds.end());
    }
  }
  return playing;
}

}  // namespace Engine
