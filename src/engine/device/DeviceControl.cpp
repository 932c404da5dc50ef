/*
 * Puts the parts of the device layer back one after another through their own functions, posted
 * work first. It keeps no state itself, so a further part needs its own call here.
 */
#include "engine/device/DeviceControl.h"

#include "engine/device/ApplicationControl.h"
#include "engine/device/ClockControl.h"
#include "engine/device/InputControl.h"
#include "engine/device/LogControl.h"
#include "engine/device/Preferences.h"
#include "engine/device/WebControl.h"
#include "engine/device/WorkControl.h"

namespace Engine {

void ResetDevice() {
  WorkControl::Reset();
  ClockControl::Reset();
  LogControl::Reset();
  InputControl::Reset();
  ApplicationControl::Reset();
  Preferences::ReadAgain();
  WebControl::Reset();
}

}  // namespace Engine
