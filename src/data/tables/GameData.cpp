/*
 * Gives access to the designers' tables and prepares four of them on a second thread before a
 * battle. InitData collects their Loads on the main thread and hands them to a Preparation, which
 * parses and indexes them and then sets m_has_init. The getters work without that: they do the
 * missing work themselves, or wait on the Load's lock while the thread is busy with the same
 * table. Init forgets the tables, and InitThread ends the thread.
 */
#include "data/tables/GameData.h"

#include <atomic>
#include <memory>
#include <thread>
#include <utility>
#include <vector>

#include "data/tables/StaticTable.h"
#include "data/tables/game_main.pb.h"
#include "engine/device/Log.h"
#include "engine/values/Error.h"

using namespace game_main;

namespace {

using Loads = std::vector<std::shared_ptr<StaticTable::Load>>;

// Prepares tables on a thread of its own. Its end waits for the table at hand and leaves out the others.
class Preparation {
 public:
  explicit Preparation(Loads loads) : m_loads(std::move(loads)), m_thread([this] { Run(); }) {}
  ~Preparation() {
    // Set before the join, or the thread would go through the remaining tables first. The join
    // itself is a must: destroying a std::thread that is still joinable ends the program.
    m_isEnding = true;
    m_thread.join();
  }

 private:
  void Run() {
    // An exception that left the thread's function would end the program. Here it is logged, and
    // m_has_init stays false. Tables prepared before the failure remain usable.
    try {
      for (const auto& load : m_loads) {
        if (m_isEnding) return;
        // Take gives null for a table without bytes. It is reported here, on the thread, so
        // InitData itself doesn't throw for it.
        if (!load) throw Engine::KeyMissing("A battle table is missing.");
        StaticTable::Prepare(*load);
      }
      // Reached only when the loop has run to its end; the early return above skips it.
      GameData::m_has_init = true;
    } catch (const std::exception& error) {
      Engine::Log::Exception(error);
    }
  }

  const Loads m_loads;
  std::atomic<bool> m_isEnding = false;
  std::thread m_thread;  // starts when the rest is there
};

// One at a most: InitData ends the old one before it makes the next.
std::unique_ptr<Preparation> preparation;

}  // namespace

void GameData::Init() {
  // A running Preparation has its own shared_ptrs to the Loads, so forgetting the tables here
  // doesn't free what it is reading.
  Data::ForgetTables<game_card_cobra, game_titan_cobra, game_skill_effect_cobra, game_card_skill_cobra,
                     game_basic_cobra, game_max_hero, game_alliance_hunt_atk, game_pvp_play_speed_up_cobra,
                     game_card_attribute_cobra, game_battle_const_cobra>();
  m_has_init = false;
}

void GameData::InitData() {
  // The old thread must have ended before the flag is cleared. Otherwise it could finish just
  // afterwards and set the flag for tables of the earlier round.
  InitThread();
  m_has_init = false;
  // The server tables are for this thread alone.
  Loads loads = {Data::TableOf<game_card_cobra>().Take(), Data::TableOf<game_max_hero>().Take(),
                 Data::TableOf<game_card_skill_cobra>().Take(), Data::TableOf<game_skill_effect_cobra>().Take()};
  // These are the same Loads that the tables hold, so ReadTable and FindRow later find the
  // finished work instead of doing it again.
  preparation = std::make_unique<Preparation>(std::move(loads));
}

void GameData::InitThread() {
  // Blocks until the thread has ended, and does nothing when there is none.
  preparation.reset();
}

const game_card_cobra* GameData::GetCardCobra() {
  // This only parses. The index by id is built at the first FindRow, unless the Preparation has
  // done it.
  return Data::ReadTable<game_card_cobra>();
}
const game_max_hero* GameData::GetMaxHero() {
  return Data::ReadTable<game_max_hero>();
}
const game_card_skill_cobra* GameData::GetCardSkillCobra() {
  return Data::ReadTable<game_card_skill_cobra>();
}
const game_skill_effect_cobra* GameData::GetSkillEffectCobra() {
  return Data::ReadTable<game_skill_effect_cobra>();
}
const game_titan_cobra* GameData::GetTitanCobra() {
  return Data::ReadTable<game_titan_cobra>();
}
const game_card_attribute_cobra* GameData::GetGameCardAttributeCobra() {
  return Data::ReadTable<game_card_attribute_cobra>();
}
const game_basic_cobra* GameData::GetBasicCobra() {
  return Data::ReadTable<game_basic_cobra>();
}
const game_alliance_hunt_atk* GameData::GetAllianceHunterAttack() {
  return Data::ReadTable<game_alliance_hunt_atk>();
}
const game_pvp_play_speed_up_cobra* GameData::GetPVPPlaySpeedUp() {
  return Data::ReadTable<game_pvp_play_speed_up_cobra>();
}
const game_battle_const_cobra* GameData::GetBattleConstCobra() {
  return Data::ReadTable<game_battle_const_cobra>();
}

const game_card_cobra::game_card_cobralist* GameData::GetCardCobraByID(int32_t id) {
  return Data::FindRow<game_card_cobra>(id);
}
const game_max_hero::game_max_herolist* GameData::GetMaxHeroByID(int32_t id) {
  return Data::FindRow<game_max_hero>(id);
}
const game_card_skill_cobra::CardSkill* GameData::GetCardSkillCobraByID(int32_t id) {
  return Data::FindRow<game_card_skill_cobra>(id);
}
const game_skill_effect_cobra::SkillEffect* GameData::GetSkillEffectCobraByID(int32_t id) {
  return Data::FindRow<game_skill_effect_cobra>(id);
}
const game_titan_cobra::game_titan_cobralist* GameData::GetTitanCobraByID(int32_t id) {
  return Data::FindRow<game_titan_cobra>(id);
}
const game_card_attribute_cobra::game_card_attribute_cobralist* GameData::GetCardAttributeCobraById(int32_t id) {
  return Data::FindRow<game_card_attribute_cobra>(id);
}
