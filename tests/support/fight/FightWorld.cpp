/*
 * Starts the framework's managers on top of shipped test content and gives tests short ways to
 * load resources, replace tables and create entities. The constructor ships the files, starts the
 * managers and steps until they are ready. From then on a driver component updates the managers in
 * each frame, so whatever they load needs steps to finish; the helpers that wait do so through
 * StepUntil.
 */
#include "support/fight/FightWorld.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "base/runtime/GlobleConfig.h"
#include "engine/device/Clock.h"
#include "engine/scene/Scene.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"
#include "framework/config/Registry.h"
#include "framework/config/csv/ResourceList.h"
#include "framework/runtime/FightManagers.h"
#include "framework/runtime/entities/ShaderMgr.h"
#include "support/StepUntil.h"
#include "support/fight/ShippedFightContent.h"

namespace MavoGame {
namespace {

struct Managers : SingletonManager<Managers> {};

// Ties the managers to the world's frames: they move only when a test steps.
struct ManagersDriver final : Engine::Component {
  void OnFrame() override { Managers::Instance()->Update(Engine::Clock::Time(), Engine::Clock::Delta()); }
  void OnLateFrame() override { Managers::Instance()->LateUpdate(Engine::Clock::Time(), Engine::Clock::Delta()); }
};

}  // namespace

void FightWorld::StartManagers() {
  for (const auto& [name, isUpdated, create] : FrameworkManagers()) {
    // Entries without a create function are left out.
    if (create) Managers::Instance()->AddSingleton(name, create(isUpdated));
  }
  Managers::Instance()->Init();
  // A second call finds the driver there and adds no other, which would update the managers twice
  // per frame. It is kept through scenes so that a scene change doesn't stop them.
  if (CountOf<ManagersDriver>() == 0) {
    Engine::Node* driver = Engine::Node::Make("managers");
    Engine::Scene::KeepThroughScenes(*driver);
    driver->Add<ManagersDriver>();
  }
  GlobleConfig::m_gameState = eGameState::Game;
  LoadResourceList();
}

FightWorld::FightWorld(const Files& files) {
  ShipFightContent(*this, files);
  StartManagers();
  // This shader serves as the sign that the first loads are through.
  StepUntil([] { return ShaderMgr::Instance()->GetShader(eShaderRes::eUIMatAnim); });
  Step(2);
  // Errors during the start fail the test here; the log is then emptied, so that a test sees just
  // its own lines.
  EXPECT_EQ(Errors(), std::vector<std::string>());
  log.Clear();
}

void FightWorld::ListResource(int32_t id, const std::string& url, std::string_view kind) {
  // The name is what follows the last slash: "ui/icon.png" gives "icon.png". Without a slash rfind
  // gives npos, and adding 1 wraps to 0, so the whole url is the name.
  const auto info = std::make_shared<ResInfo>(ResInfo{id, url, url.substr(url.rfind('/') + 1), std::string(kind), ""});
  ResourceList::Table()->m_mapIDResInfo.Set(id, info);
  // The same entry goes into both maps, so it is found by id and by name alike.
  ResourceList::Table()->m_mapNameResInfo.Set(info->strName, info);
}

void FightWorld::SetTable(eAllCSV id, std::string_view rows) {
  // The id must be a registered one, as the result of find is used unchecked.
  const std::shared_ptr<CsvExWrapper> table = std::ranges::find(RegisteredTables(), id, &RegisteredTable::id)->create();
  // The three lines in front are the table's head, so `rows` holds only data. A failed load marks
  // the test as failed but doesn't stop it.
  EXPECT_TRUE(table->Load(Engine::BytesOf("key\ncaption\nint\n" + std::string(rows))));
  CsvMgr::Instance()->m_mapCSV.Set(id, table);
}

int FightWorld::StepUntil(const std::function<bool()>& condition, double seconds) {
  // The leading :: picks the free function; without it the name would mean this member.
  return ::StepUntil(condition, 100, log, [&] { Step(1, seconds); });
}

std::shared_ptr<Resource> FightWorld::Loaded(int32_t id) {
  const std::shared_ptr<Resource> res = ResourceFactory::Instance()->LoadResource(id, nullptr);
  StepUntil([&] { return res->IsNotified(); });
  return res;
}

std::shared_ptr<NewEntity> FightWorld::ReadyEntity(eEntityType type, std::shared_ptr<EntityBaseInfo> description) {
  std::shared_ptr<NewEntity> ready;
  // The callback may come at once or in a later step: the condition is checked before the first
  // step, so both work.
  EntityMgr::Instance()->CreateEntity(type, std::move(description),
                                      [&](std::shared_ptr<NewEntity> entity) { ready = entity; });
  StepUntil([&] { return ready != nullptr; });
  return ready;
}

std::shared_ptr<EntityBaseInfo> FightWorld::Description(int32_t resId) {
  auto description = std::make_shared<EntityBaseInfo>();
  description->m_resID = resId;
  return description;
}

bool FightWorld::IsOpen(std::string_view bundleNameEnd) {
  // Comparing only the end lets a test leave out the front of the name: "hero.ab" matches
  // "fight/hero.ab".
  return std::ranges::any_of(Engine::Bundle::All(),
                             [&](Engine::Bundle* bundle) { return bundle->Name().ends_with(bundleNameEnd); });
}

}  // namespace MavoGame
