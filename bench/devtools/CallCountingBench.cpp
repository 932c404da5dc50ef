/*
 * Runs one script loop with the call statistics switched on and then off, and reports the ratio.
 * The called method does almost nothing, so the cost of counting stands out as clearly as it can.
 */
#include "devtools/statistics/ShowLuaCFuncCall.h"
#include "engine/scene/Node.h"
#include "engine/scene/SceneControl.h"
#include "engine/script/ScriptState.h"
#include "engine/values/Callback.h"
#include "engine/values/Conversion.h"
#include "engine/values/TypeInfo.h"
#include "support/Compare.h"

namespace {

struct CountedScale : Engine::Component {
  double Weigh(double a, double b) { return 3 + a * b; }
  // Registers the method under the name by which the script calls it.
  static void Describe(Engine::TypeInfo<CountedScale>& type) { type.Method<&CountedScale::Weigh>("Weigh"); }
};

// What the call statistics add to the cheapest kind of call.
void CountedMethodFromScript(benchmark::State& state) {
  const auto scripts = Engine::ScriptState::Make();
  Engine::Node* node = Engine::Node::Make("scale");
  scripts->SetGlobal("scale", node->Add<CountedScale>());
  auto* statistics = node->Add<ShowLuaCFuncCall>();
  // The local copy of scale spares the loop a global lookup in each of its 2,000 turns, which
  // would dilute the difference.
  const Engine::Callback<void()> loop(
      scripts->Load("local scale = scale for i = 1, 2000 do scale:Weigh(i, 2.5) end", "bench"));
  const auto run = [&](bool isCounting) {
    // Switching falls inside the timed work, but only once for 2,000 calls.
    statistics->SetEnabled(isCounting);
    loop();
  };
  Compare(
      state, "of not counting", [&] { run(true); }, [&] { run(false); });
  Engine::SceneControl::Reset();
}
BENCHMARK(CountedMethodFromScript)
    ->UseManualTime()
    ->Unit(benchmark::kMicrosecond)
    ->Name("a script calls a method while calls are counted");

}  // namespace
