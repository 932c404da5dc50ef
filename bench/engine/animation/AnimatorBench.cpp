// What animators cost in a frame in which nothing is asked of them.

#include <benchmark/benchmark.h>

#include <string>

#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/module.h"
#include "engine/content/AssetKinds.h"
#include "engine/content/module.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Node.h"
#include "engine/scene/SceneControl.h"
#include "engine/values/ClassInfo.h"

namespace {

using namespace Engine;

void TenThousandIdleAnimators(benchmark::State& state) {
  ClassRegistry& registry = ClassRegistry::Instance();
  // The classes are described before the controller is loaded, because its text names them.
  DescribeContent(registry);
  DescribeAnimation(registry);
  // The way out of Idle waits for "go", which nothing here sets, so the animators stay in their
  // looping first state.
  const std::string text = R"(
    <AnimatorController>
      <AnimationClip name="Idle" length="1" loops="true"/>
      <parameters><Parameter name="go"/></parameters>
      <layers><Layer name="Base">
        <states><State name="Idle" clip="Idle"/><State name="Show"/></states>
        <transitions><Transition from="Idle" to="Show" when="go"/><Transition from="Show" to="Idle"/></transitions>
      </Layer></layers>
    </AnimatorController>)";
  Ref<Asset> place;
  // Finds nothing, which is enough because the only clip is defined inside the controller's own
  // text.
  const AssetFinder find = [](std::string_view, const ClassInfo&) { return nullptr; };
  auto* controller = static_cast<AnimatorController*>(
      AnimatorController::Load({"idle.controller", {text.begin(), text.end()}, find, place}));
  // All animators share one controller, so the frame shows the cost of the animators and not of
  // loading.
  for (int i = 0; i < 10'000; ++i) Node::Make("node")->Add<Animator>()->SetController(controller);
  // One iteration is a frame for all ten thousand, so 1,000 microseconds would mean 0.1 for each
  // animator.
  for (auto _ : state) FrameLoop::Run(0.02, 0.02);
  SceneControl::Reset();
}
BENCHMARK(TenThousandIdleAnimators)->Unit(benchmark::kMicrosecond);

}  // namespace
