/*
 * Drives an entity's animator and finds out when the animations it started have ended.
 * PlayAnimatorBool and PlayAnimatorTrigger describe an action, and PlayAnimatorByPara sets the
 * parameter and, if there is an end event, keeps the action in the list of its layer. Update then
 * takes each kept action from ReadyEnter through InState to Finish by watching the animator's
 * state. UpdateBaseInfo must have found the animator and sized these lists before anything can
 * play. Bones looked up by name and the visibility of bound entities are handled here as well.
 */
#include "framework/runtime/entities/BoneEntity.h"

#include <algorithm>

#include "base/runtime/AnimatorHelper.h"
#include "base/runtime/GameMistakes.h"
#include "engine/animation/Animator.h"
#include "engine/device/ContentMistakes.h"

namespace MavoGame {
namespace {

// A parent comes before its children, so the start node has index 0, which GetBone relies on. An
// inactive child is left out with everything below it.
void CollectActiveNodes(Engine::Node& node, std::vector<Engine::Ref<Engine::Node>>& nodes) {
  nodes.emplace_back(&node);
  for (Engine::Node* child : node.Children()) {
    if (child->IsActive()) CollectActiveNodes(*child, nodes);
  }
}

}  // namespace

// ---- Life ----

void BoneEntity::UpdateBaseInfo(Resource& res) {
  NewEntity::UpdateBaseInfo(res);
  // The object's own animator is preferred to one further down, and one that is already cached is
  // kept.
  if (!cacheAnimator && m_object) cacheAnimator = m_object->Get<Engine::Animator>();
  if (!cacheAnimator && m_object) cacheAnimator = m_object->GetBelow<Engine::Animator>();
  if (!cacheAnimator) return Engine::ReportMistake("找不到的动作对象:" + std::to_string(m_entityInfo->m_resID));
  if (!cacheAnimator->Controller())
    return LogMistake("", "runtimeAnimatorController null:{0}", {m_entityInfo->m_resID});
  HasAnimatorBlendTree = cacheAnimator->HasParameter("forward");
  // One empty list for each layer. Actions that were still followed are dropped without their end
  // events.
  curAnimatorActionInfos.assign(cacheAnimator->LayerCount(), {});
  // Reached only with an animator that has a controller, so without one the entity is not made
  // valid here.
  isPlay = m_isValid = true;
}

void BoneEntity::Revive(int32_t handleId, EntityCallback initEnd, std::shared_ptr<EntityBaseInfo> baseInfo) {
  // Nothing of the last owner may go on: his effects, his animations, his pause.
  m_bindObject.clear();
  for (const Actions& actions : curAnimatorActionInfos) {
    // The actions are emptied but stay in the list as free slots. Their end events are dropped
    // uncalled.
    for (const std::shared_ptr<AnimActionInfo>& action : actions) *action = {};
  }
  // Lists that are not empty show that UpdateBaseInfo has set up the animator, so isPlay being
  // false means a pause here and not an entity that is still loading.
  if (!isPlay && !curAnimatorActionInfos.empty()) Play(true);

  NewEntity::Revive(handleId, std::move(initEnd), std::move(baseInfo));
  m_isValid = false;
  if (!cacheAnimator) return;
  cacheAnimator->Rebind();
  // SetShow(false) may have switched the animator off for the last owner.
  cacheAnimator->SetEnabled(true);
}

void BoneEntity::Update(float fTime, float fDTime) {
  NewEntity::Update(fTime, fDTime);
  // Skips the walk over all layers while no action waits for its end.
  if (m_isFollowing) _UpdateAnima(fTime, fDTime);
}

void BoneEntity::SetShow(bool bActive, bool /*bStop*/) {
  NewEntity::SetShow(bActive, false);
  // The list is taken out for the walk, so that entities which are bound to each other don't recurse for ever.
  std::vector<BoundEntity> bonds = std::move(m_bindObject);
  std::erase_if(bonds, [&](const BoundEntity& bound) {
    const std::shared_ptr<NewEntity> entity = bound.entity.lock();
    // A living entity with another handle has been given to a new owner since it was bound, so
    // this bond is dropped like that of a dead one.
    if (!entity || entity->m_hid != bound.handle) return true;
    entity->SetShow(bActive, false);
    return false;
  });
  // m_bindObject now holds only what was bound during the walk; it is added behind the bonds that
  // remain.
  bonds.insert(bonds.end(), m_bindObject.begin(), m_bindObject.end());
  m_bindObject = std::move(bonds);
  if (cacheAnimator) cacheAnimator->SetEnabled(bActive);
}

// ---- Bones and bound entities ----

Engine::Node* BoneEntity::GetBone(std::string_view name) {
  // The name "0" means no bone, just like an empty one.
  if (!m_object || name.empty() || name == "0") return nullptr;
  if (const Engine::Ref<Engine::Node>* known = m_dicBone.Find(name)) return *known;
  // Collected at the first search, so nodes that are inactive at that moment are not in the list.
  if (m_bones.empty()) CollectActiveNodes(*m_object, m_bones);
  // The first one is the object itself.
  for (size_t index = m_bones.size() - 1; index > 0; --index) {
    // Searching from the back makes the last of several nodes with the same name win. A hit is
    // remembered in m_dicBone; a miss is searched for again next time.
    if (m_bones[index] && m_bones[index]->Name() == name) return m_dicBone[name] = m_bones[index];
  }
  return nullptr;
}

// The handle is kept beside the weak pointer because the same object can be revived under a new
// one. Binding an entity twice makes two entries, and RemoveBindObject takes out one at a time.
void BoneEntity::AddBindObject(NewEntity& entity) {
  m_bindObject.push_back({entity.weak_from_this(), entity.m_hid});
}

void BoneEntity::RemoveBindObject(const NewEntity& entity) {
  const auto found = std::ranges::find_if(m_bindObject, [&](const BoundEntity& bound) {
    return bound.handle == entity.m_hid && bound.entity.lock().get() == &entity;
  });
  if (found != m_bindObject.end()) m_bindObject.erase(found);
}

// ---- The animator ----

Engine::Animator* BoneEntity::GetAnimator() const {
  return cacheAnimator;
}

void BoneEntity::Play(bool bPlay) {
  // A second pause would take the speed 0 for the one to resume with.
  const bool isPausedAlready = !std::exchange(isPlay, bPlay) && !bPlay;
  if (!cacheAnimator || isPausedAlready) return;
  if (bPlay) {
    cacheAnimator->speed = preSpeed;
  } else {
    // The speed is put aside for Play(true) to restore.
    preSpeed = std::exchange(cacheAnimator->speed, 0);
  }
}

// During a pause only preSpeed changes: paused at 1.5 and then set to 2, the animator stays at 0
// and resumes at 2.
void BoneEntity::SetSpeed(float speed) {
  preSpeed = speed;
  if (isPlay && cacheAnimator) cacheAnimator->speed = speed;
}

void BoneEntity::SetLayerWeight(int32_t layer, float weight) {
  if (cacheAnimator) cacheAnimator->SetLayerWeight(layer, weight);
}

// Looks at layer 0 only. It is called before a parameter changes, so that the trigger "re" is set
// ahead of the new request.
void BoneEntity::CheckInterruptPickUp() {
  if (cacheAnimator && cacheAnimator->CurrentState(0).IsName("pickup")) cacheAnimator->SetTrigger("re");
}

// The animator reports its states as hashes, so this table leads back to names. GetStateName gives
// "NULL" for a hash that is not listed.
void BoneEntity::InitState() {
  for (const char* name : {"Locomotion", "attack01_1", "attack01", "hit01", "skill01", "skill02"})
    cacheName.Set(Engine::Animator::Hash(name), name);
}

std::string BoneEntity::GetStateName(int32_t hash) const {
  const std::string* name = cacheName.Find(hash);
  return name ? *name : "NULL";
}

// ---- Followed animations ----

bool BoneEntity::PlayAnimatorBool(std::string_view paraName, bool active, const StateNames& stateNames, int32_t layer,
                                  bool canInterrupt, bool isInterruptDiffSelf, AnimEndEvent endEvent) {
  return PlayAnimatorByPara({.layer = layer,
                             .paraName = std::string(paraName),
                             .paraType = AnimParaType::Bool,
                             .stateNames = stateNames,
                             .isInterruptDiffSelf = isInterruptDiffSelf,
                             .canInterrupt = canInterrupt,
                             .endEvent = std::move(endEvent)},
                            active);
}

bool BoneEntity::PlayAnimatorTrigger(std::string_view paraName, const StateNames& stateNames, int32_t layer,
                                     bool canInterrupt, bool isInterruptDiffSelf, AnimEndEvent endEvent) {
  // The last argument, false, has no effect, since PlayAnimatorByPara reads it only for a Bool.
  return PlayAnimatorByPara({.layer = layer,
                             .paraName = std::string(paraName),
                             .paraType = AnimParaType::Trigger,
                             .stateNames = stateNames,
                             .isInterruptDiffSelf = isInterruptDiffSelf,
                             .canInterrupt = canInterrupt,
                             .endEvent = std::move(endEvent)},
                            false);
}

bool BoneEntity::HasStates(const StateNames& stateNames, int32_t layer) const {
  for (const std::string& name : stateNames) {
    if (AnimatorHelper::HasAnimState(cacheAnimator, name, layer)) continue;
    LogMistake("", "{0}在控制器{1} {2}层没有动画名{3} ", {m_object->Name(), cacheAnimator->DisplayName(), layer, name});
    return false;
  }
  // An empty name list passes the loop, so the layer needs its own test before the caller uses it
  // as an index. With two layers, layer 2 is refused.
  return layer >= 0 && layer < std::ssize(curAnimatorActionInfos);
}

// True means that the parameter was set, not that the animation has begun.
bool BoneEntity::PlayAnimatorByPara(AnimActionInfo wanted, bool active) {
  if (!m_object || !cacheAnimator || !HasStates(wanted.stateNames, wanted.layer)) return false;
  Actions& actions = curAnimatorActionInfos[wanted.layer];
  // One active action that can't be interrupted blocks every new request on its layer; other
  // layers are unaffected.
  if (std::ranges::any_of(actions, [](const auto& action) { return action->IsActive() && !action->canInterrupt; }))
    return false;
  for (const std::shared_ptr<AnimActionInfo>& action : actions) {
    // A new request for the same parameter replaces one that has not entered its state yet. The
    // old end event is never called.
    if (action->step == PlayAnimStep::ReadyEnter && action->paraName == wanted.paraName) *action = {};
  }
  CheckInterruptPickUp();
  if (wanted.paraType == AnimParaType::Bool) {
    cacheAnimator->SetBool(wanted.paraName, active);
  } else {
    cacheAnimator->SetTrigger(wanted.paraName);
  }
  // Without an end event the action is not kept, so its canInterrupt can't block later requests.
  if (!wanted.endEvent) return true;

  wanted.step = PlayAnimStep::ReadyEnter;
  // Transitions that ended before this point must not count as the entry into the new state.
  wanted.preEndedTransitions = cacheAnimator->EndedTransitions(wanted.layer);
  // Inactive slots are used again, so a list grows only when all of its actions are active.
  const auto finished = std::ranges::find_if(actions, [](const auto& action) { return !action->IsActive(); });
  *(finished != actions.end() ? *finished : actions.emplace_back(std::make_shared<AnimActionInfo>())) =
      std::move(wanted);
  m_isFollowing = true;
  return true;
}

void BoneEntity::_UpdateAnima(float /*fTime*/, float /*fDTime*/) {
  // By index, because an end callback may play the next animation. It may also pause or remove the entity.
  const int32_t handle = m_hid;
  for (size_t layer = 0; layer < curAnimatorActionInfos.size(); ++layer) {
    for (size_t index = 0; index < curAnimatorActionInfos[layer].size(); ++index) {
      // A changed handle means that a callback has given the entity to a new owner. Leaving early
      // keeps m_isFollowing as it is, so the next Update can take up the walk again.
      if (!isPlay || !m_object || !cacheAnimator || m_hid != handle) return;
      Follow(curAnimatorActionInfos[layer][index]);
    }
  }
  // Worked out after the walk, because callbacks may have added actions.
  m_isFollowing = std::ranges::any_of(curAnimatorActionInfos, [](const Actions& actions) {
    return std::ranges::any_of(actions, &AnimActionInfo::IsActive);
  });
}

// The pointer is taken by value, since a callback may add to the list and move its elements while
// this action is still in use.
void BoneEntity::Follow(std::shared_ptr<AnimActionInfo> action) {
  if (!action->IsActive()) return;
  const Engine::AnimatorState state = cacheAnimator->CurrentState(action->layer);
  const int64_t endedTransitions = cacheAnimator->EndedTransitions(action->layer);
  // The new count is stored at once, so each ended transition is seen in one update only: 3 then 4
  // gives true, 4 then 4 gives false.
  const bool hasTransitionEnded = endedTransitions > std::exchange(action->preEndedTransitions, endedTransitions);
  const bool isInItsStates = AnimatorHelper::IsStateNames(state, action->stateNames);

  if (action->step == PlayAnimStep::ReadyEnter) {
    // Being in the right state is not enough. If the animator was already there when the request
    // came, the action waits until a transition has ended.
    if (!hasTransitionEnded || !isInItsStates) return;
    action->step = PlayAnimStep::InState;
    action->preNameHash = state.nameHash;
    return;
  }
  if (!isInItsStates) {
    action->completeType = AnimActionInfo::kLeftItsStates;
  } else if (state.normalizedTime > maxNormalizedTime) {
    action->completeType = AnimActionInfo::kPlayedOut;
  } else if (hasTransitionEnded && (state.nameHash == action->preNameHash || action->isInterruptDiffSelf)) {
    // Still in its states, but a transition has ended. With states A and B entered at A, going
    // from A to A ends the action; going from A to B ends it only with isInterruptDiffSelf.
    action->completeType = AnimActionInfo::kEndedByTransition;
  } else {
    return;
  }
  // Finish is set before the callback, so an animation played from there may already reuse this
  // slot. Taking the event out first makes it run once and keeps it alive if the slot is
  // overwritten.
  action->step = PlayAnimStep::Finish;
  std::exchange(action->endEvent, nullptr)(action);
}

}  // namespace MavoGame
