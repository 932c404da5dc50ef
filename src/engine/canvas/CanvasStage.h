#pragma once

namespace Engine {

class Graphic;

// The canvases' part of a frame: they follow their cameras, layouts and masks are brought up to date, and the meshes
// marked dirty are rebuilt. Nothing is touched that didn't change.
class CanvasStage {
 public:
  // Adds this stage to the frame loop. Canvases and graphics call this.
  static void Join();
  static void Update();

  static void AddMesh(Graphic& graphic);

 private:
  static void BuildMeshes();
};

}  // namespace Engine
