/*
 * Four tables of named calls fix the order in which the game's managers start and end: a long pair
 * for Init and UnInit, and a shorter pair for ManagerInit and ManagerUnInit. Each entry joins a
 * label for the log with a plain function pointer. The StepList constants at the end view these
 * arrays, and the overrides of ManagerOrders run them from top to bottom through StepList::Run.
 * The position of an entry is therefore its place in time, and moving a line changes how the
 * program starts or ends.
 */
#include "app/ManagerOrders.h"

#include "assets/audio/MusicManager.h"
#include "assets/audio/SoundManager.h"
#include "assets/legacy/ResourceManager.h"
#include "assets/resources/ResMgr.h"
#include "assets/update/AssetUpdateManager.h"
#include "cardbattle/view/effects/RpgBattleEffectPool.h"
#include "cardbattle/view/sound/RPGBattleMusicManager.h"
#include "core/account/UrlReplaceModel.h"
#include "core/bus/Manager.h"
#include "core/bus/MsgManager.h"
#include "core/bus/PluginManager.h"
#include "core/clocks/TimerManager.h"
#include "core/device/DeviceManager.h"
#include "core/device/PostProcessingManager.h"
#include "data/servertables/BinDatabase.h"
#include "data/servertables/Database.h"
#include "data/tables/DocmData.h"
#include "data/tables/GameData.h"
#include "data/tables/SvrMetaManager.h"
#include "engine/content/Resources.h"
#include "net/driver/NetSocketProtocol.h"
#include "net/http/NetHttp.h"
#include "services/ads/MaxSDKUtil.h"
#include "services/device/ProxyDeepLinkManager.h"
#include "services/reports/CrashReportAgentManager.h"
#include "services/reports/CrashReportManager.h"
#include "services/reports/StatAdjust.h"
#include "story/player/StoryGameMgr.h"
#include "telemetry/LogManager.h"
#include "telemetry/UDPSender.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/groups/MVUIReward.h"
#include "ui/widgets/older/WindowManager.h"
#include "ui/widgets/pictures/MVUITextureIndex.h"
#include "worldmap/masks/OutBlurTex.h"

namespace {

// The Manager object and the log come first, then plugins and tables, and the network, resources
// and windows after them. The lambda around MVUIManager::Init makes the call fit the type void
// (*)() that a Step holds. It converts to such a pointer because it captures nothing; with a
// capture it wouldn't compile.
constexpr StepList::Step kInitSteps[] = {
    {"Manager::MakeManagerObj", Manager::MakeManagerObj},
    {"LogManager::Init", LogManager::Init},
    {"GamePlugin::PluginRegister", GamePlugin::PluginRegister},
    {"PluginManager::Init", PluginManager::Init},
    {"BinDatabase::Init", BinDatabase::Init},
    {"Database::Init", Database::Init},
    {"GameData::Init", GameData::Init},
    {"DocmData::Init", DocmData::Init},
    {"NetHttp::Init", NetHttp::Init},
    {"NetSocketProtocol::Init", NetSocketProtocol::Init},
    {"TimerManager::Init", TimerManager::Init},
    {"ResourceManager::Init", ResourceManager::Init},
    {"RpgBattleEffectPool::Init", RpgBattleEffectPool::Init},
    {"ResMgr::Init", ResMgr::Init},
    {"PostProcessingManager::Init", PostProcessingManager::Init},
    {"DeviceManager::Init", DeviceManager::Init},
    {"MVUIManager::Init", [] { MVUIManager::Init(); }},
    {"SvrMetaManager::Init", SvrMetaManager::Init},
    {"Manager::PluginRegister", Manager::PluginRegister},
    {"UrlReplaceModel::Init", UrlReplaceModel::Init},
    {"UDPSender::Init", UDPSender::Init},
    {"CrashReportAgentManager::Init", CrashReportAgentManager::Init},
    {"CrashReportManager::Init", CrashReportManager::Init},
    {"SoundManager::Init", SoundManager::Init},
    {"RPGBattleMusicManager::Init", RPGBattleMusicManager::Init},
    {"ProxyDeepLinkManager::Init", ProxyDeepLinkManager::Init},
};

// This isn't kInitSteps backwards: both databases start fifth and sixth, yet they end second and
// third. A new end step therefore needs its own place, chosen by what still uses the manager. The
// windows end before ResourceManager and ResMgr, the log near the end, and the Manager object and
// its plugins after the managers. ReclaimMemory comes last, when the steps above have let go of
// what they held. Two entries carry a description instead of a function's name, so a search of the
// log for StatAdjust or MaxSDKUtil won't find them.
constexpr StepList::Step kUnInitSteps[] = {
    {"ProxyDeepLinkManager::UnInit", ProxyDeepLinkManager::UnInit},
    {"BinDatabase::UnInit", BinDatabase::UnInit},
    {"Database::UnInit", Database::UnInit},
    {"MsgManager::UnInit", MsgManager::UnInit},
    {"TimerManager::UnInit", TimerManager::UnInit},
    {"UrlReplaceModel::UnInit", UrlReplaceModel::UnInit},
    {"NetSocketProtocol::UnInit", NetSocketProtocol::UnInit},
    {"MVUIManager::UnInit", MVUIManager::UnInit},
    {"MVUIReward::UnInit", MVUIReward::UnInit},
    {"ResourceManager::UnInit", ResourceManager::UnInit},
    {"ResMgr::UnInit", ResMgr::UnInit},
    {"AssetUpdateManager::UnInit", AssetUpdateManager::UnInit},
    {"PluginManager::UnInit", PluginManager::UnInit},
    {"SoundManager::UnInit", SoundManager::UnInit},
    {"Attribution statistics", StatAdjust::UnInit},
    {"Ad mediation", MaxSDKUtil::UnInit},
    {"StoryGameMgr::UnInit", StoryGameMgr::UnInit},
    {"OutBlurTex::UnInit", OutBlurTex::UnInit},
    {"MVUITextureIndex::UnInit", MVUITextureIndex::UnInit},
    {"LogManager::UnInit", LogManager::UnInit},
    {"CrashReportAgentManager::UnInit", CrashReportAgentManager::UnInit},
    {"CrashReportManager::UnInit", CrashReportManager::UnInit},
    {"Manager::DestroyManagerObj", Manager::DestroyManagerObj},
    {"Manager::ClearPlugins", Manager::ClearPlugins},
    {"Resources::ReclaimMemory", Engine::Resources::ReclaimMemory},
};

// The steps shared with kInitSteps keep the same order here, so a change of order there usually
// belongs here too. Tables, sockets and ResMgr are left out, while WindowManager and MusicManager
// start in this list alone.
constexpr StepList::Step kManagerInitSteps[] = {
    {"Manager::MakeManagerObj", Manager::MakeManagerObj},
    {"GamePlugin::PluginRegister", GamePlugin::PluginRegister},
    {"PluginManager::Init", PluginManager::Init},
    {"TimerManager::Init", TimerManager::Init},
    {"ResourceManager::Init", ResourceManager::Init},
    {"WindowManager::Init", WindowManager::Init},
    {"MusicManager::Init", MusicManager::Init},
    {"Manager::PluginRegister", Manager::PluginRegister},
    {"UrlReplaceModel::Init", UrlReplaceModel::Init},
    {"UDPSender::Init", UDPSender::Init},
    {"CrashReportAgentManager::Init", CrashReportAgentManager::Init},
    {"CrashReportManager::Init", CrashReportManager::Init},
};

// Of ResMgr, which kManagerInitSteps doesn't start, this list ends just the atlases. WindowManager
// ends before ResourceManager, as MVUIManager does in the long list. UnloadUnused stands behind
// the managers' end steps and before ReclaimMemory.
constexpr StepList::Step kManagerUnInitSteps[] = {
    {"ResMgr::UnInitAtlas", ResMgr::UnInitAtlas},
    {"MsgManager::UnInit", MsgManager::UnInit},
    {"TimerManager::UnInit", TimerManager::UnInit},
    {"UrlReplaceModel::UnInit", UrlReplaceModel::UnInit},
    {"WindowManager::UnInit", WindowManager::UnInit},
    {"ResourceManager::UnInit", ResourceManager::UnInit},
    {"AssetUpdateManager::UnInit", AssetUpdateManager::UnInit},
    {"PluginManager::UnInit", PluginManager::UnInit},
    {"Attribution statistics", StatAdjust::UnInit},
    {"Ad mediation", MaxSDKUtil::UnInit},
    {"Manager::DestroyManagerObj", Manager::DestroyManagerObj},
    {"Manager::ClearPlugins", Manager::ClearPlugins},
    {"Resources::UnloadUnused", Engine::Resources::UnloadUnused},
    {"Resources::ReclaimMemory", Engine::Resources::ReclaimMemory},
};

}  // namespace

// The span takes its length from the array, so a new step needs no count to be changed. It doesn't
// own the steps, which works because the arrays last as long as the program. In the log this list
// reads "Manager::Init: Manager::MakeManagerObj, LogManager::Init, ...".
const StepList ManagerOrders::kInit = {"Manager::Init", kInitSteps};
const StepList ManagerOrders::kUnInit = {"Manager::UnInit", kUnInitSteps};
const StepList ManagerOrders::kManagerInit = {"Manager::ManagerInit", kManagerInitSteps};
const StepList ManagerOrders::kManagerUnInit = {"Manager::ManagerUnInit", kManagerUnInitSteps};
