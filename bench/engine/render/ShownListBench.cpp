// What it costs to list what a camera shows, in the order of drawing.

#include <algorithm>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/render/ShownList.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Node.h"
#include "engine/scene/SceneControl.h"
#include "engine/values/Numbers.h"
#include "support/Compare.h"

namespace {

using namespace Engine;

// A camera that sees 20 by 20 units, and sprites within a square of that width.
struct Sprites {
  Sprites(int32_t count, float width) {
    // The orthographic size is half the height, so 10 shows -10 to 10, and the aspect of 1 makes
    // the width equal.
    camera->isOrthographic = true;
    camera->orthographicSize = 10;
    camera->SetAspect(1);
    Sprite* sprite = Sprite::Make(New<Texture2D>(16, 16), {0, 0, 16, 16});
    // The seed is fixed, so that runs can be compared.
    Random random(1);
    for (int32_t i = 0; i < count; ++i) {
      auto* renderer = Node::Make("sprite")->Add<SpriteRenderer>();
      renderer->SetSprite(sprite);
      const float half = width / 2;
      renderer->GetNode().SetPosition(
          {random.Between(-half, half), random.Between(-half, half), random.Between(10.0f, 20.0f)});
      // Kept for the other side of the comparison, which then works on the very depths that the
      // list has to order.
      depths.push_back(renderer->GetNode().Position().z);
    }
  }
  ~Sprites() { SceneControl::Reset(); }

  // Builds a new list on each call, so nothing is carried over from one measurement to the next.
  size_t List() const { return ShownList(*camera).All().size(); }

  Camera* camera = Node::Make("camera")->Add<Camera>();
  std::vector<float> depths;
};

void SortingTwentyThousandSprites(benchmark::State& state) {
  // Positions lie within -5 to 5, well inside the view, so all 20,000 have to be sorted.
  const Sprites sprites(20000, 10);
  Compare(
      state, "times sorting their depths", [&] { benchmark::DoNotOptimize(sprites.List()); },
      [&] {
        // Sorted as a copy, or every round after the first would get depths already in order.
        std::vector<float> depths = sprites.depths;
        std::ranges::stable_sort(depths);
        benchmark::DoNotOptimize(depths);
      });
}
BENCHMARK(SortingTwentyThousandSprites)->UseManualTime();

void SkippingTwentyThousandSpritesOutOfView(benchmark::State& state) {
  // The view covers (20 / 2000)², a ten-thousandth of the square, so about 2 of the 20,000 centres
  // fall within it.
  const Sprites sprites(20000, 2000);
  Compare(
      state, "times reading their depths", [&] { benchmark::DoNotOptimize(sprites.List()); },
      [&] { benchmark::DoNotOptimize(std::ranges::max(sprites.depths)); });
  state.counters["shown"] = static_cast<double>(sprites.List());
}
BENCHMARK(SkippingTwentyThousandSpritesOutOfView)->UseManualTime();

}  // namespace
