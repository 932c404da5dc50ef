#pragma once

#include <exception>

#include "telemetry/AndroidDeviceInfo.h"

// What the phone's system says, and 0 when it fails: a measurement is no reason to disturb the game.
template <class Result>
Result AskDevice(Result (AndroidDeviceInfo::*question)()) {
  try {
    return (AndroidDeviceInfo::Current().*question)();
  } catch (const std::exception&) {
    return Result();
  }
}
