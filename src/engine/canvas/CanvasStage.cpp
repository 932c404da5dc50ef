#include "engine/canvas/CanvasStage.h"

#include <utility>
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Layout.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Node.h"

namespace Engine {
namespace {

std::vector<Ref<Graphic>> waitingForMesh;

}  // namespace

void CanvasStage::Join() {
  static const bool hasJoined = [] {
    FrameLoop::Set(FrameTask::Layout, Update);
    Node::placeChanged = [](Node& node) {
      Canvas::MarkOrder(node);
      Layout::Mark(node);
    };
    return true;
  }();
  static_cast<void>(hasJoined);
}

void CanvasStage::Update() {
  for (Canvas* canvas : Canvas::All()) canvas->FollowCamera(true);
  Layout::Update();
  for (const Ref<Canvas> canvas : Canvas::All()) {
    if (canvas && &canvas->Leader() == canvas) Guarded([&] { canvas->Clip(); });
  }
  // A rebuild can make others dirty: a font that makes room for one text moves the glyphs of all others, and a text
  // tells the layer of its emoji.
  constexpr int kMostPasses = 3;
  for (int pass = 0; pass < kMostPasses && !waitingForMesh.empty(); ++pass) BuildMeshes();
}

void CanvasStage::AddMesh(Graphic& graphic) {
  waitingForMesh.emplace_back(&graphic);
}

// What is marked meanwhile waits for the next pass.
void CanvasStage::BuildMeshes() {
  for (const Ref<Graphic>& graphic : std::exchange(waitingForMesh, {})) {
    if (!graphic || !graphic->m_waitsForMesh) continue;
    graphic->m_waitsForMesh = false;
    if (graphic->IsActiveAndEnabled()) Guarded([&] { graphic->UpdateMesh(); });
  }
}

}  // namespace Engine
