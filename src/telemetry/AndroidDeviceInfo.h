#pragma once

#include <cstdint>

// What only the phone's system can tell of the running program. Where it fails the answer is 0: a measurement is no
// reason to disturb the game.
class AndroidDeviceInfo {
 public:
  static void RegisterTempEvent();  // begins to follow the temperature
  static void StartGetPssThread();  // and the memory
  static int32_t GetPSS();          // in kilobytes
  static float GetCPUTemp();
  // Bytes since the device started; they only grow.
  static int64_t GetRxBytes();
  static int64_t GetTxBytes();
};
