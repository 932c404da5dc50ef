#pragma once

#include "engine/values/PluggedIn.h"

// The description of the downloadable content.
class ContentMeta : public Engine::PluggedIn<ContentMeta> {
 public:
  virtual ~ContentMeta() = default;
  virtual void ReadAgain() {}
};
