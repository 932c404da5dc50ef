#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/values/PluggedIn.h"

namespace Engine {
class Node;
class SpriteAtlas;
}  // namespace Engine

// What the loaders ask of the UI, which stands in later folders. The UI root implements its share, and the widgets
// derive from that class and add theirs.
class AssetsUi : public Engine::PluggedIn<AssetsUi> {
 public:
  virtual ~AssetsUi() = default;

  // The UI root.
  virtual void UpdateClip(Engine::Node&) {}     // MVUINew::UpdateClip
  virtual void UpdateKitClip(Engine::Node&) {}  // MVUI::UpdateClip
  // The node and all below it got another layer: runs the callback that MVUI::SetLayer runs.
  virtual void LayerChanged(Engine::Node&, int32_t /*layer*/) {}
  // The plugin name of the window that holds the node; empty outside of all windows.
  virtual std::string WindowName(Engine::Node&) { return {}; }

  // The widgets. A view gets its MVUIWindow, becomes the last sibling and gets its ViewBaseLua, in this order.
  virtual void MakeView(Engine::Node&) {}
  virtual void AdaptEffect(Engine::Node&) {}  // MVUILayerAdapter::AdaptEffect with order 0

  // MVUISettings::AtlasNameAndDir: whether it has this key, and its entry "Loading".
  virtual bool IsUiAtlas(std::string_view /*name*/) { return false; }
  virtual std::string LoadingAtlasPath() { return {}; }
  virtual void AddLoadingAtlas(Engine::SpriteAtlas&) {}  // to MVUITextureIndex::atlasList

  // UiUtil's three ways to size a kit widget by its texture.
  virtual void AdjustToMaxSize(Engine::Node&, float /*maxSize*/) {}
  virtual void SetObjAdaptTexture(Engine::Node&, float /*scale*/) {}
  virtual void MakePixelPerfect(Engine::Node&) {}
};
