/*
 * Compares drawing a hundred stored meshes with drawing the same shape from a MeshBuilder, whose
 * vertices are sent each time. Both forms are filled from the same spheres in one loop, and both
 * go through the same list and drawer, so the ratio shows what storing saves.
 */
#include "desktop/drawing/GlDrawer.h"
#include "desktop/window/GlWindow.h"
#include "engine/canvas/MeshBuilder.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Scene.h"
#include "support/Compare.h"

namespace {

// A hundred still meshes stay on the graphics card; the others are moved on the processor and sent in each frame.
void AHundredStillMeshes(benchmark::State& state) {
  constexpr int kMeshes = 100, kSpheres = 9;  // 2,925 vertices each
  // Declared before the drawer, so it is destroyed after it and the drawer still has its window
  // while it is taken down.
  const Desktop::GlWindow window(Desktop::GlWindow::Kind::OffScreen);
  const Engine::Ref<Engine::Mesh> sphere = Engine::Mesh::Sphere(), mesh = Engine::New<Engine::Mesh>();
  std::vector<Engine::Vector3> vertices;
  std::vector<int32_t> triangles;
  Engine::MeshBuilder builder;
  for (int i = 0; i < kSpheres; ++i) {
    // A sphere's triangles count its vertices from 0, so each copy adds the number already placed.
    // With 325 vertices per sphere, the second copy starts at 325 and the third at 650.
    const auto first = static_cast<int32_t>(vertices.size());
    for (const Engine::Vector3& vertex : sphere->Vertices()) {
      vertices.push_back(vertex);
      builder.AddVertex({.position = vertex, .colour = Engine::Colour::White});
    }
    for (size_t corner = 0; corner < sphere->Triangles().size(); corner += 3) {
      const auto at = [&](size_t place) { return first + sphere->Triangles()[corner + place]; };
      triangles.insert(triangles.end(), {at(0), at(1), at(2)});
      builder.AddTriangle(at(0), at(1), at(2));
    }
  }
  mesh->SetVertices(vertices);
  // On a sphere around the origin a vertex points straight outwards, so the positions can serve as
  // normals.
  mesh->SetNormals(vertices);
  mesh->SetTriangles(triangles);

  Desktop::GlDrawer drawer;
  Desktop::BatchList list;
  const Engine::Matrix4 beside = Engine::Matrix4::Transform({9, 0, 0}, {}, {1, 1, 1});  // out of view: no pixels count
  const auto draw = [&](const auto& add) {
    list.Clear();
    for (int i = 0; i < kMeshes; ++i) add();
    drawer.Draw(list, Engine::Matrix4::Identity(), false);
    // Waits until the graphics card is done. Without it the clock would stop once the commands
    // were handed over.
    glFinish();
  };
  draw([&] { list.AddStored({}, *mesh, beside); });  // compiles and uploads
  Compare(
      state, "times sending their vertices", [&] { draw([&] { list.AddStored({}, *mesh, beside); }); },
      [&] { draw([&] { list.AddMesh({}, builder, beside); }); });
  Engine::DestroyNow(mesh);
  Engine::DestroyNow(sphere);
}
BENCHMARK(AHundredStillMeshes)->UseManualTime();

}  // namespace
