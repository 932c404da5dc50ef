/*
 * Passes the loaders' requests on to the two facades: the plain clip goes to MVUINew; the kit
 * clip, the layer change and the window name go to MVUI.
 */
#include "ui/root/RootAssetsUi.h"

#include "ui/root/paths/Effects.h"
#include "ui/root/paths/FacadeState.h"
#include "ui/root/paths/Owners.h"

void RootAssetsUi::UpdateClip(Engine::Node& node) {
  MVUINew::UpdateClip(&node);
}

void RootAssetsUi::UpdateKitClip(Engine::Node& node) {
  MVUI::UpdateClip(&node);
}

void RootAssetsUi::LayerChanged(Engine::Node& node, int32_t layer) {
  MVUI::State().SetLayerCb(&node, layer);
}

std::string RootAssetsUi::WindowName(Engine::Node& node) {
  return MVUI::GetTransViewNames(&node);
}
