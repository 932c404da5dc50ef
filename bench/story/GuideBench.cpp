// What an action costs that no guide waits for: the scripts announce one for most things that the player does.

#include <benchmark/benchmark.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <string>

#include "app/SetUp.h"
#include "engine/content/Resources.h"
#include "engine/graphs/BehaviourTree.h"
#include "engine/scene/SceneControl.h"
#include "engine/values/Format.h"
#include "story/guides/Triggers.h"
#include "support/Compare.h"

namespace {

// The task is a pattern, in which {0} is its index.
void WriteGuideTree(const std::filesystem::path& file, const std::string& root, const std::string& task) {
  constexpr int kGuides = 500;
  // The stream is closed when the function returns, so the file is complete before a tree is
  // loaded from it.
  std::ofstream tree(file);
  tree << "<BehaviourTree><" << root << ">";
  // A pattern without {0} is simply repeated, which the plain tree makes use of.
  for (int index = 0; index < kGuides; ++index) tree << Engine::Format(task, index);
  tree << "</" << root << "></BehaviourTree>";
}

void UnlistedAnnouncement(benchmark::State& state) {
  // The guides list action 1 and their own index from 0 to 499, so none of them lists 940.
  constexpr int kTicks = 100, kUnlistedAction = 940;
  SetUpGame();
  const auto folder = std::filesystem::temp_directory_path() / ("guide-bench-" + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  // Guide 7, for example, lists the actions 1 and 7.
  WriteGuideTree(folder / "guides.tree", "BTGuide.TriggerActionSelector",
                 R"(<BTGuide.TriggerGuide GuideId="{0}"><ActionTypes><Item value="1"/><Item value="{0}"/></ActionTypes>
                    <BTGuide.TriggerCondition/></BTGuide.TriggerGuide>)");
  // The measure is a plain selector with as many children, which shows what merely running through
  // 500 tasks costs.
  WriteGuideTree(folder / "plain.tree", "SelectorTask", "<BTGuide.Failure/>");
  Engine::Resources::SetFolder(folder);
  auto* guides = Engine::Resources::Load<Engine::BehaviourTree>("guides");
  auto* plain = Engine::Resources::Load<Engine::BehaviourTree>("plain");

  int questions = 0;
  // The counter is raised before it is compared, so this counts the question and answers false:
  // the first one gives 1 == 0.
  BTGuide::TriggerGuide::SetOnCheck([&](int32_t) { return ++questions == 0; });
  BTGuide::TriggerCondition::SetOnCheck([&](const auto&) { return ++questions == 0; });
  const auto announce = [&](Engine::BehaviourTree& tree) {
    for (int tick = 0; tick < kTicks; ++tick) {
      // Set before each tick, so that no tick depends on what the one before left in this static
      // field. The plain tree gets it too, to keep the loops alike.
      BTGuide::TriggerActionSelector::ActionType = kUnlistedAction;
      benchmark::DoNotOptimize(tree.Tick());
    }
  };
  Compare(
      state, "ratio (at most 2)", [&] { announce(*guides); }, [&] { announce(*plain); });
  // Covers all 50 iterations of 100 ticks, so one question in each tick would show as 5,000.
  state.counters["questions (0)"] = questions;
  Engine::SceneControl::Reset();
  std::filesystem::remove_all(folder);
}
BENCHMARK(UnlistedAnnouncement)->UseManualTime()->Iterations(50)->Name("an announcement that none of 500 guides lists");

}  // namespace
