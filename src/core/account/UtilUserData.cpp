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
  if (m_uid == 0) return ConfigUtil::GetIntField(ConfigType::LastUid);
  const bool isDevelopment = !Const::IS_RELEASE || Engine::Application::current.isEditor;
  if (isDevelopment && !ServerState::Current().LoginOver() && ConfigUtil::GetBoolField(ConfigType::USE_QUICK_LOGIN)) {
    return ConfigUtil::GetIntField(ConfigType::QUICK_LOGIN_KEY);
  }
  return m_uid;
}
