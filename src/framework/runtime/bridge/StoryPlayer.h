#pragma once

#include <string_view>

#include "engine/values/PluggedIn.h"

namespace MavoGame {

// What the framework asks of the player of story graphs.
class StoryPlayer : public Engine::PluggedIn<StoryPlayer> {
 public:
  virtual ~StoryPlayer() = default;

  virtual void Play(std::string_view /*graphPath*/) {}
  virtual void ShowSkipBtn() {}
};

}  // namespace MavoGame
