#pragma once

#include <cstdint>

namespace Engine {

class Camera;
class Material;
class RenderTexture;
class Texture2D;

// The last stage of a frame: all cameras, by their depth, each with its overlays.
class Drawing {
 public:
  // Takes part in every frame from here on; cameras see to it.
  static void Join();
  static void Render(Camera& camera);
  // From one picture to another, through a pass of a material if there is one; null is the screen.
  static void Copy(RenderTexture* source, RenderTexture* target, Material* material = nullptr, int32_t pass = 0);
  // The pixels of a drawn picture. False where nothing is really drawn: the target is as before then.
  static bool Read(RenderTexture& source, Texture2D& target);

 private:
  static void RunFrame();
};

}  // namespace Engine
