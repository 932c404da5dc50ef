/*
 * Plays a fighting unit's animations from table rows and sets its animator's parameters. PlayAnima
 * looks up the row, picks a layer and goes by the parameter's type to an overload that hands the
 * row's fields to BoneEntity, which follows the animation and reports its end. The setters write
 * to the animator directly, after a running pickup has been interrupted. Gliding numbers keep one
 * tween for each parameter, so that a new glide or Revive can stop the old one.
 */
#include "framework/runtime/entities/BattleEntity.h"

#include <algorithm>

#include "base/runtime/AnimatorHelper.h"
#include "base/runtime/GameMistakes.h"
#include "core/scene/NodeSearch.h"
#include "engine/animation/Animator.h"
#include "engine/motion/Tweens.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/bridge/FightSession.h"

namespace MavoGame {
namespace {

// An empty callback must stay empty, because BoneEntity follows an animation only when it has an
// end event.
BoneEntity::AnimEndEvent AsEndEvent(BattleEntity::PlayerEnd playerEnd) {
  if (!playerEnd) return nullptr;
  return [playerEnd](std::shared_ptr<BoneEntity::AnimActionInfo>) { playerEnd(); };
}

}  // namespace

void BattleEntity::UpdateBaseInfo(Resource& res) {
  BoneEntity::UpdateBaseInfo(res);
  // The exchange clears the flag, so the run requested before loading is caught up once. The base
  // call has to come first, since it finds the animator.
  if (!std::exchange(masterNeedCache, false)) return;
  EnableMix(true);
  SetFloat("forward", 5, 0.5f);
}

void BattleEntity::SetBaseInfo() {
  BoneEntity::SetBaseInfo();
  if (Engine::Node* shadow = m_object ? GetTrans(m_object, "Shadow") : nullptr) _fixedShadow = shadow;
  // The round shadow stands in for the real-time one, so only one of the two is shown.
  SetFixedShadowActive(!FightSession::Current().OpenRealtimeShadow());
}

void BattleEntity::Revive(int32_t handleId, EntityCallback initEnd, std::shared_ptr<EntityBaseInfo> baseInfo) {
  BoneEntity::Revive(handleId, std::move(initEnd), std::move(baseInfo));
  m_dead = false;
  // Skill id 0 means that no animation is replaced.
  ReplaceSkillAnimId(0, 0);
  // The tweens write to the animator that the next owner will use, so they must not outlive this
  // one. The dictionary is emptied before the first is killed.
  for (const auto& [para, tween] : std::exchange(doTweenDic, {})) tween->Kill();
}

// ---- Animations of the table ----

std::shared_ptr<AnimatorParaCSV> BattleEntity::PlayableRow(int32_t animaId) const {
  // Null makes the callers return quietly: no animation is played and playerEnd is not called.
  if (m_dead || !cacheAnimator) return nullptr;
  return FightTable<CsvAnimatorParaCfg>(eAC_CsvAnimatorParaCfg)->GetCSV(animaId);
}

void BattleEntity::PlayAnima(int32_t animaId, PlayerEnd playerEnd) {
  const std::shared_ptr<AnimatorParaCSV> row = PlayableRow(animaId);
  if (!row) return;
  // The text "null" marks a row without a usable parameter. It is logged with its first state, if
  // it has one.
  if (row->ParaName == "null") {
    const std::string state = row->StateNames.empty() ? "" : row->StateNames.front();
    return LogMistake("PlayAnima ", "Para is Error = null  id={0} state={1}", {animaId, state});
  }
  const auto isOnUpperBody = [&](const std::string& name) {
    return AnimatorHelper::HasAnimState(cacheAnimator, name, 1);
  };
  const bool mixes = HasAnimatorBlendTree && cacheAnimator->GetBool("upperbody");
  // One state missing on layer 1 is enough to fall back to layer 0. A row without states passes
  // all_of and so takes layer 1 while the upper body is mixed in.
  const int32_t layer = mixes && std::ranges::all_of(row->StateNames, isOnUpperBody) ? 1 : 0;
  const auto type = static_cast<AnimParaType>(row->ParaType);
  if (type == AnimParaType::Bool) PlayAnimatorBool(animaId, true, layer, playerEnd);
  if (type == AnimParaType::Trigger) PlayAnimatorTrigger(animaId, layer, playerEnd);
}

void BattleEntity::PlayAnimatorBool(int32_t animaId, bool active, int32_t layer, PlayerEnd playerEnd) {
  if (const std::shared_ptr<AnimatorParaCSV> row = PlayableRow(animaId)) {
    // A StateNamesType of 1 lets a change between the row's own states end the animation too.
    PlayAnimatorBool(row->ParaName, active, row->StateNames, layer, row->CanInterrupt, row->StateNamesType == 1,
                     AsEndEvent(std::move(playerEnd)));
  }
}

void BattleEntity::PlayAnimatorTrigger(int32_t animaId, int32_t layer, PlayerEnd playerEnd) {
  if (const std::shared_ptr<AnimatorParaCSV> row = PlayableRow(animaId)) {
    PlayAnimatorTrigger(row->ParaName, row->StateNames, layer, row->CanInterrupt, row->StateNamesType == 1,
                        AsEndEvent(std::move(playerEnd)));
  }
}

// ---- Parameters ----

void BattleEntity::SetFloat(std::string_view para, float Value, float dur) {
  CheckInterruptPickUp();
  Engine::Animator* animator = cacheAnimator;
  if (!animator || animator->GetFloat(para) == Value) return;
  // Two tweens on one parameter would overwrite each other's values.
  if (const Engine::TweenHandle* running = doTweenDic.Find(para)) (*running)->Kill();
  if (!(dur > 0)) return animator->SetFloat(para, Value);
  // The tween goes on after this call, so the writer owns a copy of the name; `para` is only a
  // view.
  const Engine::Setter<float> write(
      animator, [animator, name = std::string(para)](float value) { animator->SetFloat(name, value); });
  doTweenDic.Set(std::string(para),
                 Engine::Tweens::Count(animator->GetFloat(para), Value, dur, write)->SetTarget(animator));
}

void BattleEntity::SetBool(std::string_view para, bool active) {
  CheckInterruptPickUp();
  if (cacheAnimator) cacheAnimator->SetBool(para, active);
}

void BattleEntity::SetTrigger(std::string_view para) {
  CheckInterruptPickUp();
  if (cacheAnimator) cacheAnimator->SetTrigger(para);
}

void BattleEntity::SetInt(std::string_view para, int32_t value) {
  CheckInterruptPickUp();
  if (cacheAnimator) cacheAnimator->SetInt(para, value);
}

// Changes the animator only; m_dead keeps its value.
void BattleEntity::Reborn() {
  SetTrigger("re");
  SetBool("die01", false);
}

void BattleEntity::SetFixedShadowActive(bool active) {
  if (_fixedShadow) _fixedShadow->SetActive(active);
}

void BattleEntity::ReplaceSkillAnimId(int32_t skillId, int32_t animId) {
  _replacedSkillId = skillId;
  _replacedAnimid = animId;
}

// After ReplaceSkillAnimId(12, 300), skill 12 gives 300 and skill 13 gives back its own `animId`.
int32_t BattleEntity::GetReplacedAnimId(int32_t skillId, int32_t animId) const {
  return _replacedSkillId != 0 && _replacedSkillId == skillId ? _replacedAnimid : animId;
}

}  // namespace MavoGame
