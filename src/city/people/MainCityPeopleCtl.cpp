/*
 * Drives one walking person as a state machine that OnFrame advances. A person appears, then
 * alternates between walking, idling and gesturing, each for a limited time, while a tween carries
 * the model from one navigation point to the next. At the end of a path the PathFinder supplies
 * another. Once the rounds are used up, the person only walks and asks for a path to a building;
 * after that path it disappears, is reset and is handed to the callback.
 */
#include "city/people/MainCityPeopleCtl.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "assets/audio/SoundManager.h"
#include "city/Sectors.h"
#include "city/people/MainCityPeopleManager.h"
#include "city/people/PathFinder.h"
#include "engine/animation/AnimationClip.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/device/Clock.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Node.h"
#include "engine/values/Numbers.h"
#include "ui/facade/scene/Sorting.h"

using Engine::Vector3;

namespace {

constexpr float kPersonUnitsPerSecond = 50;
constexpr float CHANGE_NAV_POINT_THRESHOLD = 1;
constexpr float kEndlessWalkSeconds = 2147483648.0f;
constexpr float kPlayedEnough = 0.95f;

// The three sectors to the left mirror those to the right.
struct PersonFacing {
  char clip;
  float turn;
};
// Indexed by sector. Sector 6, for example, plays clip 3 turned by 180 degrees.
constexpr PersonFacing kPersonFacings[] = {{'1', 0}, {'2', 0},   {'3', 0},   {'4', 0},
                                           {'5', 0}, {'4', 180}, {'3', 180}, {'2', 180}};

// The length of the first clip whose name contains the text, or 2 seconds when there is no
// animator, controller or match.
float GestureSeconds(const Engine::Animator* animator, std::string_view partOfName) {
  if (animator && animator->Controller()) {
    for (const Engine::AnimationClip* clip : animator->Controller()->Clips()) {
      if (clip->DisplayName().find(partOfName) != std::string_view::npos) return clip->length;
    }
  }
  return 2;
}

}  // namespace

void MainCityPeopleCtl::SetModelTrans(Engine::Node* model) {
  m_model_trans = model;
  m_model_animator = model ? model->GetBelow<Engine::Animator>(true) : nullptr;
  m_sign_action_time_limit = GestureSeconds(m_model_animator, "Sign");
  m_click_action_time_limit = GestureSeconds(m_model_animator, "Feedback");
}

void MainCityPeopleCtl::SetNavPointList(std::vector<Vector3> points) {
  // A segment needs two points. A shorter list is dropped, and the person starts again on the path
  // it has.
  if (points.size() < 2) {
    m_from_nav_point_index = 0;
  } else {
    m_nav_point_list = std::move(points);
  }
}

void MainCityPeopleCtl::Relocate(int32_t pointIndex) {
  const bool isPoint = pointIndex >= 0 && pointIndex < std::ssize(m_nav_point_list);
  if (isPoint && m_model_trans) m_model_trans->SetLocalPosition(m_nav_point_list[pointIndex]);
  // A negative index counts as 0. One at or past the last point makes MoveToNextPoint look for a
  // new path.
  m_from_nav_point_index = std::max(pointIndex, 0);
  StopMove();
  m_has_in_real_walk = false;  // the next frame of a walk starts the move from here
  MoveToNextPoint(false);
}

void MainCityPeopleCtl::Walk() {
  is_showing = true;
  Play("Show");
}

void MainCityPeopleCtl::Terminate() {
  // A second call must not restart the animation that is already playing.
  if (std::exchange(is_disappearing, true)) return;
  is_showing = false;
  Play("Disappear");
}

void MainCityPeopleCtl::ClickAction() {
  // Further taps during the reaction are ignored, so they neither replay the sound nor prolong it.
  if (m_state == WalkState::ClickAction) return;
  if (!sound_name.empty()) SoundManager::Play(sound_name, true);
  BeginState(WalkState::ClickAction);
}

void MainCityPeopleCtl::OnFrame() {
  // Without a path the person leaves. The second condition lets a departure that has begun run on
  // to its end.
  if (!HasPath() && !is_disappearing) return Terminate();
  if (is_showing) {
    if (IsStillPlaying("Show")) return;
    is_showing = false;
    StartWalk();
    Move();
  }
  if (is_disappearing) {
    if (IsStillPlaying("Disappear")) return;
    BeginTerminate();
    // The listener may have ended the person, or sent it out again.
    if (IsDestroyed() || is_showing || !HasPath()) return;
  }
  if (m_model_animator && m_model_animator->CurrentState().IsName("Empty")) SetAnimation();
  if (current_round_count >= round) m_has_over_round = true;
  UpdateState();
}

void MainCityPeopleCtl::Play(std::string_view state) {
  if (m_model_animator) m_model_animator->Play(state);
}

// False without an animator or in another state, so appearing and disappearing then finish at once
// instead of waiting forever.
bool MainCityPeopleCtl::IsStillPlaying(std::string_view state) const {
  if (!m_model_animator) return false;
  const Engine::AnimatorState current = m_model_animator->CurrentState();
  return current.IsName(state) && current.normalizedTime < kPlayedEnough;
}

void MainCityPeopleCtl::CheckDirection(Vector3 target) {
  m_sector = City::SectorOf(Engine::Vector2(target - m_model_trans->LocalPosition()));
  SetAnimation();
}

void MainCityPeopleCtl::SetAnimation() {
  const PersonFacing facing = kPersonFacings[m_sector];
  switch (m_state) {
    case WalkState::Walk:
      Play(std::string("Walk_") + facing.clip);
      break;
    case WalkState::Idle:
      Play(std::string("Idle_") + facing.clip);
      break;
    case WalkState::SignAction:
      Play(std::string("Sign_") + facing.clip);
      break;
    default:
      Play("Idle_0");
  }
  if (m_model_trans) m_model_trans->SetLocalEuler({0, facing.turn, 0});
  if (m_model_animator) m_model_animator->SetEnabled(true);
}

void MainCityPeopleCtl::SetState(WalkState state, float seconds) {
  current_state_start_time = Engine::Clock::Time();
  current_state_limit_time = seconds;
  // Makes the next walking frame start a new move, since UpdateState stops the tween in the other
  // states.
  m_has_in_real_walk = false;
  m_state = state;
  if (state == WalkState::ClickAction) {
    Play("Feedback");
  } else {
    SetAnimation();
  }
}

void MainCityPeopleCtl::StartWalk() {
  // After the last round no time limit interrupts the walk any more; it ends with the path to a
  // building.
  SetState(WalkState::Walk, m_has_over_round ? kEndlessWalkSeconds : walk_time_limit);
}

void MainCityPeopleCtl::BeginState(WalkState state) {
  // A tap isn't a round, so it returns before the count. Each repeated gesture is one: a
  // sign_action_count of 3 uses up three rounds.
  if (state == WalkState::ClickAction) return SetState(state, m_click_action_time_limit);
  ++current_round_count;
  if (state == WalkState::Walk) return StartWalk();
  SetState(state, state == WalkState::Idle ? stay_time : m_sign_action_time_limit);
}

void MainCityPeopleCtl::BeginStateByChance() {
  constexpr WalkState kChances[] = {WalkState::Idle, WalkState::Walk, WalkState::SignAction};
  BeginState(m_has_over_round ? WalkState::Walk : kChances[Engine::Random::Shared().Below(0, 3)]);
}

void MainCityPeopleCtl::UpdateState() {
  // Ends the tween of the walk before, which would otherwise keep sliding the model during a pause
  // or gesture.
  if (m_state != WalkState::Walk) StopMove();
  if (Engine::Clock::Time() - current_state_start_time < current_state_limit_time) {
    if (m_state == WalkState::Walk) UpdateWalk();
    return;
  }
  if (m_state == WalkState::ClickAction) return BeginState(WalkState::Walk);
  if (m_state == WalkState::SignAction) {
    // The gesture that has just ended is counted first, so a count of 3 plays it three times in a
    // row.
    if (++current_sign_action_count < sign_action_count) return BeginState(WalkState::SignAction);
    current_sign_action_count = 0;
  }
  BeginStateByChance();
}

void MainCityPeopleCtl::UpdateWalk() {
  if (!std::exchange(m_has_in_real_walk, true)) Move();
  if (!(Vector3::Distance(m_model_trans->LocalPosition(), m_to_nav_point) < CHANGE_NAV_POINT_THRESHOLD)) return;
  MoveToNextPoint(true);
  // MoveToNextPoint may have ended the walk; a new move would then replace nothing but the
  // farewell.
  if (!is_disappearing) Move();
}

void MainCityPeopleCtl::MoveToNextPoint(bool advances) {
  if (m_nav_point_list.size() < 2) return;
  if (advances) ++m_from_nav_point_index;
  // The index names the start of a segment, so with 4 points it runs from 0 to 2. At 3 the path is
  // finished, and CheckNewPath sets it back to 0. Its list has two points or more even when no new
  // path is found, so the next line stays in range.
  if (m_from_nav_point_index < 0 || m_from_nav_point_index >= std::ssize(m_nav_point_list) - 1) CheckNewPath();
  m_to_nav_point = m_nav_point_list[m_from_nav_point_index + 1];
}

void MainCityPeopleCtl::CheckNewPath() {
  m_from_nav_point_index = 0;
  // The path just finished led to a building, so the person has arrived.
  if (find_build_path || !pathFinder) return Terminate();

  PathFinder::Choice next = pathFinder->GetPathList({.person = Id(),
                                                     .from = path_end_point_idx,
                                                     .avoided = last_path_start_point_idx,
                                                     .seeksBuilding = m_has_over_round,
                                                     .mayCrossTrain = MainCityPeopleManager::s_can_cross_train},
                                                    Engine::Random::Shared());
  find_build_path = next.leadsToBuilding;
  // The old end becomes the start to be avoided next time. After a path to 7, a choice that ends
  // at 9 leaves 7 as the start and 9 as the end, so the next request goes from 9 and avoids 7.
  last_path_start_point_idx = std::exchange(path_end_point_idx, next.endPoint);
  if (next.points.size() < 2) return Terminate();
  m_nav_point_list = std::move(next.points);
}

void MainCityPeopleCtl::Move() {
  StopMove();
  Engine::Node* model = m_model_trans;
  if (!model) return;
  // At speed 1 a distance of 100 takes 2 seconds. A speed of zero gives no finite time; the person
  // then only turns toward the point.
  const float seconds = Vector3::Distance(model->LocalPosition(), m_to_nav_point) / speed / kPersonUnitsPerSecond;
  if (speed > 0 && std::isfinite(seconds)) {
    // Those lower on the screen stand in front.
    const auto sort = [model] { MVUI::SetSortOrder(model, -Engine::ToInteger(std::floor(model->LocalPosition().y))); };
    m_moving_tweener = Engine::Tweens::MoveLocalTo(model, m_to_nav_point, seconds);
    m_moving_tweener->SetEase(Engine::Ease::Linear)->OnStep({model, sort});
  }
  CheckDirection(m_to_nav_point);
}

void MainCityPeopleCtl::StopMove() {
  // The member is emptied first, so calling this without a running move does nothing.
  if (const Engine::TweenHandle move = std::exchange(m_moving_tweener, nullptr)) move->Kill();
}

// Returns the person to its initial state for another use, and gives up the path it occupied.
void MainCityPeopleCtl::BeginTerminate() {
  StopMove();
  m_has_over_round = is_showing = is_disappearing = find_build_path = false;
  m_state = WalkState::Idle;
  current_round_count = current_sign_action_count = 0;
  current_state_start_time = current_state_limit_time = 0;
  if (pathFinder) pathFinder->RemoveObjOccupyPath(Id());
  if (m_model_trans) m_model_trans->SetLocalPosition(kHiddenPosition);
  SetEnabled(false);
  // Has to stay last: the listener may destroy the person or send it out again, and a reset after
  // that would undo its work.
  m_callback(scene_id, this);
}
