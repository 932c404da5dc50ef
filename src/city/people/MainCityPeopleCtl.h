#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"

namespace Engine {
class Animator;
}
class PathFinder;

// One person on a path graph, in the x-y plane of its parent. It appears, then walks, idles and gestures by chance, and
// each of these is a round. When its rounds are used up it heads for an open building, disappears there, hides far
// below the scene, disables itself and tells its end listener.
//
// Its animator has the states "Show", "Disappear" and "Feedback", and "Walk_", "Idle_" and "Sign_" with 1 to 5.
class MainCityPeopleCtl final : public Engine::Component {
 public:
  // What a person does: walking, standing, waving by itself, or answering a tap.
  enum class WalkState : int32_t { Walk = 1, Idle, SignAction, ClickAction };
  using EndListener = Engine::Callback<void(int32_t sceneId, MainCityPeopleCtl* person)>;

  static constexpr Engine::Vector3 kHiddenPosition{0, -50000, 0};

  // The area of the city.
  int32_t scene_id = 0;
  // The paths on which the person walks.
  std::shared_ptr<PathFinder> pathFinder;
  int32_t last_path_start_point_idx = 0, path_end_point_idx = 0;  // of the path that it is on
  // The sound of a tap on the person.
  std::string sound_name;

  float speed = 1;  // 1 is 50 units a second
  // How many seconds a round of walking takes, and how many seconds a round of standing takes.
  float walk_time_limit = 10, stay_time = 4;
  float stay_time_after_sign_action = 2;  // only kept for the scripts
  // How many rounds the person makes before it leaves.
  int32_t round = 4;
  int32_t sign_action_count = 1;  // gestures in a row

  // The node of the model.
  Engine::Node* modelTrans() const { return m_model_trans; }
  void SetModelTrans(Engine::Node* model);
  // The points of the path that it is on.
  std::vector<Engine::Vector3> navPointList() const { return m_nav_point_list; }
  void SetNavPointList(std::vector<Engine::Vector3> points);  // fewer than two only rewind the old list
  // Called with the area and the person when that has left.
  void SetEndListener(EndListener listener) { m_callback = std::move(listener); }

  // Puts the person on a point of navPointList, whose index begins at 0, and sends it on to the next one.
  void Relocate(int32_t pointIndex);
  void Walk();       // begins to appear
  void Terminate();  // begins to disappear
  // Lets the person answer a tap.
  void ClickAction();

  WalkState State() const { return m_state; }

  void OnFrame() override;

  static void Describe(Engine::TypeInfo<MainCityPeopleCtl>& type);

 private:
  bool HasPath() const { return m_model_trans && m_nav_point_list.size() >= 2; }
  void Play(std::string_view state);
  bool IsStillPlaying(std::string_view state) const;
  void CheckDirection(Engine::Vector3 target);
  void SetAnimation();

  void SetState(WalkState state, float seconds);
  void StartWalk();
  void BeginState(WalkState state);
  void BeginStateByChance();
  void UpdateState();
  void UpdateWalk();

  void MoveToNextPoint(bool advances);
  void CheckNewPath();
  void Move();
  void StopMove();
  void BeginTerminate();

  Engine::Ref<Engine::Node> m_model_trans;
  Engine::Ref<Engine::Animator> m_model_animator;
  float m_sign_action_time_limit = 2, m_click_action_time_limit = 2;
  int m_sector = 7;  // of its facing (Sectors.h)
  EndListener m_callback;

  bool is_showing = false, is_disappearing = false;
  WalkState m_state = WalkState::Idle;
  float current_state_start_time = 0, current_state_limit_time = 0;
  int32_t current_round_count = 0, current_sign_action_count = 0;
  bool m_has_in_real_walk = false;  // this walk state has started its move
  bool m_has_over_round = false;

  std::vector<Engine::Vector3> m_nav_point_list;
  int32_t m_from_nav_point_index = 0;
  Engine::Vector3 m_to_nav_point;
  bool find_build_path = false;  // the path ends at a building
  Engine::TweenHandle m_moving_tweener;
};
