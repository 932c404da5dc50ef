/*
 * Clears the remembered sprites, then resets the one ArmyMoveMgr instance.
 */
#include "worldmap/map/MVMapUtil.h"

#include "worldmap/march/ArmyMoveMgr.h"

void MVMapUtil::UnInit() {
  ForgetSprites();
  ArmyMoveMgr::Instance()->Reset();
}
