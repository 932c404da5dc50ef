/*
 * Does the frame work of components that ride on effects: it draws lines between nodes, stretches
 * a laser from one node to another and hands a playback speed down to what lies below. The line
 * components collect their renderers beforehand and then only rewrite points. The laser keeps the
 * scales it had at creation and computes from them each time. Other nodes are held by Ref and
 * tested before use, since they can die first.
 */
#include "cardbattle/view/effects/EffectComponents.h"

#include <utility>

#include "engine/animation/Animation.h"
#include "engine/animation/Animator.h"
#include "engine/media/ParticleSystem.h"
#include "engine/render/EffectRenderers.h"
#include "engine/scene/Ref.h"
#include "engine/values/Vectors.h"

using Engine::Node;
using Engine::Vector3;

namespace {

std::vector<Engine::Ref<Engine::LineRenderer>> LinesBelow(const Node& node) {
  const auto lines = node.GetAllBelow<Engine::LineRenderer>(true);
  return {lines.begin(), lines.end()};
}

// The node's own count even while it is hidden.
template <class T>
std::vector<T*> OwnAndActiveBelow(const Node& node) {
  return node.IsActiveInHierarchy() ? node.GetAllBelow<T>() : node.GetAll<T>();
}

}  // namespace

void RPGBattleSkillEffectHook::OnStart() {
  m_lines = LinesBelow(GetNode());
}

// The target is read in each frame, because a pooled effect gets another one with each use.
void RPGBattleSkillEffectHook::OnFrame() {
  // The points are offsets along the world's axes, so a rotation inherited from a parent would
  // swing the lines away from the target.
  GetNode().SetRotation({});
  const auto* follow = GetNode().Get<RPGBattleFollowTarget>();
  if (!follow || !follow->TargetTrans) return;
  for (Engine::LineRenderer* line : m_lines) {
    if (!line || line->PointCount() < 2) continue;
    const Vector3 origin = line->GetNode().Position();
    // With the target at (5, 0, 0) and the line's node at (2, 0, 0), the first point is (3, 0, 0).
    line->SetPoint(0, follow->TargetTrans->Position() - origin);
    line->SetPoint(1, GetNode().Position() - origin);
  }
}

void LineRendererPositionUpdate::SetPositionTransList(std::vector<Engine::Ref<Node>> nodes) {
  m_nodes = std::move(nodes);
  m_lines = LinesBelow(GetNode());
  // The renderers get one point for each node, and OnFrame fills them at once, so no frame shows
  // points left from an earlier list.
  for (Engine::LineRenderer* line : m_lines) line->SetPointCount(static_cast<int32_t>(m_nodes.size()));
  OnFrame();
}

void LineRendererPositionUpdate::OnFrame() {
  for (Engine::LineRenderer* line : m_lines) {
    for (int32_t index = 0; line && index < line->PointCount() && index < std::ssize(m_nodes); ++index) {
      if (m_nodes[index]) line->SetPoint(index, m_nodes[index]->Position());
    }
  }
}

void ScaleableEffectUpdate::OnCreated() {
  m_scaleable = GetNode().GetBelow<SkillEffectScaleable>();
  if (!m_scaleable) return;
  Node& part = m_scaleable->GetNode();
  for (auto* system : part.GetAllBelow<Engine::ParticleSystem>()) {
    m_stretched.push_back({&system->GetNode(), system->GetNode().LocalScale()});
  }
  // Without particle systems the marked part itself is stretched.
  if (m_stretched.empty()) m_stretched.push_back({&part, part.LocalScale()});
}

void ScaleableEffectUpdate::DoUpdate() {
  if (!OriginTrans || !TargetTrans || !m_scaleable) return;
  const Vector3 origin = OriginTrans->Position(), target = TargetTrans->Position();
  // At a distance of 1800 and a BaseFactor of 900 the factor is 2. With only ScaleY set, a base
  // scale of (3, 3, 3) becomes (3, 6, 3); starting from the base scale keeps the stretch from
  // growing with each frame.
  const Vector3 factors = m_scaleable->ScaleBy(Vector3::Distance(origin, target) / m_scaleable->BaseFactor);
  for (const Stretched& part : m_stretched) {
    if (part.node) part.node->SetLocalScale(Vector3::Scale(part.baseScale, factors));
  }
  Node& laser = GetNode();
  laser.SetPosition(origin);
  laser.LookAt(target);
  // LookAt points the z axis at the target. Looking along the negative right axis with the same up
  // then brings the x axis there instead.
  laser.SetRotation(Engine::Quaternion::LookRotation(-laser.Right(), laser.Up()));
}

void FightHelper::ChangeAllSpeed(Node& tr, float nSpeed) {
  for (auto* animation : OwnAndActiveBelow<Engine::Animation>(tr)) {
    for (const auto& state : animation->States()) state->speed = nSpeed;
  }
  for (auto* system : OwnAndActiveBelow<Engine::ParticleSystem>(tr)) system->playbackSpeed = nSpeed;
  for (auto* animator : OwnAndActiveBelow<Engine::Animator>(tr)) animator->speed = nSpeed;
}

void RPGTimeManager::OnFrame() {
  // The speed is shared by all instances, and each one passes it down only in the frame where it
  // sees a change.
  if (std::exchange(m_last_speed, speed) != speed) FightHelper::ChangeAllSpeed(GetNode(), speed);
}
