#pragma once

#include <string>

#include "cardbattle/sim/BattleView.h"
#include "cardbattle/sim/core/FrameScheduler.h"

enum class EnumLogicMovePathType : int32_t { Linear = 0, CatmullRom = 1, Parabola = 2 };

// Moves a position along a path over a number of its own frames: that of a unit, a bullet or an effect of a cast. Its
// view object follows, if there is one.
//
// The path takes the curve through its points for CatmullRom and Parabola alike; a parabola's height is for the view.
class LogicMoveObject : public LogicFrameUpdateObject {
 public:
  LogicMoveObject(const Vector3Fix& start_pos, LogicBattleManager* manager);
  // One that steps from now on and leaves the schedule when its move is complete.
  static std::shared_ptr<LogicMoveObject> StartOneShot(const Vector3Fix& start_pos, LogicBattleManager* manager);

  // Starts from where the mover stands. Move forgets all callbacks, ShowMove none. A move that was under way is lost.
  LogicMoveObject* Move(std::vector<Vector3Fix> path_list, fp duration,
                        EnumLogicMovePathType path_type = EnumLogicMovePathType::Linear);
  LogicMoveObject* Move(const Vector3Fix& end_pos, fp duration,
                        EnumLogicMovePathType path_type = EnumLogicMovePathType::Linear);
  LogicMoveObject* ShowMove(std::vector<Vector3Fix> path_list, fp duration, EnumLogicMovePathType path_type);
  LogicMoveObject* ShowMove(const Vector3Fix& end_pos, fp duration, EnumLogicMovePathType path_type);
  LogicMoveObject* SetDelay(fp delay);
  LogicMoveObject* SetParabolaHeight(fp height);

  LogicMoveObject* OnStart(std::function<void()> callback);   // at the first moving step
  LogicMoveObject* OnStep(std::function<void()> callback);    // after each one
  LogicMoveObject* OnUpdate(std::function<void()> callback);  // after each one, with something that shows it
  LogicMoveObject* OnWaypointChange(std::function<void(int32_t)> callback);
  LogicMoveObject* OnComplete(std::function<void()> callback);
  LogicMoveObject* OnKill(std::function<void()> callback);  // by StopMove
  LogicMoveObject* OnLost(std::function<void()> callback);  // by StopMove, or by a new Move before the end

  void StopMove();
  void SetPosition(const Vector3Fix& pos);
  const Vector3Fix& GetPosition() const { return m_pos; }
  bool IsMoving() const { return !m_is_compeleted; }
  fp ParabolaHeight() const { return m_parabola_height; }

  void FrameUpdate() override;

  LogicCharacter* m_logic_character = nullptr;  // whose mover it is
  Shown mEntity;
  std::string name;
  bool NeedUpdateTarget = true;  // set with the position; the reader clears it

 private:
  void ForgetCallbacks();
  void Reset();
  void InitMovePointInfo();
  Vector3Fix EvalatePosition(int32_t frame);
  // The segment whose frames hold this one, and how far along it is; -1 when none does.
  int32_t FindSegment(int32_t frame, fp& t) const;
  Vector3Fix GetCatmullRomPoint(fp t) const;
  void Complete();

  std::function<void()> m_on_start, m_onStep, m_on_update, m_on_complete, m_on_kill, m_onLost;
  std::function<void(int32_t)> m_on_way_point_change;
  Vector3Fix m_pos;
  int32_t m_start_frame = -1;
  int32_t m_end_frame = -1;
  int32_t m_way_point = -1;  // where the current segment starts; -1 before the first moving step
  int32_t m_frame_count = 0;
  EnumLogicMovePathType m_path_type{};
  std::vector<Vector3Fix> m_path_list;  // the start first
  bool m_is_compeleted = true;
  fp m_parabola_height;
  std::vector<int32_t> m_points_frame;  // when the mover passes each point
  bool m_is_compeleted_destroy = false;
};
