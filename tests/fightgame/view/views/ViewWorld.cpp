/*
 * Builds the world that the view tests share and the helpers they use to change tables and wait.
 * The constructor ships the content, instantiates the camera rig and the first scene, starts the
 * client and scripts, and steps until the first loading is over. After that, waiting is always
 * done by stepping the world, either with game time or, in FinishLoads(), with none.
 */
#include "ViewWorld.h"

#include <algorithm>

#include "core/lua/LuaManager.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/scene/Scene.h"
#include "engine/values/Text.h"
#include "fightgame/client/entry/ClientInit.h"
#include "framework/config/Registry.h"
#include "framework/config/csv/ResourceList.h"
#include "framework/runtime/entities/ShaderMgr.h"
#include "support/StepUntil.h"
#include "support/fight/ShippedFightContent.h"

namespace MavoGame {

ViewTest::ViewTest(const FightFiles& files) {
  ShipFightContent(world, files);
  // The names are set explicitly, so finding these nodes later does not depend on what
  // Instantiate() calls its copies.
  for (const char* name : {"BaseCameraRoot", "FirstScene"})
    Engine::Instantiate(*Engine::Resources::Load<Engine::Template>(name))->SetName(name);
  ClientInit::InitListener();
  Client::Required().Init();
  Engine::Scene::Find("Game")->Add<LuaManager>();
  StepUntil([] { return ShaderMgr::Instance()->GetShader(eShaderRes::eUIMatAnim) && !ClientInit::isFirstLoading; });
  world.Run(R"(Fight = require('Fight') Fight.Prepare()
               views, camera, V = MavoGame.CViewObjectMgr.Instance, MavoGame.CameraMgr.Instance, Engine.Vector3)");
  // Messages of the setup are dropped last, so a test and TearDown() see what the test itself
  // caused.
  world.log.Clear();
}

// Builds a new table from three header lines and the given rows and puts it in place of the old
// one, whose rows are all gone. The id must be a registered one. ASSERT_TRUE leaves only this
// function, so the old table stays if loading fails.
void ViewTest::SetRows(eAllCSV id, std::string_view rows) {
  const auto table = std::ranges::find(RegisteredTables(), id, &RegisteredTable::id)->create();
  ASSERT_TRUE(table->Load(Engine::BytesOf("key\ncaption\nint\n" + std::string(rows))));
  CsvMgr::Instance()->m_mapCSV.Set(id, table);
}

// The same entry goes into both maps, since resources are looked up by id and by name.
void ViewTest::ListModel(int32_t id, const std::string& name) {
  const auto info = std::make_shared<ResInfo>(ResInfo{id, name, name, std::string(ResType::ModelResource), ""});
  ResourceList::Table()->m_mapIDResInfo.Set(id, info);
  ResourceList::Table()->m_mapNameResInfo.Set(name, info);
}

// Entities that are still loading are included, so m_object may need FinishLoads() first. The
// pointers do not own anything and hold only while the manager keeps the entities.
std::vector<NewEntity*> ViewTest::EntitiesOf(int32_t resId) {
  std::vector<NewEntity*> found;
  for (const auto& [handle, entity] : EntityMgr::Required().m_entityMap) {
    if (entity->GetEntityBaseInfo()->m_resID == resId) found.push_back(entity.get());
  }
  return found;
}

// Gives up after 1500 steps, which at the default of 0.02 s is 30 s of game time. The leading ::
// reaches the free function that this member hides.
void ViewTest::StepUntil(const std::function<bool()>& condition, double seconds) {
  ::StepUntil(condition, 1500, world.log, [&] { world.Step(1, seconds); });
}

// Waits for every entity in the manager, not just the newest one.
void ViewTest::FinishLoads() {
  const auto isLoading = [] {
    for (const auto& [handle, entity] : EntityMgr::Required().m_entityMap) {
      if (entity->IsLoading()) return true;
    }
    return false;
  };
  StepUntil([&] { return !isLoading(); }, 0);
  world.Step(1, 0);  // a revived entity calls back in the next update
}

std::shared_ptr<MtCreatureInfo> ViewTest::CreatureInfo(Engine::Vector3 pos, eShowHeadType head) {
  const auto info = std::make_shared<MtCreatureInfo>();
  info->resId = kKnight;
  info->startPos = pos;
  info->bodyScale = {1, 1, 1};
  info->headType = head;
  info->headPos = 2;
  return info;
}

// The creature is placed before loading ends, and the zero-length steps keep it at pos.
std::shared_ptr<CViewCreature> ViewTest::Creature(Engine::Vector3 pos, eShowHeadType head) {
  const auto view = Views().Create<CViewCreature>();
  view->Create(CreatureInfo(pos, head));
  view->SetPos(pos, 0);
  FinishLoads();
  return view;
}

}  // namespace MavoGame
