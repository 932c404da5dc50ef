/*
 * Stores an incoming link in the settings and broadcasts it to the scripts once they can handle
 * it. Storing and sending are separate steps: a link that comes during loading is only stored, and
 * OnGameLoadFinished sends it. Init and UnInit both close the gate again.
 */
#include "services/device/ProxyDeepLinkManager.h"

#include "base/runtime/Debuger.h"
#include "core/bus/MsgHelper.h"
#include "core/bus/MsgManager.h"
#include "core/settings/ConfigUtil.h"
#include "engine/phone/DeepLinks.h"
#include "services/CaughtException.h"
#include "services/ParsedOrText.h"

namespace {

struct DeepLinkState {
  bool is_init_over = false;  // the scripts can handle links
};

bool& AreLinksForwarded() {
  return Engine::FreshState<DeepLinkState>().is_init_over;
}

void ForwardStoredLink() {
  if (!AreLinksForwarded()) return;
  const JSONObject link =
      ConfigUtil::GetField(ConfigType::DeepLink).GetField(ProxyDeepLinkManager::KEY_NORMAL_DEEPLINK);
  if (!JSONObject::IsObject(link)) return;
  MsgManager::BroadcastToLua(MsgHelper::Action("user", "action_deep_link_received"), link.print());
}

// Ignores links without an action. With action=shop and id=7 the link gets the action and a
// msg_param that holds id; with the action alone it has no msg_param.
void OnLinkActivated(const Engine::Dictionary<std::string, std::string>& parameters) {
  constexpr const char* kAction = ProxyDeepLinkManager::KEY_ACTION;
  const std::string* action = parameters.Find(kAction);
  if (!action || action->empty()) return;

  const JSONObject link(JSONObject::Type::OBJECT), others(JSONObject::Type::OBJECT);
  link.AddField(kAction, Services::ParsedOrText(*action));
  for (const auto& [name, value] : parameters) {
    if (name != kAction) others.AddField(name, Services::ParsedOrText(value));
  }
  if (parameters.Count() > 1) link.AddField("msg_param", others);

  JSONObject setting = ConfigUtil::GetField(ConfigType::DeepLink);
  // A setting that isn't an object yet is replaced by an empty one, so that the link can be added
  // as a field.
  if (!JSONObject::IsObject(setting)) setting = JSONObject::Type::OBJECT;
  setting.AddField(ProxyDeepLinkManager::KEY_NORMAL_DEEPLINK, link);
  // Must come before the forwarding, which reads the link from the settings.
  ConfigUtil::ModifyField(ConfigType::DeepLink, setting);
  ForwardStoredLink();
}

}  // namespace

void ProxyDeepLinkManager::Init() {
  AreLinksForwarded() = false;
  try {
    Engine::DeepLinks::Current().activated.AddOnce(&OnLinkActivated);
  } catch (const std::exception& error) {
    Debuger::LogError(std::string(TAG) + " : " + Services::ExceptionText(error));
  }
}

void ProxyDeepLinkManager::UnInit() {
  AreLinksForwarded() = false;
  // Removes the same named function that Init added; a lambda could not be named again here.
  Engine::DeepLinks::Current().activated.Remove(&OnLinkActivated);
}

void ProxyDeepLinkManager::OnGameLoadFinished() {
  AreLinksForwarded() = true;
  ForwardStoredLink();
}
