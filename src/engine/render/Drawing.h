#pragma once

#include <cstdint>
#include <vector>

namespace Engine {

class Camera;
class Material;
class RenderTexture;
class Texture;
class Texture2D;

// The last stage of a frame: all cameras, by their depth, each with its overlays.
class Drawing {
 public:
  // Adds drawing to the frame loop. Cameras call this.
  static void Join();
  // The cameras of a frame, in the order in which they are drawn. An overlay is listed even while it is disabled, and
  // once for each camera that it lies over.
  static std::vector<Camera*> Order();
  static void Render(Camera& camera);
  // Of the frames in which there was a camera to draw.
  static uint32_t FrameCount();
  // Blits one texture to another, through a pass of a material if there is one; null is the screen.
  static void Copy(Texture* source, RenderTexture* target, Material* material = nullptr, int32_t pass = 0);
  // Reads back the pixels of a render texture. False when nothing is really drawn; the target is unchanged then.
  static bool Read(RenderTexture& source, Texture2D& target);

 private:
  static void RunFrame();
};

}  // namespace Engine
