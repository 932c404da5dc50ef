#include "worldmap/map/MVMapUtil.h"

void MVMapUtil::UnInit() {
  ForgetSprites();
}
