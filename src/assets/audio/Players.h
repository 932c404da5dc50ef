#pragma once

#include <algorithm>

#include "assets/ManagerHelpers.h"
#include "engine/media/AudioClip.h"
#include "engine/media/AudioSource.h"

namespace Assets {

inline void SetVolume(Engine::AudioSource* player, float volume) {
  if (player) player->volume = volume > 0 ? std::min(volume, 1.0f) : 0;
}

// A player on the managers' node that waits for its Play.
inline Engine::AudioSource& MakePlayer(Engine::AudioClip& clip, bool loop, float volume) {
  Engine::AudioSource& player = *ManagerNode().Add<Engine::AudioSource>();
  player.playOnAwake = false;
  player.clip = &clip;
  player.loop = loop;
  SetVolume(&player, volume);
  return player;
}

}  // namespace Assets
