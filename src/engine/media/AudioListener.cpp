/*
 * Lists the enabled listeners in the order of their enabling; the earliest counts, and when it is
 * disabled the next takes over.
 */
#include "engine/media/AudioListener.h"

#include <vector>

namespace Engine {
namespace {

std::vector<const AudioListener*> g_listeners;  // enabled ones

}  // namespace

const AudioListener* AudioListener::Current() {
  return g_listeners.empty() ? nullptr : g_listeners.front();
}

void AudioListener::OnEnabled() {
  g_listeners.push_back(this);
}
void AudioListener::OnDisabled() {
  std::erase(g_listeners, this);
}

}  // namespace Engine
