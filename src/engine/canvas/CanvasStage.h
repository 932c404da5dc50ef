#pragma once

namespace Engine {

class Graphic;

// The canvases' part of a frame: they follow their cameras, layouts and masks are brought up to date, and the meshes that
// somebody has marked are made. Nothing is touched that didn't change.
class CanvasStage {
 public:
  // Takes part in every frame from here on; canvases and graphics see to it.
  static void Join();
  static void Update();

  static void AddMesh(Graphic& graphic);

 private:
  static void BuildMeshes();
};

}  // namespace Engine
