/*
 * Measures three parts of the framework against simpler work of the same size: loading the fight
 * tables against cutting text and reading numbers, making pooled effects against instantiating
 * their template, and updating the managers against bare virtual calls. The tables are filled with
 * invented rows under the head lines of the sample content. The other two start from
 * StartWithBenchEffect, which creates the managers, then registers one resource and its effect
 * row, and so has to run before any manager is used.
 */
#include <charconv>
#include <filesystem>

#include "engine/content/Instantiate.h"
#include "engine/device/Files.h"
#include "engine/media/ParticleSystem.h"
#include "engine/render/EffectRenderers.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneControl.h"
#include "engine/values/Text.h"
#include "framework/config/Registry.h"
#include "framework/config/csv/CsvBlob.h"
#include "framework/config/csv/ResourceList.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/runtime/FightManagers.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/entities/CEffectMgr.h"
#include "framework/runtime/entities/EntityMgr.h"
#include "framework/runtime/resources/NewResourceMgr.h"
#include "support/Compare.h"

namespace MavoGame {
namespace {

// ---- Tables ----

// A cell of the kind that the sample's head lines name for the column.
std::string BenchCell(std::string_view key, std::string_view type, int row, size_t column) {
  // The first column counts from 1, so no two rows of a table share an id.
  if (column == 0) return std::to_string(row + 1);
  if (key.ends_with("Count") && key != "TriggerPassiveCount") return "1";  // of levels and stars
  if (type == "bool") return std::to_string(row % 2);
  if (type == "float") return std::to_string(row % 90) + ".25";
  // Spreads the numbers over 0 to 4999: row 2, column 3 gives 74 + 303 = 377.
  if (type != "string") return std::to_string((row * 37 + column * 101) % 5000);
  if (key == "FrameRegion") return "10:20";
  if (key.starts_with("Difficulty")) return "1.5|2|1";
  // These names also end with "Pos", so they must be caught before the next line, which would give
  // them three numbers.
  if (key == "m_createPos" || key == "SelfPos" || key == "EnemyPos") return "12.5;40";
  if (key.ends_with("Pos") || key == "pos" || key == "LeavePoint") return "12.5;0;40";
  return "1001";
}

Engine::Bytes BenchBlob(int rows) {
  // Found from the place of this source, not through the content folder of a running game.
  const std::filesystem::path folder = std::filesystem::path(__FILE__).parent_path() / "../../content/fight/tables";
  std::vector<CsvBlob::Entry> entries;
  for (const RegisteredTable& table : RegisteredTables()) {
    const std::string sample = Engine::Files::ReadText(folder / (std::string(table.className) + ".csv"));
    // The lines are views into sample, which has to live as long as they do.
    const std::vector<std::string_view> lines = Engine::Split(sample, "\n");
    const auto keys = Engine::Split(lines[0], ","), types = Engine::Split(lines[2], ",");
    // Copies the text up to the start of the fourth line: the three head lines with their line
    // breaks. The sample therefore needs a fourth line.
    std::string text(sample.data(), lines[3].data());
    // The rows are shared out evenly and the remainder is dropped: 5,000 over 60 tables would be
    // 83 each.
    for (int row = 0; row < rows / std::ssize(RegisteredTables()); ++row) {
      for (size_t column = 0; column < keys.size(); ++column) {
        text += BenchCell(keys[column], types[column], row, column) + (column + 1 < keys.size() ? ',' : '\n');
      }
    }
    entries.push_back({table.id, std::move(text)});
  }
  return CsvBlob::Write(entries);
}

// At most 2.5.
void LoadFightTables(benchmark::State& state) {
  const Engine::Bytes blob = BenchBlob(static_cast<int>(state.range(0)));
  // The least that a reader must do: find the cells, then turn them into numbers. Separators are
  // sought in the whole blob.
  const auto cutAndRead = [&] {
    const std::string_view text = Engine::TextOf(blob);
    std::vector<std::string_view> cells;
    for (size_t start = 0, end = 0; end < text.size(); ++end) {
      if (text[end] != ',' && text[end] != '\n') continue;
      cells.push_back(text.substr(start, end - start));
      start = end + 1;
    }
    // A cell that starts with no number leaves 0, and "12.5" gives 12; the cost matters here, not
    // the value.
    for (const std::string_view cell : cells) {
      int32_t number = 0;
      std::from_chars(cell.data(), cell.data() + cell.size(), number);
      benchmark::DoNotOptimize(number);
    }
  };
  std::vector<CsvMgr::Tables> loaded;  // they end outside the measurement
  const auto load = [&] {
    CsvMgr::Tables& tables = loaded.emplace_back();
    // The tables are created empty and added by id first, so that Read finds them to fill.
    for (const RegisteredTable& table : RegisteredTables()) tables.Add(table.id, table.create());
    CsvBlob::Read(blob, tables);
  };
  Compare(state, "of_cut_and_from_chars", load, cutAndRead);
}
BENCHMARK(LoadFightTables)->Arg(5'000)->Arg(50'000)->UseManualTime()->Iterations(15)->Unit(benchmark::kMillisecond);

// ---- Entities ----

constexpr int32_t kBenchEffect = 1;

// A manager of its own for the benchmarks, which holds the framework's managers and updates them
// all with one call.
struct BenchManagers : SingletonManager<BenchManagers> {};

// Starts the managers with one loaded resource, an effect of ten nodes, and gives its template.
Engine::Node& StartWithBenchEffect() {
  Engine::Node* original = Engine::Node::Make("fx_bench");
  // Nine parts under the root make the ten nodes.
  for (int part = 1; part < 10; ++part) {
    Engine::Node* node = Engine::Node::Make("part", original);
    node->Add<Engine::ParticleSystem>();
    node->Add<Engine::ParticleRenderer>();
  }
  for (const auto& [name, isUpdated, create] : FrameworkManagers()) {
    // Entries without a create function are passed over.
    if (create) BenchManagers::Instance()->AddSingleton(name, create(isUpdated));
  }
  const auto info = std::make_shared<ResInfo>(ResInfo{kBenchEffect, "fx_bench", "fx_bench", "effectInfo", ""});
  ResourceList::Table()->m_mapIDResInfo.Set(kBenchEffect, info);
  const std::shared_ptr<Resource> res = NewResourceMgr::Instance()->LoadResource(info, nullptr);
  // The resource is finished by hand: its object is set before the state and the event, so whoever
  // hears the event finds it there.
  res->SetResourceWithObject(original);
  res->SetState(eResourceState::eRS_Loaded);
  res->OnLoadedEvent();

  const auto row = std::make_shared<EffectCsvData>();
  row->resId = kBenchEffect;
  // Long enough that no effect runs out while it is measured.
  row->lifeTime = 1e9f;
  FightTable<CsvEffectCfg>(eAC_CsvEffectCfg)->m_dicData.Set(kBenchEffect, row);
  return *original;
}

// At most 0.5.
void MakePooledEffect(benchmark::State& state) {
  const Engine::Node& original = StartWithBenchEffect();
  CEffectMgr& effects = *CEffectMgr::Instance();
  // One effect is made and given back beforehand, so that the measured calls can take it from the
  // pool.
  const int32_t first = effects.Create(kBenchEffect, {}, {});
  BenchManagers::Instance()->Update(0, 0);
  effects.Destroy(first);
  const auto pooled = [&] {
    // Each effect is destroyed before the next is made, so a single pooled one serves all 20.
    for (int count = 0; count < 20; ++count) effects.Destroy(effects.Create(kBenchEffect, {1, 2, 3}, {0, 90, 0}));
  };
  const auto instantiated = [&] {
    for (int count = 0; count < 20; ++count) Engine::DestroyNow(Engine::Instantiate(original));
  };
  Compare(state, "of_instantiate", pooled, instantiated);
  Engine::SceneControl::Reset();
}
BENCHMARK(MakePooledEffect)->UseManualTime()->Iterations(200);

// At most 8.
void UpdateFightManagers(benchmark::State& state) {
  StartWithBenchEffect();
  for (int count = 0; count < 1000; ++count) {
    auto description = std::make_shared<EntityBaseInfo>();
    description->m_resID = kBenchEffect;
    EntityMgr::Instance()->CreateEntity(eEntityType::eNone, description, nullptr);
  }
  for (int count = 0; count < 200; ++count) CEffectMgr::Instance()->Create(kBenchEffect, {}, {});
  // As many objects as the 1000 entities and 200 effects together, so both sides make a comparable
  // number of updates.
  std::vector<std::unique_ptr<BaseSingleton>> others(1200);
  for (auto& other : others) other = std::make_unique<BaseSingleton>();

  const auto virtualCalls = [&] {
    for (const auto& other : others) {
      auto update = &BaseSingleton::Update;
      benchmark::DoNotOptimize(update);  // or the compiler guesses the empty function and calls nothing
      ((*other).*update)(0, 0.02f);
    }
  };
  Compare(
      state, "of_virtual_calls", [] { BenchManagers::Instance()->Update(0, 0.02f); }, virtualCalls);
  Engine::SceneControl::Reset();
}
BENCHMARK(UpdateFightManagers)->UseManualTime()->Iterations(2000);

}  // namespace
}  // namespace MavoGame
