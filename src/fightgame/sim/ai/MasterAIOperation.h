#pragma once

#include <deque>
#include <optional>
#include <vector>

#include "base/math/Hash.h"
#include "engine/values/Dictionary.h"
#include "fightgame/sim/ai/Operations.h"

namespace MavoGame {

// Runs the scripted operations of automatic play, which the operation table lists under the stage events that start
// them.
//
// There is one serial queue, in which an operation starts when the one before has completed, and any number of parallel
// groups, each a queue of its own. A group is anchored on its event and starts with it, or on the serial operation that
// stands before it in the table and starts with that. At most one operation starts in each queue in a frame.
class MasterAIOperation {
 public:
  explicit MasterAIOperation(CAiMasterPlayer& ai) : m_ai(ai) {}

  // Reads the stage's rows, and tells its start point when it has one. A bad row is logged and ends the reading.
  std::optional<Vector2d> ParseAICfg(int32_t stageId);
  void Start(int32_t eventId);
  void SendQueueSerialOperation(const std::vector<Operation>& operations);
  void Update(int32_t frameId);

  void AddTo(Hash& hash) const;

 private:
  // Anchors are row numbers: a serial operation's own, or the negative one of an event's first row.
  using Groups = Engine::Dictionary<int32_t, std::vector<Operation>>;
  struct Script {
    std::vector<Operation> serial;
    Groups groups;
  };
  struct Queue {
    std::deque<Operation> operations;
    Completion last;  // of the operation that started last
  };

  bool IsReady(const Queue& queue, int32_t frameId) const;
  void RunNext(Queue& queue, int32_t frameId, bool isSerial);
  void StartGroup(int32_t anchor, const std::vector<Operation>& operations);
  void QueueUpdate(int32_t frameId);
  void ParallelQueueUpdate(int32_t frameId);

  CAiMasterPlayer& m_ai;
  Engine::Dictionary<int32_t, Script> m_scripts;  // by event
  Queue m_serial;
  Groups ForceParallelQueueWaitOperation;
  Engine::Dictionary<int32_t, Queue> m_groups;          // an empty one keeps its last completion for its next run
  Engine::Dictionary<int32_t, Queue*> m_runningGroups;  // in the order in which they run
};

}  // namespace MavoGame
