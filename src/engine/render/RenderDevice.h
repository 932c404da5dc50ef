#pragma once

#include <cstdint>

#include "engine/render/Lines.h"
#include "engine/render/RenderPass.h"
#include "engine/values/PluggedIn.h"

namespace Engine {

class Texture2D;

// The port through which frames become pixels. Without a device the same passes and listeners run, and nothing is
// drawn.
//
// A camera may be rendered inside another one, so BeginCamera and EndCamera nest. A null source or target is the target
// of the innermost camera, and the screen outside of all cameras.
class RenderDevice : public PluggedIn<RenderDevice> {
 public:
  virtual ~RenderDevice() = default;

  virtual void BeginFrame() {}
  virtual void EndFrame() {}  // draws the canvases without a camera, then Gui

  virtual void BeginCamera(const RenderingData&) {}  // selects its target and clears it
  virtual void DrawOpaque(const RenderingData&) {}
  virtual void DrawTransparent(const RenderingData&) {}  // with the camera's canvases and kit panels
  virtual void EndCamera() {}

  // The commands of passes and of components that draw by hand.
  virtual void Draw(const RenderingData&, const DrawSettings&) {}
  virtual void DrawLine(const Lines::Line&) {}
  virtual void SetTarget(RenderTexture* /*target*/) {}
  virtual void Clear(const Colour&) {}
  virtual void Copy(Texture* /*source*/, RenderTexture* /*target*/, Material*, int32_t /*pass*/) {}
  virtual bool Read(RenderTexture& /*source*/, Texture2D& /*target*/) { return false; }
};

}  // namespace Engine
