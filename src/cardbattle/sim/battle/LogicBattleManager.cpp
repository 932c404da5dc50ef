/*
 * Creates and tears down a battle, keeps the one instance that belongs to the screen, and answers
 * questions about battle types. The shared instance is made on first request and lives until it is
 * destroyed explicitly, while other battles are constructed directly and never touch it. Switching
 * auto battle reaches the buff rules only once the battle has started.
 */
#include "cardbattle/sim/battle/LogicBattleManager.h"

#include "cardbattle/sim/battle/GuardedView.h"

namespace {

std::unique_ptr<LogicBattleManager> s_instance;

}  // namespace

LogicBattleManager::LogicBattleManager(BattleView& view)
    : mLogicFrameTimer(std::make_shared<LogicFrameTimer>(this)),
      m_view(GuardView(view)),
      m_rules(&BattleRules::Current()) {
  // The timer steps before everybody else: what falls due in a frame acts first.
  mLogicFrameTimer->StartFrameUpdate();
}

LogicBattleManager::~LogicBattleManager() = default;

LogicBattleManager* LogicBattleManager::Instance() {
  if (!s_instance) s_instance = std::make_unique<LogicBattleManager>();
  return s_instance.get();
}

LogicBattleManager* LogicBattleManager::__Instance() {
  return s_instance.get();
}

// Pointers handed out earlier dangle after this; the next Instance() builds a fresh battle on the
// view current by then.
void LogicBattleManager::DestroyInstance() {
  s_instance.reset();
}

bool LogicBattleManager::SetAutoBattle(bool is_auto_battle) {
  if (is_auto_battle == m_is_auto_battle) return false;
  m_is_auto_battle = is_auto_battle;
  // The flag is already stored, so rules that read it see the new value. Before the start it is
  // merely remembered.
  if (m_first_start_wave) m_rules->HandleBuffOnAutoBattleChange(is_auto_battle, this);
  return true;
}

// The test flag is stored even if auto battle was already in that state.
void LogicBattleManager::SetPvpTestAuto(bool auto_battle) {
  _mIsPvpTestAuto = auto_battle;
  SetAutoBattle(auto_battle);
}

bool LogicBattleManager::IsTitanBattle(EnumRPGBattleType type) {
  return type == EnumRPGBattleType::ChampionTitan || type == EnumRPGBattleType::AVATitan ||
         type == EnumRPGBattleType::UndergroundTitan;
}

// The map doesn't follow IsTitanBattle: ChampionTitan shares AVA's map, whereas UndergroundTitan
// has its own.
EnumMapType LogicBattleManager::GetMapType(EnumRPGBattleType type) {
  switch (type) {
    using enum EnumRPGBattleType;
    case Campaign:
    case ForeignLandRobber:
    case Maze:
    case AllianceHunt:
    case TowerOfThrone:
    case PeakOfTime:
    case Expedition:
    case RescueHero:
    case OnHook:
    case RadarExplore:
    case RadarExpedition:
    case CityCardBattle:
    case DungeonCardBattle:
    case UndergroundCardBattle:
      return EnumMapType::PVE;
    case Arena:
    case ChampionBattle:
      return EnumMapType::PVP;
    case Tower:
      return EnumMapType::Tower;
    case GreatArena:
      return EnumMapType::GreatArena;
    case AVA:
    case AVAChampion:
    case ChampionTitan:
    case AVATitan:
      return EnumMapType::AVA;
    case ForeignLandMaster:
      return EnumMapType::ForeignLandMaster;
    case UndergroundHero:
      return EnumMapType::UndergroundHero;
    case UndergroundTitan:
      return EnumMapType::UndergroundTitan;
    case None:
    case UndergroundAutoAttack:
      break;
  }
  return EnumMapType::None;
}
