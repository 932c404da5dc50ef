/*
 * Decides which player id the rest of the game sees, and resets what belongs to one session. Init
 * leaves the user, the scene and the ad flag alone.
 */
#include "core/account/UtilUserData.h"

#include "core/account/ServerState.h"
#include "core/settings/ConfigUtil.h"
#include "core/settings/Const.h"
#include "engine/device/Application.h"

void UtilUserData::Init() {
  m_aid = 0;
  m_current_server = m_current_kindom = -1;
  ExtraInfo.reset();
}

int32_t UtilUserData::GetUserId() {
  // The stored id is returned as it is, without the substitution in PlayerBehind.
  if (m_uid == 0) return ConfigUtil::GetIntField(ConfigType::LastUid);
  return PlayerBehind(m_uid, ServerState::Current().LoginOver());
}

int32_t UtilUserData::PlayerBehind(int32_t user, bool isLoginOver) {
  const bool isDevelopment = !Const::IS_RELEASE || Engine::Application::current.isEditor;
  // Once the login is over, the real id counts even in development builds.
  const bool isNamed = isDevelopment && !isLoginOver && ConfigUtil::GetBoolField(ConfigType::USE_QUICK_LOGIN);
  return isNamed ? ConfigUtil::GetIntField(ConfigType::QUICK_LOGIN_KEY) : user;
}
