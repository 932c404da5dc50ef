/*
 * Lets an effect be placed, moved and hidden whether or not its object has loaded. Parent, layer
 * and visibility are noted in m_entityInfo and also applied to an object that is there, while work
 * that needs the object waits in m_loadFinishCallBack until OnInited runs it. Moves and paths
 * share one tween slot, and turns have their own. AddToPool leaves the entity fit for another use,
 * whereas Destroy marks it dead for good.
 */
#include "cardbattle/view/effects/CardBattleEntity.h"

#include <algorithm>
#include <utility>

#include "cardbattle/view/WatchedBattle.h"
#include "engine/media/ParticleSystem.h"
#include "engine/motion/Tween.h"
#include "ui/root/paths/Layers.h"

using Engine::Vector3;

void CardBattleEntity::AddLoadCallBack(LoadCallback call_back) {
  if (!CardView::Battle()) return;
  if (IsInited()) return call_back(*this);
  m_loadFinishCallBack.push_back(std::move(call_back));
}

void CardBattleEntity::AddToPool() {
  KillTween();
  m_loadFinishCallBack.clear();
  SetShow(false);
}

bool CardBattleEntity::IsDestroyed() const {
  // An object that has not loaded yet is empty too; WasSet tells it from one that was there and
  // died.
  return m_dead || (m_object.WasSet() && !m_object);
}

void CardBattleEntity::KillTween() {
  m_moveTween.Kill();
  m_rotTween.Kill();
}

Engine::TweenHandle CardBattleEntity::DoMove(Vector3 target_pos, float time, Done complete_callback, bool snapping) {
  // The tween reads and writes through GetPos and SetPos, not through the object, so it need not
  // wait for the load as DoPath does.
  const Engine::TweenHandle tween = Engine::Tweens::To<Vector3>(
      [this] { return GetPos(); }, [this](Vector3 position) { SetPos(position); }, target_pos, time, snapping);
  m_moveTween.Replace(tween->SetTarget(this)->OnComplete(std::move(complete_callback)));
  return tween;
}

void CardBattleEntity::DoPath(Engine::Path path, float duration, std::function<void(Engine::Tween&)> do_path_callback) {
  path.resolution = std::max(path.resolution, 1);
  AddLoadCallBack([this, path, duration, do_path_callback](CardBattleEntity&) {
    // The path moves the object itself, so each step copies position and rotation back into
    // m_entityInfo, which would otherwise keep the values from before the flight. A move that is
    // running goes on until the load, when this tween replaces it.
    const Engine::TweenHandle tween = Engine::Tweens::MoveAlong(m_object, path, duration)->OnStep([this] {
      m_entityInfo->m_vPos = GetPos();
      m_entityInfo->m_vRotate = GetRotateQua().Euler();
    });
    m_moveTween.Replace(tween);
    if (do_path_callback) do_path_callback(*tween);
  });
}

void CardBattleEntity::DoRotate(Vector3 endValue, float duration, Done complete_callback, Engine::RotateMode mode) {
  const Engine::TweenHandle tween = Engine::Tweens::Turn(
      [this] { return GetRotate(); }, [this](Vector3 degrees) { SetDirection(degrees); }, endValue, duration, mode);
  m_rotTween.Replace(tween->SetTarget(this)->OnComplete(std::move(complete_callback)));
}

void CardBattleEntity::UpdateBaseInfo(MavoGame::Resource& res) {
  NewEntity::UpdateBaseInfo(res);
  if (!m_object || !m_particleSystems.empty()) return;
  for (auto* system : m_object->GetAllBelow<Engine::ParticleSystem>(!m_object->IsActiveInHierarchy())) {
    m_particleSystems.emplace_back(system);
  }
}

void CardBattleEntity::OnInited() {
  if (CardView::Battle()) NewEntity::OnInited();
  // The list is emptied before the loop, so a callback can add another without disturbing it.
  // Battle and object are tested before each one, because an earlier callback may have ended
  // either.
  for (const LoadCallback& callback : std::exchange(m_loadFinishCallBack, {})) {
    if (CardView::Battle() && m_object) callback(*this);
  }
}

void CardBattleEntity::Destroy(bool /*resCache*/) {
  // The flag is set before the cleanup, so a second call returns here.
  if (std::exchange(m_dead, true)) return;
  KillTween();
  m_loadFinishCallBack.clear();
  m_particleSystems.clear();
  NewEntity::Destroy(true);
}

void CardBattleEntity::SetShow(bool bActive, bool /*bStop*/) {
  m_entityInfo->m_active = bActive;
  SetActiveSelf(m_object, bActive);
}

void CardBattleEntity::SetParent(Engine::Node* parent, bool bResetAngle) {
  if (!parent) return;
  m_entityInfo->m_parent = parent;
  if (!m_object) return;
  m_object->SetParent(parent);
  m_object->SetLocalScale({1, 1, 1});
  if (bResetAngle) m_object->SetLocalRotation({});
}

void CardBattleEntity::SetLayer(int32_t layer) {
  m_entityInfo->m_ilayer = layer;
  if (m_object) UiRoot::SetLayerForSystem(*m_object, layer);
}
