#pragma once

#include <exception>

#include "engine/device/Log.h"

// One step of a message: an error in it is logged, and the next step follows.
template <class Step>
void Guarded(const Step& step) {
  try {
    step();
  } catch (const std::exception& error) {
    Engine::Log::Exception(error);
  }
}
