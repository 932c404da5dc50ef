#pragma once

#include "cardbattle/sim/BattleArena.h"
#include "cardbattle/sim/BattleView.h"
#include "cardbattle/sim/battle/BattleEnding.h"
#include "cardbattle/sim/battle/BattleField.h"
#include "cardbattle/sim/battle/BattleResult.h"
#include "cardbattle/sim/battle/BattleStatistics.h"
#include "cardbattle/sim/battle/BattleTime.h"
#include "cardbattle/sim/battle/BattleWaves.h"
#include "cardbattle/sim/battle/LogicCountDown.h"
#include "cardbattle/sim/battle/PlayerInputs.h"
#include "cardbattle/sim/battle/TargetQueries.h"
#include "cardbattle/sim/battle/UnitLists.h"
#include "cardbattle/sim/core/BattleMap.h"
#include "cardbattle/sim/core/RandomGenerator.h"

class LogicSkillPlayerMgr;

// What the rules of buffs share with the battle.
struct RPGBattleData {
  CharacterList* player_list = nullptr;
  CharacterList* enemy_list = nullptr;                  // the current wave
  LogicCharacter* CurrentSkillSegmentTarget = nullptr;  // whom a penetrating bullet has just hit
  int32_t cur_buff_id = 0;
  int32_t nested_calls = 0;  // damage and buffs that are being dealt because of one another
};

// One card battle: the player's units on the left against waves of enemies on the right. It is set up from its input,
// started once and stepped frame by frame until m_battle_end, 60 frames for a simulated second. The same input with the
// same player inputs gives the same battle, shown, skipped, replayed or run without any view.
//
// Each aspect of the battle is a small class with its own fields and operations. The battle derives from all of them,
// so callers use it directly.
class LogicBattleManager : public BattleField,
                           public UnitLists,
                           public TargetQueries,
                           public BattleWaves,
                           public BattleEnding,
                           public BattleReport,
                           public PlayerInputs,
                           public BattleStatistics,
                           public BattleTime {
 public:
  static constexpr int32_t Version = 6;  // of the battle's code; goes out with every result

  explicit LogicBattleManager(BattleView& view = BattleView::Current());
  ~LogicBattleManager();
  LogicBattleManager(const LogicBattleManager&) = delete;
  LogicBattleManager& operator=(const LogicBattleManager&) = delete;

  // The battle on the screen. Battles that run beside it are made with the constructor and never ask here.
  static LogicBattleManager* Instance();    // makes one when there is none
  static LogicBattleManager* __Instance();  // or null
  static void DestroyInstance();

  // -- Set-up, once. False, with the reason in the log, for an input that is invalid.
  bool action_init_battle(std::shared_ptr<RPGBattleInput> input, std::string input_str);
  void SpawnCharacter(const RPGBattleSpawnCharacter& input);  // an enemy that joins the current wave

  // What every driver does: a frame, then the count-down, then the listener. Nothing while the battle is paused.
  using FrameCallback = std::function<void(const LogicBattleManager&)>;
  void Step(const FrameCallback& after_frame = nullptr);
  void FrameUpdate();

  // -- Plays a battle to its end without a view, whatever its input says. Throws FormatError for an input that is
  // invalid, RangeError for a battle whose units multiply without end, and what a broken frame throws: a battle that was
  // left half stepped has no result.
  static std::unique_ptr<LogicBattleManager> PlayHidden(std::shared_ptr<RPGBattleInput> input,
                                                        const FrameCallback& after_frame = nullptr);
  static void CalculateResult(std::string_view input_str, std::string_view log_name, JSONObject& battle_result);

  void SetAutoBattle(bool is_auto_battle);
  void SetPvpTestAuto(bool auto_battle);
  static bool IsTitanBattle(EnumRPGBattleType type);
  static EnumMapType GetMapType(EnumRPGBattleType type);  // None for a type without a map
  bool IsOnHookBattle() const { return m_battle_type == EnumRPGBattleType::OnHook; }
  int32_t CurrentFrame() const { return mLogicFrameUpdateMgr.m_cur_frame; }
  int32_t CardID() { return mCardID++; }

  // The battle's view, or a null view while the battle is hidden, so that callers needn't check. It never throws.
  BattleView& View() { return m_skip_show ? BattleView::None() : *m_view; }
  // The real view, for the few calls that are made for hidden battles too.
  BattleView& AnyView() { return *m_view; }
  BattleRules& Rules() { return *m_rules; }

  BattleArena m_arena;
  EnumRPGBattleType m_battle_type{};
  int32_t m_chapter_id = 0, m_floor_id = 0;
  bool m_is_auto_battle = false;
  bool m_is_first = false;                  // the player's first battle
  std::vector<RPGBattleCard*> m_left_card;  // by slot, like the units
  std::vector<std::vector<RPGBattleCard*>> m_right_card;
  std::vector<std::vector<int32_t>> m_tree_skill_list, m_enemy_tree_skill_list;
  bool m_in_guide = false;
  bool m_special_can_cast = false;  // ultimates before the units look for targets
  RPGBattleData m_battle_data;
  RandomGeneraotr m_random_generator;
  std::vector<RPGBattleCard*> m_left_card_list_for_hack;   // in the input's order
  std::vector<RPGBattleCard*> m_right_card_list_for_hack;  // the last wave, in the input's order
  int32_t m_battle_index = 0;
  bool m_has_inited = false;
  bool m_skip_show = false;    // hidden
  bool m_skip_battle = false;  // the player skips it
  RPGBattleMapModel m_map_model;
  bool m_camp_restrain_off = false;
  bool m_not_time_countdown = false;
  bool m_is_win_already = false;
  bool mFinalResult = false;
  int32_t mCardID = 0;
  std::shared_ptr<LogicSkillPlayerMgr> mSkillPlayerMgr;
  LogicFrameUpdateManager mLogicFrameUpdateMgr;
  std::shared_ptr<LogicFrameTimer> mLogicFrameTimer;
  LogicCountDown mLogicCountDown;
  LogicExcuteBattleEnd mLogicExcuteBattleEnd;
  std::shared_ptr<JSONObject> BattleResult;
  bool mIsPvpTest = false, _mIsPvpTestAuto = false;
  std::shared_ptr<RPGBattleInput> mInput;
  std::string mInputStr;

 private:
  void SetUp(std::shared_ptr<RPGBattleInput> input, std::string input_str);
  void InitBattleInfo();
  RPGBattleCard* MakeCard(const RPGBattleDataStruct& data, bool is_player, bool attribute_factor_active);
  void InitLeftCards();
  void InitRightCards();
  void LoadCharacter();
  void InitBattleData();
  void UpdateBuff();
  void EndEndlessBattle();
  void EndOvercrowdedBattle();

  const std::unique_ptr<BattleView> m_view;
  BattleRules* m_rules;
};
