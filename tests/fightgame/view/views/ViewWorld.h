#pragma once

#include <gmock/gmock.h>

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/ClientSession.h"
#include "fightgame/view/ports/ViewsOfClient.h"
#include "fightgame/view/ports/ViewsOfFramework.h"
#include "fightgame/view/ports/ViewsOfStage.h"
#include "fightgame/view/views/CViewCreature.h"
#include "fightgame/view/views/CViewObjectMgr.h"
#include "framework/config/csv/CsvMgr.h"
#include "support/GameWorld.h"
#include "support/ScopedPort.h"

namespace MavoGame {

MATCHER_P3(IsAt, x, y, z, "") {
  *result_listener << "at " << arg.x << " " << arg.y << " " << arg.z;
  return Engine::Vector3::Distance(arg, Engine::Vector3(x, y, z)) < 1e-3f;
}

// The fight mode with the sample's content, scripts, camera rig and UI root, and the real ports. No stage runs yet.
// Scripts have `views`, `camera` and `V`, the vector's constructor.
class ViewTest : public testing::Test {
 protected:
  static constexpr int32_t kKnight = 100001, kWolf = 100003;
  static constexpr int32_t kSparks = 300001, kBolt = 300002, kMark = 300003;  // resources of effects

  explicit ViewTest(const std::vector<std::pair<std::string, std::string>>& files = {});
  void TearDown() override { EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), testing::IsEmpty()); }

  static CViewObjectMgr& Views() { return CViewObjectMgr::Required(); }
  static void SetRows(eAllCSV table, std::string_view rows);
  static void ListModel(int32_t id, const std::string& name);
  static std::vector<NewEntity*> EntitiesOf(int32_t resId);

  void StepUntil(const std::function<bool()>& condition, double seconds = 0.02);  // throws when it never holds
  void FinishLoads();                                                             // no game time passes
  static std::shared_ptr<MtCreatureInfo> CreatureInfo(Engine::Vector3 pos, eShowHeadType head = eShowHeadType::None);
  std::shared_ptr<CViewCreature> Creature(Engine::Vector3 pos = {},
                                          eShowHeadType head = eShowHeadType::None);  // loaded

  // The ports outlast the world, whose end releases the stage.
  ViewsOfClient clientPort;
  ViewsOfStage stagePort;
  ViewsOfFramework frameworkPort;
  ScopedPort<FightScreens> clientPlug{&clientPort};
  ScopedPort<StageView> stagePlug{&stagePort};
  ScopedPort<FightPresentation> frameworkPlug{&frameworkPort};
  Plugged<ClientSession> session;
  Plugged<ClientCurrentStage> currentStage;
  GameWorld world;
};

}  // namespace MavoGame
