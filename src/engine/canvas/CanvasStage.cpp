#include "engine/canvas/CanvasStage.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Layout.h"
#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Node.h"
#include "engine/scene/SceneControl.h"

namespace Engine {
namespace {

struct RunningFade {
  Ref<Graphic> graphic;
  float from, to, seconds, elapsed = 0;
};
std::vector<RunningFade> fades;
std::vector<Ref<Graphic>> waitingForMesh;

}  // namespace

void CanvasStage::Join() {
  static const bool hasJoined = [] {
    FrameLoop::Add(FrameStage::Motion, StepFades);
    FrameLoop::Add(FrameStage::Layout, Update);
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
  BuildMeshes();
  // Once more for those that a mesh has changed: a font that makes room for one text moves the pictures of all others.
  BuildMeshes();
}

void CanvasStage::AddMesh(Graphic& graphic) {
  waitingForMesh.emplace_back(&graphic);
}

// What is marked meanwhile waits for the next time.
void CanvasStage::BuildMeshes() {
  for (const Ref<Graphic>& graphic : std::exchange(waitingForMesh, {})) {
    if (!graphic || !graphic->m_waitsForMesh) continue;
    graphic->m_waitsForMesh = false;
    if (graphic->IsActiveAndEnabled()) Guarded([&] { graphic->UpdateMesh(); });
  }
}

void CanvasStage::Fade(Graphic& graphic, float alpha, float seconds) {
  std::erase_if(fades, [&](const RunningFade& fade) { return fade.graphic == &graphic; });
  if (seconds > 0 && graphic.IsActiveAndEnabled()) {
    fades.push_back({&graphic, graphic.CanvasAlpha(), alpha, seconds});
  } else {
    graphic.SetCanvasAlpha(alpha);
  }
}

void CanvasStage::StepFades() {
  for (RunningFade& fade : fades) {
    fade.elapsed = std::min(fade.elapsed + Clock::UnscaledDelta(), fade.seconds);
    const float part = fade.elapsed / fade.seconds;
    if (fade.graphic) fade.graphic->SetCanvasAlpha(fade.from * (1 - part) + fade.to * part);
  }
  std::erase_if(fades, [](const RunningFade& fade) { return !fade.graphic || fade.elapsed >= fade.seconds; });
}

}  // namespace Engine
