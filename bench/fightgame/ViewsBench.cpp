// The views run in the real program, with the sample's content, from the repository's root.

#include <benchmark/benchmark.h>

#include <filesystem>
#include <memory>
#include <stdexcept>
#include <vector>

#include "app/GameProgram.h"
#include "app/Options.h"
#include "core/bus/Manager.h"
#include "engine/device/Log.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/SceneControl.h"
#include "fightgame/view/hud/heads/CThingHead.h"
#include "fightgame/view/hud/heads/HeadModule.h"
#include "fightgame/view/hud/heads/UIPanelHead.h"
#include "fightgame/view/views/CViewCreature.h"
#include "fightgame/view/views/CViewObjectMgr.h"
#include "framework/runtime/bridge/FGLua.h"
#include "server/GameServer.h"
#include "support/Allocations.h"
#include "support/Compare.h"

namespace MavoGame {
namespace {

constexpr float kViewFrame = 0.02f;

// The condition is tested before each frame, so none runs if it already holds. The limit, 20,000
// seconds of game time, turns an endless wait into an error.
template <class Condition>
void RunViewFramesUntil(const Condition& condition) {
  for (int frames = 0; !condition(); ++frames) {
    if (frames == 1'000'000) throw std::runtime_error("the fight game's content does not load");
    Engine::FrameLoop::Run(kViewFrame, kViewFrame);
  }
}

void StartGameForViews() {
  Options options;
  options.content = "content";
  options.data = std::filesystem::temp_directory_path() / "fight-views-bench";
  options.offline = true;
  // A folder left by an earlier run would carry its data into this one, so it goes before the game
  // starts.
  std::filesystem::remove_all(options.data);
  Engine::SceneControl::Reset();
  Engine::Log::SetEnabled(false);
  GameProgram::Start(options);
  // The views made later need the head panel, which appears only after some frames.
  RunViewFramesUntil([] { return HeadModule::Registered() && HeadModule::Registered()->m_uiHead; });
}

// At most 4, and no allocation.
void UpdateCreatureViews(benchmark::State& state) {
  StartGameForViews();
  CViewObjectMgr& list = CViewObjectMgr::Required();
  std::vector<std::shared_ptr<CViewCreature>> views;
  for (int count = 0; count < 500; ++count) {
    const auto info = std::make_shared<MtCreatureInfo>();
    info->resId = 100003;
    info->bodyScale = {1, 1, 1};
    info->headType = eShowHeadType::Player_AllShow;
    info->headPos = 2;
    // The reference is to the view itself, not to the pointer in the vector, so it stays valid
    // when the vector grows.
    CViewCreature& view = *views.emplace_back(list.Create<CViewCreature>());
    view.Create(info);
    view.SetDir({1, 0, 0}, 0);
    // The creatures are set moving, so that the update has positions to work out and not just
    // standing figures to pass over.
    view.SetSpeed(4, 0, false);
    view.PlayMove(MoveEnum::eFront, false, false, /*plyaAni=*/false);
  }
  // The objects arrive while frames run, and the nodes can be collected only once they are there.
  RunViewFramesUntil([&] { return views.back()->GetObject(); });
  FGLua::CurrentFrameIndex = 10;
  std::vector<Engine::Node*> nodes;
  // Two nodes for each view, its object and its head, so the other side sets 1000 positions.
  for (const auto& view : views) nodes.insert(nodes.end(), {view->GetObject(), view->m_head->GetHeadObjTran()});

  int64_t allocations = 0;
  const auto frame = [&] {
    const int64_t before = AllocationCount();
    list.Update(0, kViewFrame);
    // Overwritten each time, so the counter shows the last frame, when containers have long grown
    // to size.
    allocations = AllocationCount() - before;
  };
  // It also puts the creatures back on their logic position, so that each frame predicts.
  const auto setPositions = [&] {
    for (Engine::Node* node : nodes) node->SetPosition({});
  };
  Compare(state, "of_set_positions", frame, setPositions);
  state.counters["allocations"] = static_cast<double>(allocations);
  // The managers end while the scene still stands; the reset comes after them.
  Manager::UnInit();
  Engine::SceneControl::Reset();
}
BENCHMARK(UpdateCreatureViews)->UseManualTime()->Iterations(500);

// At most 12.
void MakeAndEndViews(benchmark::State& state) {
  CViewObjectMgr& list = *CViewObjectMgr::CreateInstance(true);
  const auto makeAndEnd = [&](int count) {
    // Each view is marked as ended as soon as it is made, so the one update below meets the whole
    // batch at once.
    for (int made = 0; made < count; ++made) list.Create<CViewCreature>()->m_Destory = true;
    list.Update(0, kViewFrame);
  };
  // Ten times the views should cost about ten times as much; removal that searched the list for
  // each view would come nearer to a hundred.
  Compare(
      state, "of_a_tenth", [&] { makeAndEnd(10'000); }, [&] { makeAndEnd(1'000); });
  Engine::SceneControl::Reset();
}
BENCHMARK(MakeAndEndViews)->UseManualTime()->Iterations(50);

}  // namespace
}  // namespace MavoGame
