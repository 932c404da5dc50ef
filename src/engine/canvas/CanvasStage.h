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
  // In place of a fade that is under way.
  static void Fade(Graphic& graphic, float alpha, float seconds);

 private:
  static void StepFades();
  static void BuildMeshes();
};

}  // namespace Engine
