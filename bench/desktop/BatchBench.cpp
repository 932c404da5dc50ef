/*
 * Measures how long it takes to turn a canvas of images into a list of batches, first beside
 * merely copying the vertices and then at ten times the size. AtlasCanvas sets up the nodes once,
 * and Build can then be repeated on them.
 */
#include "desktop/drawing/BatchList.h"
#include "desktop/drawing/CanvasBatches.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "support/Compare.h"

namespace {

// A canvas with images of one atlas, a hundred below each node.
struct AtlasCanvas {
  Engine::Canvas* canvas = Engine::Node::Make("canvas", nullptr)->Add<Engine::Canvas>();
  Desktop::BatchList list;

  explicit AtlasCanvas(int32_t images) {
    // All images share this one sprite and so one texture, which leaves no change of texture
    // between them.
    Engine::Sprite* sprite = Engine::Sprite::Make(Engine::New<Engine::Texture2D>(64, 64), {0, 0, 32, 32});
    Engine::Node* row = nullptr;
    for (int32_t i = 0; i < images; ++i) {
      if (i % 100 == 0) row = Engine::Node::Make("row", &canvas->GetNode());
      Engine::Node::Make("image", row)->Add<Engine::Image>()->SetSprite(sprite);
    }
    // Updates the canvas once before any timing, so Build starts from images that have been
    // through an update.
    Engine::Canvas::UpdateAll();
  }
  ~AtlasCanvas() { Engine::DestroyNow(&canvas->GetNode()); }

  void Build() {
    list.Clear();
    Desktop::AddCanvas(*canvas, list);
  }
};

void BatchesOfFiveThousandImages(benchmark::State& state) {
  AtlasCanvas scene(5000);
  std::vector<Engine::CanvasVertex> copy;
  Compare(
      state, "times copying their vertices", [&] { scene.Build(); },
      [&] {
        // Clearing keeps the capacity, so after the first round the copy no longer allocates.
        copy.clear();
        for (const Engine::Graphic* graphic : scene.canvas->Graphics()) {
          copy.insert(copy.end(), graphic->GetMesh().Vertices().begin(), graphic->GetMesh().Vertices().end());
        }
      });
  // Describes the list left by the last Build, so it is read after Compare.
  state.counters["batches"] = static_cast<double>(scene.list.Batches().size());
}
BENCHMARK(BatchesOfFiveThousandImages)->UseManualTime();

// Both sides handle 50,000 images in total. A ratio near 1 means that the cost grows in step with
// the images.
void BatchesOfFiftyThousandImages(benchmark::State& state) {
  AtlasCanvas large(50000), small(5000);
  Compare(
      state, "times ten of 5,000", [&] { large.Build(); },
      [&] {
        for (int i = 0; i < 10; ++i) small.Build();
      });
}
BENCHMARK(BatchesOfFiftyThousandImages)->UseManualTime();

}  // namespace
