#pragma once

#include <optional>
#include <string>

#include "engine/values/TypeInfoFwd.h"
#include "fightgame/client/entry/StatEvent.h"

namespace MavoGame {

// Reports how far a new player has come in the opening story, and keeps this device's id and test groups.
class Stat {
 public:
  struct Delay {
    StatEvent event;
    float seconds;  // from the start of its timeline
  };
  // What scripts report when a player was made.
  struct CreateUIDJsonParam {
    int64_t ctime = 0;
    int32_t user_type = 0, device_level = 0;

    static void Describe(Engine::TypeInfo<CreateUIDJsonParam>& type);
  };

  using enum StatEvent;
  static constexpr Delay StatEventDelayTime[] = {
      {VIDEO1_SHOT1_MASK, 3},
      {VIDEO1_SHOT2_KILL, 9},
      {VIDEO1_SHOT3_OPEN, 11.7f},
      {VIDEO1_SHOT4_CASH, 13.4f},
      {VIDEO2_SHOT1_LEAVE_BANK, 3},
      {VIDEO2_SHOT2_GRAB_CAR, 11.2f},
      {VIDEO3_SHOT1_DRIVING_1, 5},
      {VIDEO3_SHOT1_DRIVING_2, 10},
      {VIDEO3_SHOT2_GARAGE_TALKING_1, 16},
      {BEGIN_WAREHOUSE_MEETING, 4},
      {WAREHOUSE_MEETING_TALKING_P1, 5},
      {WAREHOUSE_MEETING_TALKING_P2, 10},
      {WAREHOUSE_MEETING_TALKING_P3, 15},
      {WAREHOUSE_MEETING_TALKING_P4, 20},
      {WAREHOUSE_MEETING_TALKING_P5, 25},
      {WAREHOUSE_MEETING_TALKING_P6, 30},
  };
  static constexpr Delay BTestStatEventDelayTime[] = {
      {BEGIN_WAREHOUSE_MEETING, 4},       {WAREHOUSE_MEETING_TALKING_P1, 5},  {WAREHOUSE_MEETING_TALKING_P2, 10},
      {WAREHOUSE_MEETING_TALKING_P3, 15}, {WAREHOUSE_MEETING_TALKING_P4, 20}, {VIDEO3_SHOT2_GARAGE_TALKING_1, 21},
  };
  static constexpr std::string_view STAT_INDEX = "statIndex_";

  // Reports an event to the attribution service. The value is not sent.
  static void TrackFacebookEvent(StatEvent statEvent, std::optional<float> valueToSum = {});
  // Reports an event to the attribution service. The value is not sent.
  static void TrackEventAlpha(StatEvent statEvent, std::optional<float> valueToSum = {}) {
    TrackFacebookEvent(statEvent, valueToSum);
  }
  // "statIndex_" and the event's number. The reports carry the event's name instead.
  static std::string GetKey(StatEvent statEvent);

  // Reads the device's id, or makes it when there is none yet.
  static void InitUID();
  // The device's id; "" before InitUID.
  static std::string GetUID();

  // Client.test_ABTest, when that is not -1. Else it is drawn at the first call, and stored.
  static int32_t GetABTest();
  // True on one half of the devices. Drawn at the first call, and stored.
  static bool IsRPG2Boss();

  // Always true.
  static bool IsBTest() { return true; }
  // Always false.
  static bool IsOpenBattleSuccessView() { return false; }
  // The map of the second fight: 5.
  static int32_t GetRPG2MapId() { return 5; }
  // The map of the third fight: 6.
  static int32_t GetRPG3MapId() { return 6; }

  static void Describe(Engine::TypeInfo<Stat>& type);
};

}  // namespace MavoGame
