/*
 * Declares a component that mirrors a part of Const. Its fields hold the defaults below until
 * OnEnabled runs, and writing to them changes nothing in Const.
 */
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// Exposes the configured switches as fields, for inspecting the scene.
class ConstPropety : public Engine::Component {
 public:
  bool IS_RELEASE = false;
  bool LOG_CLOSE = false;
  bool WRITE_PROTOCOL = false;
  bool IS_ASSETS_RELEASE = false;
  bool IS_EDITOR_ASSETS = false;
  bool IS_EDITOR_LUA = false;
  bool IS_RES_VIEW = false;
  bool IS_LOCAL_ICON = false;
  bool IS_LOCAL_DOC = false;
  bool IS_IPAD = false;
  bool EDITOR_BG_IAP = false;
  std::string META_VERSION;
  bool NEED_DAYNIGHT = false;

  // Calls Const::SetContent before copying, so enabling this component affects the shared switches
  // too.
  void OnEnabled() override;

  static void Describe(Engine::TypeInfo<ConstPropety>& type);
};
