#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

class LogicBattleManager;

// A condition that an object waits for.
struct LogicWaitData {
  int32_t m_timer_id;
  std::function<void()> m_callback;  // may be empty
  bool to_remove;                    // fired or cancelled; dropped with the owner's next step
  std::function<bool()> wait_expression;
};

// All that acts over time in a battle is one of these and takes one step in each frame: the timer, the skill player
// manager, units, skill players, movers, bullets.
//
// Make them with std::make_shared or in the battle's arena. The schedule shares an object while it is listed, so an
// object that ends itself in the middle of its step lives until the frame is over.
class LogicFrameUpdateObject : public std::enable_shared_from_this<LogicFrameUpdateObject> {
 public:
  explicit LogicFrameUpdateObject(LogicBattleManager* manager) : mLogicBattleManager(manager) {}
  virtual ~LogicFrameUpdateObject() = default;
  LogicFrameUpdateObject(const LogicFrameUpdateObject&) = delete;
  LogicFrameUpdateObject& operator=(const LogicFrameUpdateObject&) = delete;

  virtual void FrameUpdate();  // overrides call this first
  virtual void Pause() { is_paused = true; }
  virtual void Resume() { is_paused = false; }
  virtual void StartFrameUpdate();
  virtual void EndFrameUpdate();
  void Rest();  // for who has nothing to do in his steps; nothing while he waits for a condition

  // Tests the condition once with each of the object's own steps, from the next one on. The callback runs once.
  // The ids count from 1 for each object.
  int32_t WaitUntil(std::function<bool()> expression, std::function<void()> callback);
  void RemoveWaitUntil(int32_t timer_id);

  bool is_paused = false;   // no steps, so its waits and the delays counted on it stand still
  bool is_resting = false;  // its steps are only counted, until somebody clears this or it waits for a condition
  int32_t m_cur_frame = 0;  // steps taken
  LogicBattleManager* const mLogicBattleManager;

 private:
  int32_t m_timer_id = 0;
  std::vector<LogicWaitData> m_wait_list;
  std::vector<LogicWaitData> m_to_add_wait_list;
};

// Steps the started objects of one battle in the order of their start.
// What starts or ends during a frame joins or leaves at the end of that frame, so the list never changes under the
// walk.
class LogicFrameUpdateManager {
 public:
  void FrameUpdate();
  void AddObject(std::shared_ptr<LogicFrameUpdateObject> object);     // one added twice is stepped twice
  void RemoveObject(std::shared_ptr<LogicFrameUpdateObject> object);  // its first entry
  void Pause() { is_paused = true; }
  void Resume() { is_paused = false; }

  bool is_paused = false;
  int32_t m_cur_frame = 0;  // the battle's frame

 private:
  std::vector<std::shared_ptr<LogicFrameUpdateObject>> m_frame_update_obj_list;
  std::vector<std::shared_ptr<LogicFrameUpdateObject>> m_to_add_obj_list;
  std::vector<std::shared_ptr<LogicFrameUpdateObject>> m_to_delete_obj_list;
};

struct LogicDelayFrameData {
  int32_t m_timer_id;
  int32_t m_start_frame;
  int32_t m_delay_frame;
  std::function<void()> m_callback;                          // may be empty
  bool to_remove;                                            // fired or cancelled; dropped with the timer's next step
  std::shared_ptr<LogicFrameUpdateObject> frame_update_obj;  // whose steps are counted; none: the battle's frames
};

// Runs callbacks some frames later, those due together newest first.
// It is the first object of the battle's schedule: what falls due acts before anybody steps in that frame.
class LogicFrameTimer : public LogicFrameUpdateObject {
 public:
  using LogicFrameUpdateObject::LogicFrameUpdateObject;

  // Counts the object's own steps, or the battle's frames when there is none. A delay that cannot be deleted outlives
  // its object, and so counts the battle's frames as well. The ids count from 1 over the whole battle.
  int32_t DelayFrame(int32_t frame, std::function<void()> callback, LogicFrameUpdateObject* frame_update_obj = nullptr,
                     bool can_not_delete = false);
  void RemoveDelayFrame(int32_t timer_id);
  void RemoveObjectAllDelayFrame(const LogicFrameUpdateObject* object);
  // Fired and cancelled ones are found until they are dropped.
  const LogicDelayFrameData* GetData(int32_t timer_id) const;

  void FrameUpdate() override;

 private:
  int32_t GetCurrentFrameByFrameUpdateObject(const LogicFrameUpdateObject* object) const;

  int32_t m_timer_id = 0;
  std::vector<LogicDelayFrameData> m_delay_frame_list;
  std::vector<LogicDelayFrameData> m_to_add_delay_frame_list;
};
