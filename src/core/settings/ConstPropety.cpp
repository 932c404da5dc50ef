/*
 * Copies the configured switches from Const into the component's own fields.
 */
#include "core/settings/ConstPropety.h"

#include "core/settings/Const.h"

void ConstPropety::OnEnabled() {
  // Has to come first, since the copies below would otherwise show the values from before the
  // configuration was read.
  Const::SetContent();
  IS_RELEASE = Const::IS_RELEASE;
  LOG_CLOSE = Const::LOG_CLOSE;
  WRITE_PROTOCOL = Const::WRITE_PROTOCOL;
  IS_ASSETS_RELEASE = Const::IS_ASSETS_RELEASE;
  IS_EDITOR_ASSETS = Const::IS_EDITOR_ASSETS;
  IS_EDITOR_LUA = Const::IS_EDITOR_LUA;
  IS_RES_VIEW = Const::IS_RES_VIEW;
  IS_LOCAL_ICON = Const::IS_LOCAL_ICON;
  IS_LOCAL_DOC = Const::IS_LOCAL_DOC;
  IS_IPAD = Const::IS_IPAD;
  EDITOR_BG_IAP = Const::EDITOR_BG_IAP;
  META_VERSION = Const::META_VERSION;
  NEED_DAYNIGHT = Const::NEED_DAYNIGHT;
}
