/*
 * Passes the framework's calls on to the camera, the panels and the fonts, provided that these
 * exist at that moment.
 */
#include "fightgame/view/ports/ViewsOfFramework.h"

#include "fightgame/view/camera/CameraMgr.h"
#include "fightgame/view/panels/LayoutMgr.h"
#include "fightgame/view/widgets/UIStaticResHandler.h"

namespace MavoGame {

void ViewsOfFramework::ShakeCamera(int32_t type) {
  // Instance may give null, and the shake is then dropped. These calls make no manager, unlike
  // those of ViewsOfClient, which go through CreateInstance.
  if (CameraMgr* camera = CameraMgr::Instance()) camera->ShakeCamera(type);
}

void ViewsOfFramework::AddUIOverlyCameraToCamera(Engine::Camera& baseCamera) {
  if (const CameraMgr* camera = CameraMgr::Instance()) camera->AddUIOverlyCameraToCamera(baseCamera);
}

void ViewsOfFramework::OnFightGameEnd() {
  if (LayoutMgr* panels = LayoutMgr::Instance()) panels->OnFightGameEnd();
}

void ViewsOfFramework::HideMaskPanel() {
  if (const std::shared_ptr<Widget> mask = LayoutMgr::Find(eLM_PanelMask)) mask->SetVisible(false);
}

void ViewsOfFramework::ReplaceAllSameFonts(Engine::Font& font) {
  if (UIStaticResHandler* fonts = UIStaticResHandler::Inst()) fonts->ReplaceAllSameFonts(&font);
}

}  // namespace MavoGame
