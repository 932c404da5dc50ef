#pragma once

#include <string_view>

#include "framework/runtime/bridge/StoryPlayer.h"
#include "story/player/StoryGameMgr.h"

// Hands the scripts' messages about stories, which the fight game's framework hears, to the player.
class StoriesOfFramework final : public MavoGame::StoryPlayer {
 public:
  void Play(std::string_view graphPath) override { StoryGameMgr::Play(graphPath); }
  void ShowSkipBtn() override {
    if (StoryGameMgr::instance) StoryGameMgr::instance->ShowSkipBtn();
  }
};
