/*
 * Drives a battle frame by frame. The manager advances its frame count, steps each listed object
 * that is neither paused nor resting, and then applies the starts and ends queued meanwhile. An
 * object's step counts itself and tests its waits; the timer's step then also fires the delays
 * that are due. Waits and delays share one scheme: registering appends to a pending list,
 * cancelling sets a mark, and only the owner's next step changes the list that is walked.
 */
#include "cardbattle/sim/core/FrameScheduler.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "cardbattle/sim/battle/LogicBattleManager.h"

namespace {

template <class Entry>
void MoveToEnd(std::vector<Entry>& entries, std::vector<Entry>& added) {
  entries.insert(entries.end(), std::make_move_iterator(added.begin()), std::make_move_iterator(added.end()));
  // Moving leaves emptied entries behind, which would otherwise join again with the next step.
  added.clear();
}

// Waits and delays go the same way: new ones join, marked ones leave, the others are tried newest first. What the
// callbacks register and cancel meanwhile touches only the pending list and the marks.
template <class Entry, class IsDue>
void RunDue(std::vector<Entry>& entries, std::vector<Entry>& added, IsDue isDue) {
  // Joining comes before erasing, so an entry cancelled while still pending is dropped without
  // ever being tested.
  MoveToEnd(entries, added);
  std::erase_if(entries, [](const Entry& entry) { return entry.to_remove; });
  for (size_t index = entries.size(); index-- > 0;) {
    Entry& entry = entries[index];
    // The mark is tested again because a newer entry's callback may have cancelled this one a
    // moment ago; its condition is then not evaluated either.
    if (entry.to_remove || !isDue(entry)) continue;
    if (entry.m_callback) entry.m_callback();
    entry.to_remove = true;
  }
}

template <class Entry, class IsMeant>
void MarkRemoved(std::vector<Entry>& entries, std::vector<Entry>& added, IsMeant isMeant) {
  // An entry registered since the owner's last step is still in the pending list, so both are
  // searched.
  for (std::vector<Entry>* list : {&entries, &added}) {
    for (Entry& entry : *list) {
      if (isMeant(entry)) entry.to_remove = true;
    }
  }
}

}  // namespace

void LogicFrameUpdateObject::FrameUpdate() {
  ++m_cur_frame;
  // Unlike the callback, the condition is called without a test for being empty, so it must be
  // set.
  RunDue(m_wait_list, m_to_add_wait_list, [](const LogicWaitData& wait) { return wait.wait_expression(); });
}

// Needs an object already held by a shared_ptr, so it cannot be called from a constructor.
void LogicFrameUpdateObject::StartFrameUpdate() {
  mLogicBattleManager->mLogicFrameUpdateMgr.AddObject(shared_from_this());
}

void LogicFrameUpdateObject::EndFrameUpdate() {
  mLogicBattleManager->mLogicFrameUpdateMgr.RemoveObject(shared_from_this());
}

void LogicFrameUpdateObject::Rest() {
  // Cancelled waits count until a step drops them, so resting right after RemoveWaitUntil leaves
  // the object awake.
  is_resting = m_wait_list.empty() && m_to_add_wait_list.empty();
}

int32_t LogicFrameUpdateObject::WaitUntil(std::function<bool()> expression, std::function<void()> callback) {
  // A resting object's step is not run, so the new condition would never be tested.
  is_resting = false;
  // Goes to the pending list because a callback may be running: growing m_wait_list would
  // invalidate the entry that RunDue holds.
  m_to_add_wait_list.push_back({++m_timer_id, std::move(callback), false, std::move(expression)});
  return m_timer_id;
}

void LogicFrameUpdateObject::RemoveWaitUntil(int32_t timer_id) {
  MarkRemoved(m_wait_list, m_to_add_wait_list,
              [timer_id](const LogicWaitData& wait) { return wait.m_timer_id == timer_id; });
}

void LogicFrameUpdateManager::AddObject(std::shared_ptr<LogicFrameUpdateObject> object) {
  m_to_add_obj_list.push_back(std::move(object));
}

void LogicFrameUpdateManager::RemoveObject(std::shared_ptr<LogicFrameUpdateObject> object) {
  m_to_delete_obj_list.push_back(std::move(object));
}

void LogicFrameUpdateManager::FrameUpdate() {
  // Queued starts and ends also stay queued while the battle is paused.
  if (is_paused) return;
  ++m_cur_frame;
  for (const auto& object : m_frame_update_obj_list) {
    if (object->is_paused) continue;
    if (object->is_resting) {
      // The count goes on so that delays counted on a resting object still fall due.
      ++object->m_cur_frame;
    } else {
      object->FrameUpdate();
    }
  }
  // Starts come before ends, so an object started and ended within one frame is gone after it. One
  // that ends and restarts moves to the back: A, B becomes A, B, A and then B, A.
  MoveToEnd(m_frame_update_obj_list, m_to_add_obj_list);
  // This list may be an object's last owner, and its destructor may end others.
  for (const auto& object : std::exchange(m_to_delete_obj_list, {})) {
    const auto place = std::find(m_frame_update_obj_list.begin(), m_frame_update_obj_list.end(), object);
    if (place != m_frame_update_obj_list.end()) m_frame_update_obj_list.erase(place);
  }
}

int32_t LogicFrameTimer::DelayFrame(int32_t frame, std::function<void()> callback,
                                    LogicFrameUpdateObject* frame_update_obj, bool can_not_delete) {
  // The delay shares ownership, so the object lives at least until the entry is dropped. With
  // can_not_delete no object is recorded, and RemoveObjectAllDelayFrame for that object passes the
  // delay over.
  auto counted = frame_update_obj && !can_not_delete ? frame_update_obj->shared_from_this() : nullptr;
  const int32_t now = GetCurrentFrameByFrameUpdateObject(counted.get());
  m_to_add_delay_frame_list.push_back({++m_timer_id, now, frame, std::move(callback), false, std::move(counted)});
  return m_timer_id;
}

void LogicFrameTimer::RemoveDelayFrame(int32_t timer_id) {
  MarkRemoved(m_delay_frame_list, m_to_add_delay_frame_list,
              [timer_id](const LogicDelayFrameData& delay) { return delay.m_timer_id == timer_id; });
}

// Null matches the delays that are counted on the battle's frames.
void LogicFrameTimer::RemoveObjectAllDelayFrame(const LogicFrameUpdateObject* object) {
  MarkRemoved(m_delay_frame_list, m_to_add_delay_frame_list,
              [object](const LogicDelayFrameData& delay) { return delay.frame_update_obj.get() == object; });
}

// The pointer leads into a list: do not keep it past the next DelayFrame or the timer's next step,
// which may move or drop the entry.
const LogicDelayFrameData* LogicFrameTimer::GetData(int32_t timer_id) const {
  for (const auto* list : {&m_delay_frame_list, &m_to_add_delay_frame_list}) {
    for (const LogicDelayFrameData& delay : *list) {
      if (delay.m_timer_id == timer_id) return &delay;
    }
  }
  return nullptr;
}

int32_t LogicFrameTimer::GetCurrentFrameByFrameUpdateObject(const LogicFrameUpdateObject* object) const {
  return object ? object->m_cur_frame : mLogicBattleManager->mLogicFrameUpdateMgr.m_cur_frame;
}

void LogicFrameTimer::FrameUpdate() {
  // Waits on the timer itself run first, so a delay of 0 registered by one of their callbacks
  // fires within this same step.
  LogicFrameUpdateObject::FrameUpdate();
  RunDue(m_delay_frame_list, m_to_add_delay_frame_list, [this](const LogicDelayFrameData& delay) {
    // A delay of 3 registered at count 10 is due once the count reads 13. The timer steps before
    // the object, so it sees the object's count from the frame before.
    return GetCurrentFrameByFrameUpdateObject(delay.frame_update_obj.get()) - delay.m_start_frame >=
           delay.m_delay_frame;
  });
}
