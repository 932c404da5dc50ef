#pragma once

#include "base/runtime/PluggedIn.h"

// The description of the downloadable content.
class ContentMeta : public PluggedIn<ContentMeta> {
 public:
  virtual ~ContentMeta() = default;
  virtual void ReadAgain() {}
};
