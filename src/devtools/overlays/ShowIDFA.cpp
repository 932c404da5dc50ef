/*
 * Fills the panel in two steps: OnCreated looks up the child nodes and makes the fifth label, then
 * OnStart writes the texts and connects the close button. The second and third labels depend on
 * the platform, the others do not.
 */
#include "devtools/overlays/ShowIDFA.h"

#include "core/device/ExportFunction.h"
#include "devtools/Controls.h"
#include "engine/content/Instantiate.h"
#include "engine/device/Application.h"
#include "engine/device/Device.h"
#include "engine/scene/Node.h"
#include "engine/values/Numbers.h"
#include "services/device/AndroidSetting.h"
#include "services/device/MavoUDID.h"

using DevTools::SetLabel;

void ShowIDFA::OnCreated() {
  Engine::Node& panel = GetNode();
  close_btn = panel.Find("close_btn");
  id_1 = panel.Find("id_1");
  id_2 = panel.Find("id_2");
  id_3 = panel.Find("id_3");
  id_4 = panel.Find("id_4");
  // Without a fourth label there is nothing to copy, and id_5 stays empty. Otherwise the copy sits
  // 40 units lower, at y 60 for a label at y 100.
  if (!id_4) return;
  id_5 = Engine::Instantiate(*id_4, &panel);
  id_5->SetLocalPosition(id_4->LocalPosition() - Engine::Vector3(0, 40, 0));
}

void ShowIDFA::OnStart() {
  DevTools::AddClickListener(close_btn, {this, &ShowIDFA::OnCloseBtn});
  SetLabel(id_1, "Device.uniqueId：" + Engine::Device::current.uniqueId);
  switch (Engine::Application::current.platform) {
    case Engine::Platform::Android:
      SetLabel(id_2, "Google广告ID：" + MavoUDID::GetIDFA());
      SetLabel(id_3, "MavoUDID.GetUDID：" + MavoUDID::GetUDID());
      break;
    case Engine::Platform::Ios:
      SetLabel(id_2, "iOS广告ID：" + ExportFunction::GetIdfa());
      SetLabel(id_3, "ExportFunction.GetUniqDeviceId：" + ExportFunction::GetUniqDeviceId());
      break;
    // Other platforms show the captions without a value.
    default:
      SetLabel(id_2, "广告ID：");
      SetLabel(id_3, "UDID：");
  }
  SetLabel(id_4, "Google App Id：" + AndroidSetting::GetGoogleAppId());
  SetLabel(id_5, "Has DeviceId In Keychain : " + Engine::ToText(ExportFunction::HasUniqDeviceId()));
}

void ShowIDFA::OnCloseBtn() {
  // The panel is only deactivated, so its nodes and texts remain.
  GetNode().SetActive(false);
}
