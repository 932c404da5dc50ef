#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "base/math/Vector2d.h"

// The rules that hold for single maps, heroes, monsters, skills and events only. They belong into the tables; until
// they are there, every such id of the simulation stands here.
namespace MavoGame::SpecialCases {

// Maps.
constexpr int32_t kOpeningMap = 3;      // has a built-in script, and ends without a delay
constexpr int32_t kLastStoryMap = 100;  // above it lie the field stages, whose monsters scale with the difficulty
constexpr bool ScansSkipPausedMonsters(int32_t mapId) {
  return mapId > kOpeningMap;
}
// Automatic play attacks them before a boss.
constexpr bool PrefersOrdinaryMonsters(int32_t mapId) {
  return mapId == 6 || mapId == 8;
}
constexpr float kOrdinaryMonsterRange = 40;

// On these maps teammates stray farther and walk faster, and one of them draws the monsters.
constexpr bool IsWideMap(int32_t mapId) {
  return mapId == 5 || mapId == 7;
}
constexpr float kWideFollowDistance = 40;
constexpr double kWideFollowSpeed = 1.2;
constexpr int32_t TauntFactor(int32_t mapId, int64_t uid) {
  return uid == 9 && IsWideMap(mapId) ? 100 : 1;
}

// The hero row that holds a teammate's follow slot after the leader has turned round, or 0.
constexpr int32_t SwappedSlotRow(int32_t heroIndex) {
  return heroIndex == 2 ? 31 : heroIndex == 1 ? 32 : 0;
}

// Monsters.
constexpr int32_t InnateImpact(int32_t monsterId) {
  return monsterId == 150008 ? 1000000001 : 0;
}
constexpr bool DiesInSlowMotion(int32_t monsterId) {
  return monsterId == 120001 || monsterId == 120002;
}
// By automatic play.
constexpr bool IsAttackedWhilePaused(int32_t monsterId) {
  return monsterId == 150003;
}

// Skills.
constexpr bool StartsAtTarget(int32_t skillId) {
  return skillId == 1200035;
}
constexpr bool AimsAtNearest(int32_t skillId) {
  return skillId == 1000012;
}
// The skill whose object leaves the screen when this one is cast, or 0.
constexpr int32_t SkillHiddenBy(int32_t skillId) {
  return skillId == 1000012 ? 1000013 : 0;
}
constexpr int32_t FixedEnergyGain(int32_t mapId, int32_t skillId) {
  return mapId == kOpeningMap && skillId == 1000014 ? 60 : 0;
}

// Stage events, as automatic play hears them.
constexpr bool PausesTeammates(int32_t eventId) {
  return eventId == 701202 || eventId == 501202;
}

// What an event of the opening map does to the local hero. What is missing stays as it is.
struct OpeningStep {
  int32_t eventId;
  std::optional<Vector2d> destination = {};
  std::optional<int32_t> facing = {};  // degrees
  std::optional<std::vector<int32_t>> skills = {};
  bool keepsShooting = false;
  bool fillsEnergy = false;  // and pauses the stage
};

constexpr Vector2d kOpeningStartPoint{101, 166};

inline std::optional<OpeningStep> FindOpeningStep(int32_t eventId) {
  using Skills = std::vector<int32_t>;
  static const OpeningStep kSteps[] = {
      {.eventId = 301104, .skills = Skills{1000011}},
      {.eventId = 301107,
       .destination = Vector2d(103, 162),
       .facing = -160,
       .skills = Skills{1000013},
       .keepsShooting = true},
      {.eventId = 300001, .destination = Vector2d(104, 154), .facing = -130, .skills = Skills{}},
      {.eventId = 300002, .destination = Vector2d(100, 154), .skills = Skills{}, .fillsEnergy = true},
      {.eventId = 300003, .skills = Skills{1000011}},
      {.eventId = 300004, .destination = Vector2d(102, 150), .facing = 135},
      {.eventId = 300005, .facing = 97}};
  for (const OpeningStep& step : kSteps) {
    if (step.eventId == eventId) return step;
  }
  return std::nullopt;
}

}  // namespace MavoGame::SpecialCases
