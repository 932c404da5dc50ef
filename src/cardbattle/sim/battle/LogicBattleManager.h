#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <span>

#include "cardbattle/sim/BattleArena.h"
#include "cardbattle/sim/BattleView.h"
#include "cardbattle/sim/battle/BattleResult.h"
#include "cardbattle/sim/battle/BattleStatistics.h"
#include "cardbattle/sim/battle/BattleTime.h"
#include "cardbattle/sim/battle/LogicCountDown.h"
#include "cardbattle/sim/battle/PlayerInputs.h"
#include "cardbattle/sim/core/BattleMap.h"
#include "cardbattle/sim/core/RandomGenerator.h"

class JSONObject;
class LogicSkillPlayerMgr;

// What the rules of buffs share with the battle.
struct RPGBattleData {
  CharacterList* player_list = nullptr;
  CharacterList* enemy_list = nullptr;                  // the current wave
  LogicCharacter* CurrentSkillSegmentTarget = nullptr;  // whom a penetrating bullet has just hit
  int32_t cur_buff_id = 0;
  int32_t nested_calls = 0;  // damage and buffs that are being dealt because of one another
  int32_t frame_calls = 0;   // all that have been dealt in this frame
};

// One card battle: the player's units on the left against waves of enemies on the right. It is set up from its input,
// started once and stepped frame by frame until m_battle_end, 60 frames for a simulated second. The same input with the
// same player inputs gives the same battle, shown, skipped, replayed or run without any view.
//
// Units, skills and buffs work directly on its fields. Three members hide their state: speed and pause (m_time), the
// player's inputs (m_player_inputs), and who dealt and healed how much (m_statistics). Each section of methods names
// its source file.
class LogicBattleManager {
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

  bool SetAutoBattle(bool is_auto_battle);  // false when it was so already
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

  // -- BattleSetUp.cpp: set-up, once. False, with the reason in the log, for an input that is invalid.
  bool action_init_battle(std::shared_ptr<RPGBattleInput> input, std::string input_str);
  bool SpawnCharacter(const RPGBattleSpawnCharacter& input);  // an enemy that joins the current wave

  // -- BattleForce.cpp: how strong the sides are to begin with.
  static fp GetBattleForce(const RPGBattleDataStruct& card);
  // The left and the right side's ratio; empty when the player is not the weaker one.
  static std::vector<fp> CalBattleForceSuppressRatio(std::span<const RPGBattleDataStruct> players,
                                                     std::span<const RPGBattleInputWaveMonster> enemies);
  void SetIsPVE();
  fp GetEnergyRecoveryAddition() const;

  // -- BattleFrame.cpp: what every driver does: a frame, then the count-down, then the listener. A paused battle stands
  // still.
  using FrameCallback = std::function<void(const LogicBattleManager&)>;
  void Step(const FrameCallback& after_frame = nullptr);
  void FrameUpdate();
  // For what grows without an end in one frame. The battle is lost after this frame, and nothing more is dealt in it.
  // The log says what has grown, and which skill does what to it, if that is known.
  void GiveUp(std::string_view what, const RPGBattleSkill* skill, std::string_view does);
  bool IsGivenUp() const { return !m_reasonToGiveUp.empty(); }
  // Plays a battle to its end without a view, whatever its input says. Throws FormatError for an input that is invalid,
  // and what a broken frame throws: a battle that was left half stepped has no result.
  static std::unique_ptr<LogicBattleManager> PlayHidden(std::shared_ptr<RPGBattleInput> input,
                                                        const FrameCallback& after_frame = nullptr);
  // The same with what was done in a recorded battle, up to where the player ended that.
  static std::unique_ptr<LogicBattleManager> PlayRecord(std::shared_ptr<RPGBattleInput> input,
                                                        const RPGBattleEndDataModel& record);
  static void CalculateResult(std::string_view input_str, std::string_view log_name, JSONObject& battle_result);

  // -- BattleWaves.cpp and BattlePlaces.cpp: how the battle and each of its waves start. Positions to stand at and to
  // walk to, first-attack delays, the effects that trigger at a start.
  using LineLists = Engine::Dictionary<BattleLine, CharacterList>;
  void FirstStartCurWave();
  void StartCurWave();
  void InitFirstAttackDelayTime();
  static int32_t GetFirstAttackDelayTime(int32_t type_id, int32_t attack_range_order, bool is_player, bool is_titan);
  void TriggerLeftCharacterEffects(BSMEffectTriggerCondition trigger, BSMEffectDurationType duration_type,
                                   bool force_trigger_twin_effect);
  void TriggerCurWaveRightCharacterEffects(BSMEffectTriggerCondition trigger, BSMEffectDurationType duration_type,
                                           bool force_trigger_twin_effect);
  void TriggerAllCharacterEffects(BSMEffectTriggerCondition trigger, BSMEffectDurationType duration_type);
  void TriggerRelicBuff();
  void TriggerMainArtifactBuff();                           // of all
  void TriggerRightCharacterMainArtifactBuff();             // of the current wave
  void TriggerMainArtifactBuff(LogicCharacter* character);  // of one
  void CalCurLeftCharacterInitAndAlertPosList();
  void CalCharacterInitAndAlertPosList();
  void SetCharaterLocation();
  void MoveToNextInitPos();
  void CountBattleLineCharacter();
  void ClearBattleLine();
  void CalCurWaveCharacterAttackPoint(const LineLists& dic, const Vector3Fix& origin, bool is_player,
                                      bool need_update_all);
  void CoroutineMoveBeforeAttack(CharacterList chs, fp wait_time);
  void DelayClearCurWaveDieCharacter();
  // Whether the left side is still on its way to this wave's fight. Once it is not, what is left of the way is void.
  bool IsOnWayTo(int32_t wave) const;

  // -- BattleEnding.cpp: deaths, the ends of waves and the one end of the battle. A hidden battle is over with
  // BattleEnd; a shown one waits until its units have come to rest and then announces the result.
  void HandleCharacterDie(LogicCharacter* character);
  void EndEmptyWave(int32_t wave);  // for a side that has nobody left although nobody has died just now
  void AddCurWaveDieCharacter(LogicCharacter* character);
  void RemoveCurWaveDieCharacter(LogicCharacter* character);
  bool CheckCharacterDieBattleEnd(const LogicCharacter* character) const;
  void WaveEnd();
  void BattleEnd(bool is_win, EnumRPGBattleResult result_type, bool need_to_end_immediately);
  void action_end_battle();
  void action_time_out();
  // Replays and battles of the great arena end at once when they are skipped, as their input says, and on-hook battles
  // where they stand. False for all others: these are played to their end.
  bool SkipToKnownEnd();
  void StartCountDown();
  void StopCountDown();
  void SetLeftCharactersWaveEnd();
  void StopAllCharacter();
  void StopAllCharacterHud();
  void RestartAllCharacterHud();
  void ForceStopCurrentSkill();
  void SwitchAllState(EnumCharacterState state, bool is_left, bool is_right);
  void SetAllNeedBreak();
  void KillAllMove();
  static void SetCharacterListDead(const CharacterList& characters);
  void SetAllCharacterSharderNormal(bool battle_end);
  void SetAllCharacterIdle();

  // -- BattleResult.cpp, BattleDocument.cpp and BattleLog.cpp: the result, and the files that developers read.
  std::shared_ptr<RPGBattleEndDataModel> BuildBattleEndDataModel(bool is_win, EnumRPGBattleResult result_type) const;
  // The same as a document, with some members in another order. Developers' tools read it.
  JSONObject BuildBattleResultJSONObject(bool is_win, EnumRPGBattleResult result_type) const;
  void PrintBattleResult(const RPGBattleEndDataModel& result) const;
  void PrintBattleResult(const JSONObject& result) const;
  void PrintLog() const;
  void PrintDetailLog() const;
  std::string GetLogFileName() const;
  void SetLogClosed(bool closed) { m_log_closed = closed; }
  static std::string LogCharacter(const LogicCharacter* character);  // all its values, a line each
  // In whole thousandths: "1000,0,-500", and each of a list followed by a semicolon.
  static std::string Vector3ToString(const Vector3Fix& vec3);
  static std::string Vec3ListToString(const std::vector<Vector3Fix>& vec3_list);

  // -- UnitLists.cpp: what adds units, takes them out or lets them step.
  // Far more than any real battle has: living ones and objects of both sides, or new ones in a frame. A buff asks
  // before it brings another one. Its skill, if it has one, is named when there are too many.
  static constexpr size_t kMostUnits = 500;
  bool HasRoomForUnit(const RPGBattleSkill* skill);
  size_t CountUnits() const;
  LogicCharacter* MakeCharacter(RPGBattleCard* card, bool looks_right);  // starts it, on no list yet
  LogicCharacter* AddCharacter(RPGBattleCard* card);
  LogicCharacter* AddCharacter(LogicCharacter* source_character, const Vector3Fix& position);  // a copy
  // Sends a unit that has come late into the fight, where it stays until the wave's end. The source has brought it.
  void JoinFight(LogicCharacter* character, LogicCharacter* source_character, const Vector3Fix& position);
  RPGBattleCard* AddCardModel(RPGBattleCard* source);
  RPGBattleCard* AddCardModel(RPGBattleCard* source, int32_t type_id);  // with the source's strength
  RPGBattleCard* AddCharacterObject(RPGBattleCard* source);
  void add_new_character_object(LogicCharacter* character, bool is_player);
  void remove_new_character_object(LogicCharacter* character, bool is_player);
  void RemoveCharacter(LogicCharacter* character);
  void RetireUnit(LogicCharacter* character);  // it is on no list any more
  void SweepRetired();
  void RemoveAllCharacterShow();
  void AddWaveEndToClear(LogicCharacter* character) { m_wave_end_to_clear_character.push_back(character); }
  void ClearWaveEndToClearCharacters();
  static void SortByPos(CharacterList& characters);  // by slot, then by card id
  // Both sides as they stand now, the left one first, with the dead.
  CharacterList GetBothSides() const;
  // Those of them who are alive when their turn comes: what is done to one may kill the next.
  void ForEachAlive(const std::function<void(LogicCharacter*)>& action) const;
  // The fallen stay on the lists until the wave ends, and clones and summoned heroes fall by the thousand. Who of them
  // has no buffs, waits for nothing and isn't being revived rests, and is left out here. The list is good until anybody
  // rests, wakes, joins or leaves.
  const CharacterList& GetAwake(bool is_player) const;
  void LayToRest(LogicCharacter* character);
  void Wake(LogicCharacter* character);
  int32_t CountWakings() const { return m_wakings; }
  bool HasResting() const { return m_hasResting; }

  void MoveBeforeAttack(const CharacterList& characters);
  static void MoveAttackPoint(LogicCharacter* character);
  static void RestSecondThenFindTarget(LogicCharacter* character, LogicFrameTimer& timer);
  bool JudgeCanMove(LogicCharacter* ch, const Vector3Fix& target);
  bool CanMoveTargetByArea(LogicCharacter* ch, const Vector3Fix& target);
  bool CanMoveTargetByRange(LogicCharacter* ch, const Vector3Fix& target);
  fp GetMapMinZ() const;
  fp GetMapMaxZ() const;
  fp GetCameraCenterX() const;  // in the current wave

  // For each unit that comes to attack. The first of the left side starts everybody's cooldowns.
  void BeginFight(LogicCharacter* character);
  bool IsFirstEnterAttackStatePlayer(LogicCharacter* character);
  void BeginFirstCastSkillInitCD();
  static void StartFirstCastInitCD(RPGBattleSkill* skill);
  void SetLeftHasCastSkill() { m_left_has_cast_skill = true; }
  bool CheckNewhandAllCanCastSkill() const;
  bool CheckAllCanCastSkill() const;  // the left side has full energy

  // -- TargetQueries.cpp: the units of a side, those in a range, those that a unit shall attack first. The answers are
  // copies, in the order of the side unless they are sorted, so the caller may hit, kill and summon while it iterates.
  // Sorted means: by squared distance, then by card id.
  CharacterList GetSelfCampCharacterList(const LogicCharacter* character, bool include_dead) const;
  CharacterList GetCampCharacterList(bool is_player, bool include_dead) const;
  CharacterList GetEnemyCampCharacterList(const LogicCharacter* character, bool include_dead) const;
  CharacterList GetEnemyCampCharacterObjectList(const LogicCharacter* character, bool include_dead) const;
  CharacterList GetCharacters(bool is_player, bool include_dead) const;
  CharacterList GetLeftCharacters(bool include_dead, bool include_reviving) const;
  CharacterList GetRightCharacters(bool include_dead, bool include_reviving) const;
  fp GetUnitLength() const;
  fp GetUnitWidth() const;
  // Around a unit as it looks, or around a point.
  CharacterList GetEnemiesInDis(LogicCharacter* character, ShapeType range_type, fp dis_x, fp dis_y,
                                bool is_sort_by_dis, bool include_dead) const;
  CharacterList GetEnemiesInDis(const Vector3Fix& pos, bool is_player, ShapeType range_type, fp dis_x, fp dis_y,
                                bool is_sort_by_dis, bool include_dead, EnumTarget orientation) const;
  CharacterList GetTeamatesInDis(const Vector3Fix& pos, bool is_player, ShapeType range_type, fp dis_x, fp dis_y,
                                 bool is_sort_by_dis, bool include_dead, EnumTarget orientation) const;
  CharacterList GetFriendsInDis(LogicCharacter* character, ShapeType range_type, fp dis_x, fp dis_y, bool include_self,
                                bool is_sort_by_dis, bool include_dead) const;
  CharacterList GetEnemiesObjectInDis(const Vector3Fix& pos, bool is_player, ShapeType range_type, fp dis_x, fp dis_y,
                                      bool is_sort_by_dis, bool include_dead, EnumTarget orientation) const;
  CharacterList GetFriendsObjectInDis(LogicCharacter* character, ShapeType range_type, fp dis_x, fp dis_y,
                                      bool include_self, bool is_sort_by_dis, bool include_dead) const;
  static void SortByDistance(CharacterList& list, const LogicCharacter* character);
  static void SortByDistance(CharacterList& list, const Vector3Fix& pos);
  CharacterList GetAliveEnemiesSortByDis(LogicCharacter* character) const;  // or those to attack first
  CharacterList GetHasMoveAliveEnemiesSortBydis(LogicCharacter* character) const;
  CharacterList GetAliveFriendsSortByDis(LogicCharacter* character) const;
  // What the player wants attacked first. Only the left side has such targets.
  CharacterList GetAliveAndPriorityEnemiesWithoutDistance(const LogicCharacter* character) const;
  CharacterList GetAliveTargetWithPriority(const LogicCharacter* character, CharacterList result_list) const;
  CharacterList GetAliveAndPriorityEnemiesWithDistance(const LogicCharacter* character,
                                                       const CharacterList& result_list) const;
  CharacterList GetAliveEnemiesWithPriority(LogicCharacter* character, bool find_target) const;
  bool IsHavePriority(const LogicCharacter* character) const;

  // -- BattleField.cpp: the rectangle that the sides fight on, turned about the vertical axis by the angle of the
  // input. Its forward direction leads from the left side's edge to the right side's.
  static constexpr fp battleFieldLength{5};  // half of it, forward
  static constexpr fp battleFieldWide{10};   // half of it, side to side
  void CalcBattleFieldRect(const Vector3Fix& centerPos, int32_t rotateAngle);
  Vector3Fix GetBattleField3D(const LogicCharacter* Card) const;  // forward, as the unit sees it
  // Only the left and right edges hold a point back.
  Vector3Fix RestrictToBattleFieldRect(const Vector3Fix& pos) const;
  static Vector3Fix CalcShadowPos(const Vector3Fix& p1, const Vector3Fix& p2, const Vector3Fix& p3);
  Vector3Fix GetRandomPointInHalfBattleField(EnumTarget target_dir);  // draws two random numbers

  // -- TestSkills.cpp: a developer tries skills.
  void action_trigger_test_code(int32_t skill_index);
  bool CastTestSkill(LogicCharacter* character, int32_t skill_index);  // false: nobody else shall cast either

  // The units live in the arena until the battle is released.
  BattleArena m_arena;

  // What the input says
  std::shared_ptr<RPGBattleInput> mInput;
  std::string mInputStr;
  EnumRPGBattleType m_battle_type{};
  int32_t m_battle_index = 0;
  int32_t m_chapter_id = 0, m_floor_id = 0;
  bool m_has_inited = false;
  bool m_is_record = false;  // the battle repeats a recorded one
  bool m_is_first = false;   // the player's first battle
  bool m_is_pve = false;
  bool m_is_win_already = false;
  bool mFinalResult = false;
  bool m_camp_restrain_off = false;
  bool m_not_time_countdown = false;
  bool play_win_anim = false;
  bool mIsPvpTest = false, _mIsPvpTestAuto = false;
  int32_t _mEnergyRecoveryAddition = 0;
  std::vector<std::vector<int32_t>> m_tree_skill_list, m_enemy_tree_skill_list;
  std::vector<RPGBattleRelic> m_relic_list;  // empty once they have acted
  std::vector<fp> m_battle_force_suppress_ratio_list;

  // The cards
  int32_t mCardID = 0;
  std::vector<RPGBattleCard*> m_left_card;  // by slot, like the units
  std::vector<std::vector<RPGBattleCard*>> m_right_card;
  std::vector<RPGBattleCard*> m_left_card_list_for_hack;   // in the input's order
  std::vector<RPGBattleCard*> m_right_card_list_for_hack;  // the last wave, in the input's order

  // The units, in the order of their slots
  std::deque<CharacterList> m_right_character;            // by wave
  CharacterList m_cur_left_wave_character;                // in all waves
  CharacterList m_heroes;                                 // those of them whom the input has brought
  CharacterList* m_cur_right_wave_character = &m_noWave;  // the current wave's entry of m_right_character
  CharacterList m_wave_end_to_clear_character;
  CharacterList m_cur_left_wave_character_object, m_cur_right_wave_character_object;
  CharacterList m_cur_wave_die_character;  // in the order of death, over the whole battle
  CharacterList m_cur_right_wave_character_priority_without_distance;
  CharacterList m_cur_right_wave_character_priority_with_distance;  // once in the alert range
  bool m_left_has_cast_skill = false;
  bool m_has_first_enter_atk_state_player = false;

  // The place
  RPGBattleMapModel m_map_model;
  Vector3Fix leftTopPos, leftBottomPos, rightTopPos, rightBottomPos;
  Vector3Fix battleFieldNormal;  // forward
  QuaternionFix BattleFieldNormalQuaternion;
  Vector3Fix battleFieldCrossNormal;  // from side to side
  Vector3Fix battleCenterPos;

  // The waves
  int32_t m_right_waves = 0;
  int32_t m_cur_right_wave = 0;         // from 1
  bool m_first_start_wave = false;      // the battle has been started
  int32_t m_first_start_wave_time = 0;  // the battle's frame
  bool m_wave_end = false;              // from a wave's end until the next one's move before attack
  LineLists m_cur_left_characters_of_line = EmptyLines(), m_cur_right_characters_of_line = EmptyLines();
  Engine::Dictionary<int32_t, bool> HaveRevivedCurWaveDict, HaveDelayRevivedCurWaveDict;  // by the givers' card ids

  // The fight
  RandomGeneraotr m_random_generator;
  RPGBattleData m_battle_data;
  std::shared_ptr<LogicSkillPlayerMgr> mSkillPlayerMgr;
  bool m_is_auto_battle = false;
  bool m_in_guide = false;
  bool m_special_can_cast = false;  // ultimates before the units look for targets
  bool m_skip_show = false;         // hidden
  bool m_skip_battle = false;       // the player skips it
  PlayerInputs m_player_inputs{*this};
  BattleStatistics m_statistics;

  // Time
  LogicFrameUpdateManager mLogicFrameUpdateMgr;
  std::shared_ptr<LogicFrameTimer> mLogicFrameTimer;
  LogicCountDown mLogicCountDown;
  BattleTime m_time{*this};

  // The end
  bool NeedToStop = false;  // the scripted boss has halted the battle: no clicks
  bool m_battle_end = false;
  bool m_is_win = false;
  EnumRPGBattleResult m_result_type{};
  int32_t m_quit_battle_duration = 0;
  std::function<void()> m_battle_end_call_back;  // once, when the battle ends
  LogicExcuteBattleEnd mLogicExcuteBattleEnd;
  std::shared_ptr<RPGBattleEndDataModel> m_result_record;
  std::shared_ptr<JSONObject> BattleResult;

  // The log
  static thread_local std::string StaticLogName;
  std::string LogName;  // of a hidden battle, for whoever watches or debugs it; its files take the static one
  std::string m_log_builder, m_detail_log_builder;
  bool m_log_closed = false;

 private:
  static LineLists EmptyLines() {
    return {{BattleLine::FrontLine, {}}, {BattleLine::MiddleLine, {}}, {BattleLine::BackLine, {}}};
  }

  // Set-up
  void SetUp(std::shared_ptr<RPGBattleInput> input, std::string input_str);
  void InitBattleInfo();
  RPGBattleCard* MakeCard(const RPGBattleDataStruct& data, bool is_player, bool attribute_factor_active);
  void InitLeftCards();
  void InitRightCards();
  void LoadCharacter();
  void InitBattleData();

  static std::unique_ptr<LogicBattleManager> MakeHidden(std::shared_ptr<RPGBattleInput> input);
  void PlayToEnd(const FrameCallback& after_frame);

  // A frame
  void UpdateBuff();
  void EndEndlessBattle();
  void EndGivenUpBattle();

  // A side without those who rest
  struct AwakeUnits {
    const CharacterList* side = nullptr;  // null: to be found out anew
    CharacterList units;
  };
  void ForgetAwake();

  // Units that come late
  void KeepLatecomersFew(const LogicCharacter* latest, const LogicCharacter* source_character);

  // The start of a wave
  bool TriggerStartEffects();
  void TriggerEffects(CharacterList characters, BSMEffectTriggerCondition trigger, BSMEffectDurationType duration_type,
                      bool force_trigger_twin_effect);
  void TriggerBeginEffects(LogicCharacter* character, const std::vector<RPGBattleSkill*>& skills,
                           std::optional<EnumBSMEffectFrom> from);

  // The end
  void StopBattle();
  void BringAllToRest();
  void ForceAllToRest();
  void RestAfterSkill(LogicCharacter* character, bool is_winner);
  static void PutToRest(LogicCharacter* character);
  void BattleEnd2();  // announces the result
  void WriteFile(std::string_view ending, std::string_view text, bool append) const;

  const std::unique_ptr<BattleView> m_view;
  BattleRules* m_rules;
  CharacterList m_noWave;  // before the set-up
  size_t m_newUnits = 0;   // in this frame
  mutable AwakeUnits m_awakeLeft, m_awakeRight;
  bool m_hasResting = false;
  int32_t m_wakings = 0;
  std::string m_reasonToGiveUp;
  int32_t m_unitsToRest = 0;
  int32_t m_most_battle_end_time_id = -1;
  bool waitResult = true;
};
