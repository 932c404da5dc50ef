#pragma once

#include "engine/values/PluggedIn.h"

// What changes at once when scripts set another device level, beside the shaders and the render resolution. Everything
// else asks for the level when it is made.
class LevelFollowers : public Engine::PluggedIn<LevelFollowers> {
 public:
  virtual ~LevelFollowers() = default;
  virtual void InitResourceLevel() {}
};
