#pragma once

#include "base/tween/MVTweenExtend.h"
#include "base/tween/cctween.h"

// Stands at the end of a .cpp file for each class template in it that the two families share.
#define FOR_BOTH_FAMILIES(Kind)               \
  template class Kind<MVTweenExtend::Family>; \
  template class Kind<cctween::Family>
