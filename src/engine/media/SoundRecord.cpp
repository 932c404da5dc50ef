/*
 * Logs sound events in one shared state, which takes entries only once Begin has switched it on,
 * and separately gathers what the enabled audio sources play at this moment. Playing reads the
 * sources themselves, so it needs no recording.
 */
#include "engine/media/SoundRecord.h"

#include "engine/scene/FreshState.h"

namespace Engine {
namespace {

struct SoundRecording {
  std::vector<SoundRecord::Entry> entries;
  bool isOn = false;
};
SoundRecording& Recording() {
  return FreshState<SoundRecording>();
}

}  // namespace

void SoundRecord::Begin() {
  Recording().entries.clear();
  Recording().isOn = true;
}

// The reference stays tied to the live list: Begin empties it, and an Add while recording may move
// its elements.
const std::vector<SoundRecord::Entry>& SoundRecord::Entries() {
  return Recording().entries;
}

void SoundRecord::Add(Kind kind, AudioSource& source, const AudioClip* clip) {
  if (Recording().isOn) Recording().entries.push_back({kind, clip ? clip->Name() : "", Ref<AudioSource>(&source)});
}

std::vector<PlayingSound> SoundRecord::Playing() {
  std::vector<PlayingSound> playing;
  for (const AudioSource* source : AudioSource::Enabled()) {
    const std::vector<PlayingSound> sounds = source->Sounds();
    playing.insert(playing.end(), sounds.begin(), sounds.end());
  }
  return playing;
}

}  // namespace Engine
