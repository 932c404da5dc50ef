/*
 * Prepares the process before the first scene: the calling thread becomes the main thread, the
 * modules describe their classes to one registry, and ports are plugged in. A port is an object
 * from a higher folder that lower code calls through an interface of its own, so that the lower
 * folder needn't include the higher one. A second call finds the classes described and plugs in
 * the same objects again.
 */
#include "app/SetUp.h"

#include <utility>

#include "app/BattleContent.h"
#include "app/FightNeighbours.h"
#include "app/ManagerOrders.h"
#include "app/module.h"
#include "assets/module.h"
#include "assets/resources/ResourceLevelFollower.h"
#include "assets/update/ContentPorts.h"
#include "base/module.h"
#include "cardbattle/buffs/core/BuffRules.h"
#include "cardbattle/view/module.h"
#include "cardbattle/view/stage/BattleOnScreen.h"
#include "city/module.h"
#include "core/module.h"
#include "data/module.h"
#include "data/servertables/ServerTables.h"
#include "devtools/MenuTools.h"
#include "devtools/module.h"
#include "engine/device/WorkControl.h"
#include "engine/module.h"
#include "engine/values/ClassInfo.h"
#include "fightgame/client/entry/ClientSession.h"
#include "fightgame/client/module.h"
#include "fightgame/sim/module.h"
#include "fightgame/view/module.h"
#include "fightgame/view/ports/ViewsOfClient.h"
#include "fightgame/view/ports/ViewsOfFramework.h"
#include "fightgame/view/ports/ViewsOfStage.h"
#include "framework/config/module.h"
#include "framework/runtime/module.h"
#include "framework/runtime/resources/FactoryAssets.h"
#include "net/driver/OperateLog.h"
#include "net/module.h"
#include "net/protocol/HeaderParameters.h"
#include "scripting/module.h"
#include "services/ServicePorts.h"
#include "services/module.h"
#include "startup/loading/LoadingCtl.h"
#include "startup/module.h"
#include "story/module.h"
#include "story/player/StoriesOfFramework.h"
#include "telemetry/module.h"
#include "ui/facade/module.h"
#include "ui/legacy/module.h"
#include "ui/legacy/text/DefaultEmojiProvider.h"
#include "ui/root/module.h"
#include "ui/root/windows/RootPluginWindows.h"
#include "ui/widgets/WidgetsOfAssets.h"
#include "ui/widgets/WidgetsOfRoot.h"
#include "ui/widgets/module.h"
#include "worldmap/WorldSceneLooks.h"
#include "worldmap/module.h"

namespace {

// The engine's classes are described first and those of the app last. A new module with described
// classes needs its call here.
void DescribeGame() {
  Engine::ClassRegistry& registry = Engine::ClassRegistry::Instance();
  static bool isDone = false;
  // The flag is set before the work begins and is a plain bool, so this counts on calls that come
  // one after the other from one thread.
  if (std::exchange(isDone, true)) return;
  Engine::DescribeEngine(registry);
  DescribeBase(registry);
  DescribeFightConfig(registry);
  DescribeFightSimulation(registry);
  DescribeCore(registry);
  DescribeTelemetry(registry);
  DescribeData(registry);
  DescribeNet(registry);
  DescribeAssets(registry);
  DescribeFightRuntime(registry);
  DescribeUiRoot(registry);
  DescribeWidgets(registry);
  DescribeLegacyUi(registry);
  DescribeUiFacade(registry);
  DescribeWorldMap(registry);
  DescribeCardBattleView(registry);
  DescribeFightClient(registry);
  DescribeServices(registry);
  DescribeCity(registry);
  DescribeFightView(registry);
  DescribeStory(registry);
  DescribeStartup(registry);
  DescribeScripting(registry);
  DescribeDevTools(registry);
  DescribeApp(registry);
}

// Plugs in a port of a lower folder, until the program ends.
template <class Port>
void PlugIn() {
  // Each Port type has one object of its own, made at the first call. Being static, it keeps its
  // address after this function returns, so the receiver can hold on to the pointer.
  static Port port;
  // The name is looked up in Port and its bases, so the type alone decides where the object goes:
  // for BuffRules that is BattleRules::PlugIn.
  port.PlugIn(&port);
}

}  // namespace

void SetUpGame() {
  // This comes first so that the descriptions and the constructors of the ports already run on a
  // known main thread.
  Engine::WorkControl::BecomeMainThread();
  DescribeGame();
  // Through this port the core starts and ends managers that live in folders above it.
  PlugIn<ManagerOrders>();
  PlugIn<ServerTables>();
  PlugIn<MavoGame::FactoryAssets>();
  PlugIn<HeaderParameters>();
  PlugIn<OperateLog>();
  PlugIn<Services::CrashPort>();
  PlugIn<Services::IdentityPort>();
  PlugIn<Services::TextsPort>();
  PlugIn<Assets::ContentFiles>();
  PlugIn<Assets::PushedMeta>();
  PlugIn<Assets::ResourceLevelFollower>();
  PlugIn<GameBattleTables>();
  PlugIn<GameBattleHost>();
  // The battle program in src/app/battle doesn't call SetUpGame and plugs in these rules by
  // itself.
  PlugIn<BuffRules>();
  PlugIn<WorldSceneLooks>();
  PlugIn<BattleOnScreen>();
  PlugIn<MavoGame::ClientSession>();
  PlugIn<MavoGame::ClientCurrentStage>();
  PlugIn<FightNeighbours>();
  PlugIn<StoriesOfFramework>();
  PlugIn<MavoGame::ViewsOfClient>();
  PlugIn<MavoGame::ViewsOfStage>();
  PlugIn<MavoGame::ViewsOfFramework>();
  PlugIn<DevTools::MenuTools>();
  PlugIn<RootPluginWindows>();
  PlugIn<WidgetsOfRoot>();
  PlugIn<WidgetsOfAssets>();
  PlugIn<LoadingCtlEnd>();
  DefaultEmojiProvider::ServeLabels();
}
