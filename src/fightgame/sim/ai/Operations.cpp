/*
 * Turns rows of the operation table into Operation values, and carries those out. Both steps go
 * through one table, kOperationKinds: ParseOperation reads the parameters by the letters in a
 * kind's row, and RunOperation calls the effect in the same row. An effect gets an OperationRun,
 * which lends it the hero, the AI and the stage. What it leaves in the run's completion goes back
 * to the caller, and tells when the next operation may start.
 */
#include "fightgame/sim/ai/Operations.h"

#include <algorithm>

#include "base/math/PortableMath.h"
#include "fightgame/sim/ai/CAiMasterPlayer.h"
#include "fightgame/sim/ai/CAiMonster.h"
#include "fightgame/sim/creatures/CMasterPlayer.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "fightgame/sim/stage/FightStage.h"
#include "framework/config/csv/StringCfgUtility.h"

namespace MavoGame {
namespace {

// An operation as it starts. It completes at once unless it says otherwise.
struct OperationRun {
  // The frame is an absolute one, not a duration: a wait worth 20 frames that starts in frame 100
  // completes in frame 120.
  void WaitFor(float seconds) { completion.frame = frameId + Engine::ToInteger(seconds / EGameFSP::clientFrameScTime); }
  void WalkTo(Engine::Vector2 point, bool sprint) {
    ai.SetForceMoveToPos({Engine::ToInteger(point.x), Engine::ToInteger(point.y)}, sprint);
    completion.onArrival = true;
  }

  // These references are good only while RunOperation is running, so a callback that fires later
  // must not capture the run.
  const Operation& with;
  CAiMasterPlayer& ai;
  CMasterPlayer& hero;
  FightStage& stage;
  int32_t frameId;
  Completion completion = {};
};

// The root spreads the points evenly over the ring's area.
void PatrolInCircle(OperationRun& run) {
  const float minDis = run.with.numbers[0], radius = run.with.numbers[1];
  FSPRandom& random = run.stage.Context().random;
  // With a radius of 16, a draw of 0.25 has the root 0.5 and gives a distance of 8; a draw of 1
  // gives the radius itself.
  const float distance = Portable::Root(random.Range(minDis / radius, 1.0f)) * radius;
  // The cast comes before the division, which would otherwise drop the fraction: 90 degrees are
  // 0.25 of a turn, or half of pi.
  const float radians =
      static_cast<float>(random.Range(run.with.integers[2], run.with.integers[3])) / 360 * 2 * Engine::kPi;
  const Engine::Vector2 dir{static_cast<float>(Portable::Cosine(radians)), static_cast<float>(Portable::Sine(radians))};
  run.WalkTo(run.ai.mAiPatrolOriginPos + dir * distance, false);
}

// The old direction is kept, since SetDir overwrites it. A turn from 0 to 180 degrees calls
// ChangeFollow, one of 90 does not.
void TurnHero(OperationRun& run) {
  const Vector2d before = run.hero.GetDir();
  run.hero.SetDir(CAlgo::DirOfAngle(run.with.integers[0]));
  if (CAlgo::AngleBetween(before, run.hero.GetDir()) > 150) run.stage.Players().ChangeFollow();
}

void AttractEnemies(OperationRun& run) {
  for (const auto& [uid, monster] : run.stage.Monsters().All()) {
    if (!monster->GetAiMonster()) continue;
    monster->GetAiMonster()->InitTarget();
    monster->GetAiMonster()->ToIdle();
  }
}

void SetAnimatorParameter(OperationRun& run) {
  const std::string& name = run.with.texts[0];
  const int32_t mode = run.with.integers[1];
  // Read from the text again, because integers[2] holds 1 also for a text that is no number. Mode
  // 1 then does nothing, instead of switching the parameter on.
  const std::optional<int32_t> value = Engine::ReadInt32(run.with.texts[2]);
  if (mode == 0) run.hero.TellView(&ThingView::SetTrigger, name);
  if (mode == 1 && value) run.hero.TellView(&ThingView::SetBool, name, *value == 1);
  if (mode == 2) Engine::Log::Error("未实现");
}

void OpenDoors(OperationRun& run) {
  constexpr int32_t kDoorSound = 400017;
  run.stage.Monsters().SetDoorOpen(run.with.integers[0]);
  run.stage.Tell(&StageView::PlaySound, kDoorSound, std::nullopt);
}

// The stage's timers run at double speed.
void WarnOfBoss(OperationRun& run) {
  run.stage.Tell(&StageView::ShowBossWarning, false);
  // 3 seconds give 6000 on these timers. The completion is left alone, so the queue does not wait
  // for the callback, which captures the stage because the run is gone by then.
  run.stage.Timers().RegisterEvent(2 * Engine::ToInteger(run.with.numbers[0] * 1000),
                                   [&stage = run.stage] { stage.Tell(&StageView::OnClickBossWarning); });
}

struct OperationKind {
  AIOperation kind;
  // A letter for each parameter: i integer, 1 integer that is 1 when it does not parse, f float, p point in the scene,
  // t text. Null for a kind that the table cannot have.
  const char* parameters;
  void (*effect)(OperationRun&);
};

// A kind needs a single row, since the search takes the first match. A row has at most four
// letters, as many as an Operation has places, and a letter's position is the index that the
// effect reads.
constexpr OperationKind kOperationKinds[] = {
    {AIOperation::Time, "f", [](OperationRun& run) { run.WaitFor(run.with.numbers[0]); }},
    {AIOperation::RandTime, "ff",
     [](OperationRun& run) {
       run.WaitFor(run.stage.Context().random.Range(run.with.numbers[0], run.with.numbers[1]));
     }},
    {AIOperation::MasterMove, "p1", [](OperationRun& run) { run.WalkTo(run.with.point, run.with.integers[1] == 1); }},
    {AIOperation::SetDir, "i", TurnHero},
    {AIOperation::SetPatrolOrigin, "p", [](OperationRun& run) { run.ai.mAiPatrolOriginPos = run.with.point; }},
    {AIOperation::MasterPatrol, "ffii", PatrolInCircle},
    {AIOperation::MasterPatrolReset, "", [](OperationRun& run) { run.WalkTo(run.ai.mAiPatrolOriginPos, false); }},
    {AIOperation::CameraPerspective, "i",
     [](OperationRun& run) { run.stage.Tell(&StageView::SetPerspective, run.with.integers[0] == 1); }},
    {AIOperation::ReplaceSkillAnim, "ii",
     [](OperationRun& run) {
       run.hero.TellView(&ThingView::ReplaceSkillAnimId, run.with.integers[0], run.with.integers[1]);
     }},
    {AIOperation::Energy, "i",
     [](OperationRun& run) { run.hero.AddPropNum(CREATURE_PROPID_ENERGY, run.with.integers[0]); }},
    {AIOperation::PausePlayerAI, "i",
     [](OperationRun& run) { run.stage.Players().PausePlayerAi(run.with.integers[0] == 1); }},
    {AIOperation::Pause, nullptr,
     [](OperationRun& run) {
       if (run.with.integers[0] != 0) run.ai.PauseWithFullEnergy();
     }},
    {AIOperation::Rescan, nullptr, [](OperationRun& run) { run.hero.ForgetAim(run.with.integers[0] != 0); }},
    {AIOperation::AttractEnemy, nullptr, AttractEnemies},
    {AIOperation::PlayAnim, "tit", SetAnimatorParameter},
    {AIOperation::OpenDoor, "i", OpenDoors},
    {AIOperation::ShowBossWaring, "f", WarnOfBoss},
    {AIOperation::TriggerWaitShot, "", [](OperationRun& run) { run.stage.Shots().SetWaitTrigger(false); }},
    {AIOperation::StartParallel, "", [](OperationRun&) {}}};

const OperationKind* FindOperationKind(AIOperation kind) {
  const auto found = std::ranges::find(kOperationKinds, kind, &OperationKind::kind);
  return found == std::end(kOperationKinds) ? nullptr : found;
}

bool ReadPoint(const std::string& text, Engine::Vector2& point) {
  try {
    const Engine::Vector3 inScene = StringCfgUtility::ParseVector3(text);
    // The height is dropped, and a scene unit is two map units: (3, 1, 5) becomes (6, 10).
    point = {inScene.x * 2, inScene.z * 2};
    return true;
  } catch (const Engine::FormatError&) {
    return false;
  }
}

// A text that is no point is read both as an integer and as a number, and the letter only decides
// which failure counts. For the second parameter of MasterMove, the text "abc" passes and gives 1,
// so the hero sprints.
bool ReadParameter(char type, size_t index, Operation& operation) {
  const std::string& text = operation.texts[index];
  if (type == 'p') return ReadPoint(text, operation.point);
  const std::optional<int32_t> integer = Engine::ReadInt32(text);
  const std::optional<float> number = Engine::ReadFloat(text);
  operation.integers[index] = integer.value_or(1);
  operation.numbers[index] = number.value_or(0);
  return (type != 'i' || integer) && (type != 'f' || number);
}

}  // namespace

std::optional<Operation> ParseOperation(AIOperation kind, const PlayerAIOperationCSV& row) {
  const OperationKind* known = FindOperationKind(kind);
  if (!known || !known->parameters) return std::nullopt;
  // The texts must be in place before the loop, which reads them from the operation. The row
  // number stays 0 here.
  Operation operation{.kind = kind, .texts = {row.Para1, row.Para2, row.Para3, row.Para4}};
  for (size_t index = 0; known->parameters[index] != '\0'; ++index) {
    if (!ReadParameter(known->parameters[index], index, operation)) return std::nullopt;
  }
  return operation;
}

Completion RunOperation(const Operation& operation, CAiMasterPlayer& ai, int32_t frameId) {
  OperationRun run{operation, ai, ai.Hero(), ai.Stage(), frameId};
  if (const OperationKind* known = FindOperationKind(operation.kind)) known->effect(run);
  return run.completion;
}

}  // namespace MavoGame
