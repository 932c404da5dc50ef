/*
 * Reads a stage's scripted operations and plays them back when events start them. ParseAICfg sorts
 * the rows by event into a serial list and groups, Start copies an event's script into queues, and
 * Update runs at most one operation per queue in a call. An anchor ties a group to the serial row
 * before it; a negative one means that no such row came first, so the group begins with the event.
 */
#include "fightgame/sim/ai/MasterAIOperation.h"

#include "engine/device/ContentMistakes.h"
#include "engine/values/Format.h"
#include "fightgame/sim/ai/CAiMasterPlayer.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {

std::optional<Vector2d> MasterAIOperation::ParseAICfg(int32_t stageId) {
  constexpr int32_t kLocalPlayer = 1;
  m_scripts.Clear();
  const auto* byPlayer = m_ai.Stage().Tables().operations.m_Data.Find(stageId);
  std::optional<Vector2d> startPoint;
  std::optional<int32_t> eventBefore;
  int32_t rowNumber = 0, anchor = 0;
  for (const PlayerAIOperationCSV* row : StageTables::Rows(byPlayer ? byPlayer->Find(kLocalPlayer) : nullptr)) {
    ++rowNumber;
    // A new event starts a new anchor. If rows 2 to 4 belong to event 5 and only row 3 is queued,
    // row 2 goes to group -2, row 3 to the serial list and row 4 to group 3.
    if (std::exchange(eventBefore, row->ListenEventId) != row->ListenEventId) anchor = -rowNumber;
    // Skipped before parsing, so a second start point can't end the reading, though it has taken a
    // row number.
    if (row->ListenEventId == 0 && startPoint) continue;
    // A row without an event holds the start point, written like a patrol origin.
    const auto kind =
        row->ListenEventId == 0 ? AIOperation::SetPatrolOrigin : static_cast<AIOperation>(row->OperationType);
    std::optional<Operation> operation = ParseOperation(kind, *row);
    if (!operation) {
      Engine::ReportMistake(Engine::Format("PlayerAIOperationCSV类型为是实现{0}", row->OperationType));
      Engine::WarnOfMistake(
          Engine::Format("CsvPlayerAIOperationCfg: row {0} of stage {1} can't be read, and no row after it is used.",
                         rowNumber, stageId));
      break;
    }
    operation->rowNumber = rowNumber;
    if (row->ListenEventId == 0) {
      startPoint = Vector2d(operation->point);
    } else if (row->IsQueue || kind == AIOperation::StartParallel) {
      m_scripts[row->ListenEventId].serial.push_back(*operation);
      anchor = rowNumber;
    } else {
      m_scripts[row->ListenEventId].groups[anchor].push_back(*operation);
    }
  }
  return startPoint;
}

void MasterAIOperation::Start(int32_t eventId) {
  const Script* script = m_scripts.Find(eventId);
  if (!script) return;
  SendQueueSerialOperation(script->serial);
  for (const auto& [anchor, operations] : script->groups) {
    if (anchor < 0) {
      StartGroup(anchor, operations);
    } else {
      ForceParallelQueueWaitOperation.Set(anchor, operations);
    }
  }
}

void MasterAIOperation::SendQueueSerialOperation(const std::vector<Operation>& operations) {
  m_serial.operations.insert(m_serial.operations.end(), operations.begin(), operations.end());
}

void MasterAIOperation::StartGroup(int32_t anchor, const std::vector<Operation>& operations) {
  Queue& group = m_groups[anchor];
  group.operations.insert(group.operations.end(), operations.begin(), operations.end());
  // This is a pointer into `m_groups`, whose entry has to keep its address while the group runs.
  m_runningGroups.Set(anchor, &group);
}

void MasterAIOperation::Update(int32_t frameId) {
  // The serial queue goes first, so a group that it starts can run its first operation in the same
  // call.
  QueueUpdate(frameId);
  ParallelQueueUpdate(frameId);
}

bool MasterAIOperation::IsReady(const Queue& queue, int32_t frameId) const {
  return !queue.operations.empty() && frameId >= queue.last.frame && !(queue.last.onArrival && m_ai.HasForcedMove());
}

void MasterAIOperation::RunNext(Queue& queue, int32_t frameId, bool isSerial) {
  const Operation operation = std::move(queue.operations.front());
  queue.operations.pop_front();
  if (operation.kind == AIOperation::StartParallel) return;
  queue.last = RunOperation(operation, m_ai, frameId);
  // Groups wait for a frame but not for the end of a forced move.
  if (!isSerial) queue.last.onArrival = false;
}

void MasterAIOperation::QueueUpdate(int32_t frameId) {
  if (!IsReady(m_serial, frameId)) return;
  const Operation& next = m_serial.operations.front();
  // `next` refers to the front of the queue, so it is read before RunNext removes it.
  if (const auto* group = ForceParallelQueueWaitOperation.Find(next.rowNumber)) StartGroup(next.rowNumber, *group);
  // Clears the wait that an earlier run of this group may have left.
  if (next.kind == AIOperation::StartParallel) m_groups[next.rowNumber].last = {};
  RunNext(m_serial, frameId, true);
  // So the last operation of a script holds up nothing that a later event adds.
  if (m_serial.operations.empty()) m_serial.last = {};
}

void MasterAIOperation::ParallelQueueUpdate(int32_t frameId) {
  for (const auto& [anchor, group] : m_runningGroups) {
    if (IsReady(*group, frameId)) RunNext(*group, frameId, false);
  }
  // Finished groups leave in a second pass, after the ready ones have run; `m_groups` keeps their
  // entry and its last wait.
  for (const auto& [anchor, group] : m_runningGroups) {
    if (group->operations.empty()) m_runningGroups.Remove(int32_t{anchor});
  }
}

void MasterAIOperation::AddTo(Hash& hash) const {
  const auto addQueue = [&hash](const Queue& queue) {
    hash.Add(queue.last.frame, queue.last.onArrival);
    for (const Operation& operation : queue.operations) hash.Add(operation.rowNumber);
  };
  addQueue(m_serial);
  for (const auto& [anchor, group] : m_groups) addQueue(group);
}

}  // namespace MavoGame
