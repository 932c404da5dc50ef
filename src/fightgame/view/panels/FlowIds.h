#pragma once

#include <cstdint>

#include "fightgame/client/entry/StatEvent.h"

// The rows of the game's tables that the flows of the panels name.
namespace MavoGame::FlowIds {

constexpr int32_t kHeroRevealMap = 4;  // winning it leads to a chat and then to the new hero
constexpr int32_t kHeroRevealChat = 116;
constexpr int32_t kRevealedHero = 5;  // of the hero-show table
constexpr int32_t kFirstTimeline = 1002, kEndTimeline = 1012, kEndTimelineOfTestB = 1018;
constexpr int32_t kVictorySound = 400054, kOpenBoxSound = 400055;
constexpr const char* kGuideStepAfterSkip = "170";

struct LoadingReport {
  int32_t mapId;
  StatEvent event;
};
constexpr LoadingReport kLoadingReports[] = {
    {4, StatEvent::RPG2_LOADING_END}, {5, StatEvent::RPG2_LOADING_END}, {6, StatEvent::RPG3_LOADING_END}};
constexpr StatEvent kHeroRevealChatReport = StatEvent::RPG2_BOSS_TALKING_1;
constexpr StatEvent kHeroRevealReport = StatEvent::NEW_HERO_SHOW;
constexpr StatEvent kOpenBoxReport = StatEvent::RPG_OPEN_TREASURE_BOX, kQuitReport = StatEvent::RPG_QUIT_BATTLE;
constexpr StatEvent kEndTimelineReports[] = {StatEvent::WAREHOUSE_MEETING_TALKING_END, StatEvent::PLAY_END_3};

// A stage event's id is its map's block of 100,000 plus its number. Number 10 closes all panels, and in block 3 it also
// fades to black.
constexpr int32_t kEventBlock = 100000, kClosingEvent = 10, kFadingEventBlock = 3;

}  // namespace MavoGame::FlowIds
