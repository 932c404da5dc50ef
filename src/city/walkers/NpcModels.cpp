/*
 * Turns a walker's state and heading into what the player sees, either as sprite clips or as a 3D
 * model. The walker reports state changes and points to face; each model stores what it needs and
 * brings its display up to date through Refresh. Refresh also runs on creation and on enabling, so
 * a state set while the display was missing or off isn't lost. A figure without a sprite or
 * animator is tolerated.
 */
#include "city/walkers/NpcModels.h"

#include "city/Sectors.h"
#include "core/scene/ComponentSearch.h"
#include "core/scene/NodeSearch.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Node.h"
#include "engine/values/Numbers.h"
#include "ui/widgets/effects/MVSpriteAnimation.h"

using Engine::Vector3;

namespace {

constexpr float kWalkerSpriteSpeed = 1.8f;
// Indexed by SectorOf. The size is the clip's number and a minus sign asks for mirroring: sector 4
// gives -4, which plays "walk_4" turned by 180 degrees.
constexpr int32_t kSpriteDirectionOfSector[] = {2, 3, 4, 5, -4, -3, -2, 1};

std::string WalkerClipName(WalkState state, int32_t direction) {
  const std::string number = Engine::ToText(std::abs(direction));
  switch (state) {
    case WalkState::Idle:
      return "idle_" + number;
    case WalkState::Walk:
    case WalkState::Run:
    case WalkState::ProduceReturn:
      return "walk_" + number;
    case WalkState::Collect:
      return "collect_" + number;
    case WalkState::CutDown:
      return "cut_down_" + number;
    case WalkState::Explore:
      return "explore_" + number;
    default:
      return "idle_0";
  }
}

}  // namespace

// A figure without a parent already lives in world space.
Vector3 City::WorldPointBeside(const Engine::Node& figure, Vector3 point) {
  return figure.Parent() ? figure.Parent()->ToWorld(point) : point;
}

void NpcSpriteAnimation::OnCreated() {
  m_sprite_animation = GetOneWidget<MVSpriteAnimation>(&GetNode());
  if (m_sprite_animation) m_sprite_animation->SetSpeed(kWalkerSpriteSpeed);
  pos_root = GetTrans(&GetNode(), "position_root");
  Refresh();
}

void NpcSpriteAnimation::OnStateChanged(WalkState state) {
  m_state = state;
  Refresh();
}

void NpcSpriteAnimation::CheckDirection(Vector3 target) {
  const Vector3 way = target - GetNode().LocalPosition();
  m_direction = kSpriteDirectionOfSector[City::SectorOf({way.x, way.z})];
  Refresh();
  Mirror();
}

void NpcSpriteAnimation::Refresh() {
  if (!m_sprite_animation) return;
  const std::string clip = WalkerClipName(m_state, m_direction);
  // Playing only a changed clip keeps a repeated refresh from starting the running one over.
  if (m_sprite_animation->GetPlayingAnimation() != clip) m_sprite_animation->Play(clip);
  m_sprite_animation->SetEnabled(true);
  Mirror();
}

void NpcSpriteAnimation::Mirror() {
  if (pos_root) pos_root->SetLocalEuler({0, m_direction > 0 ? 0.0f : 180.0f, 0});
}

void Npc3D::OnCreated() {
  m_animator = GetOneWidget<Engine::Animator>(&GetNode());
  Refresh();
}

void Npc3D::OnStateChanged(WalkState state) {
  m_state = state;
  Refresh();
}

void Npc3D::CheckDirection(Vector3 target) {
  // LookAt wants a world point, while the target comes in the parent's space.
  GetNode().LookAt(City::WorldPointBeside(GetNode(), target));
}

void Npc3D::SetAnimationSpeed(float speed) {
  m_speed = speed;
  if (m_animator) m_animator->speed = 1;
}

void Npc3D::Refresh() {
  if (!m_animator) return;
  m_animator->SetInt("state", static_cast<int32_t>(m_state));
  m_animator->speed = 1;
}
