/*
 * Plays the effects of one attacker and remembers them, so that they can be found by name and
 * returned later. DisplayEffect chooses the place from the record and goes through
 * PlayEffectOnCharacter or PlayEffectOnWorld, which enter what they get in m_tracked by way of
 * Track. GetLoadedEffect searches that list, and the Destroy methods take entries out of it.
 * StaticDisplayLaser works without the list and leaves its effects to the caller, while
 * DisplayLaser tracks them.
 */
#include "cardbattle/view/effects/RPGBattleAttackDisplayer.h"

#include <utility>

#include "cardbattle/sim/data/SkillShow.h"
#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/effects/CardBattleEntity.h"
#include "cardbattle/view/effects/EffectComponents.h"
#include "cardbattle/view/effects/RPGBattleAttackDisplayerMgr.h"
#include "cardbattle/view/unit/RPGBattleCharacter.h"

using CardView::HeldEffect;
using Engine::Node;
using Engine::Vector3;

namespace {

// Units at (0, 0, 0) and (4, 0, 2) give (2, 0, 1). An empty list gives the zero point instead of a
// division by zero.
Vector3 CentreOfUnits(const CharacterList& units) {
  if (units.empty()) return {};
  Vector3 sum;
  for (const LogicCharacter* unit : units) sum += unit->GetPosition().ToVector3();
  return sum / static_cast<float>(units.size());
}

HeldEffect StaticPlayEffectOnCharacter(const LogicCharacter* attacker, const LogicCharacter* unit,
                                       const RPGBattleEffectInfo* info) {
  return RPGBattleAttackDisplayerMgr::PlayEffectOnCharacter(CardView::NodeOf(unit), info,
                                                            {.giver_trans = CardView::NodeOf(attacker)});
}

// A focus takes precedence over the attacker's own forepart stage. Outside of both the particles
// keep their speed.
void ProcessParticleSpeed(Node& object, RPGBattleCharacter* attacker) {
  if (!attacker) return;
  if (CardView::IsAnybodyInFocus()) {
    attacker->focus.ProcessParticleWhenInFocus(object);
  } else if (attacker->GetLogicCharacter().m_cur_skill_stage == EnumSkillStage::ForepartAttack) {
    attacker->focus.ProcessParticleWhenInForeSwing(object);
  }
}

void DisplayScaleableLaser(Node& laser, Node& origin, Node* target) {
  // A pooled laser may still carry the stretcher from an earlier use, so both ends are set anew.
  // The update runs at once, so the laser does not appear with its old length.
  auto& stretcher = *laser.GetOrAdd<ScaleableEffectUpdate>();
  stretcher.OriginTrans = &origin;
  stretcher.TargetTrans = target;
  stretcher.DoUpdate();
}

void DisplayLineRendererLaser(Node& laser, Node& origin, Node* target) {
  // Two nodes make each line a straight one with two points, from the origin to the target.
  laser.GetOrAdd<LineRendererPositionUpdate>()->SetPositionTransList({&origin, target});
}

}  // namespace

// Returns the effect where the record asks for a single one. With one effect for each target the
// result is empty, and they can be reached only through the tracked list.
HeldEffect RPGBattleAttackDisplayer::DisplayEffect(const Info& info, const CharacterList& target_list, bool is_bullet) {
  const LogicBattleManager& battle = *m_attacker.mLogicBattleManager;
  const auto amid = [&](const CharacterList& units) {
    return PlayEffectOnWorld(CentreOfUnits(units), &info, is_bullet);
  };
  switch (info.loaded_location) {
    using enum EnumRPGBattleEffectTargetType;
    case SkillSegmentTargets:
    case SkillSegmentTargetExceptSelf:
      for (const LogicCharacter* target : target_list) {
        const bool isLeftOut = info.loaded_location == SkillSegmentTargetExceptSelf && target == &m_attacker;
        if (!isLeftOut) PlayEffectOnCharacter(target, &info, is_bullet);
      }
      return {};
    case Self: {
      const HeldEffect effect = PlayEffectOnCharacter(&m_attacker, &info, is_bullet);
      // The side is copied into the callback, which may run much later, when the object has
      // loaded. Only objects that already carry the flag component are marked.
      effect.WhenLoaded([isPlayer = m_attacker.m_card->is_player](CardBattleEntity& entity) {
        if (auto* flag = entity.GetObject()->Get<RPGBattleEffectOwnerFlag>()) flag->IsPlayer = isPlayer;
      });
      return effect;
    }
    case SelfCenter:
      return amid(battle.GetSelfCampCharacterList(&m_attacker, false));
    case EnemeyCenter:
      return amid(battle.GetEnemyCampCharacterList(&m_attacker, false));
    case EnemeyBackRow: {
      CharacterList enemies = battle.GetEnemyCampCharacterList(&m_attacker, false);
      std::erase_if(enemies, [](const auto* enemy) { return enemy->m_card->m_battle_line != BattleLine::BackLine; });
      return amid(enemies);
    }
    case SkillSegmentTargetsCenter:
      return amid(target_list);
    case Effect:
      // This effect starts from another one, which must have been played through this displayer
      // before and still be held; otherwise the place is the zero point.
      return PlayEffectOnWorld(GetLoadedEffectRootPosition(info), &info, is_bullet);
    case FurthestSkillSegmentTarget:
      break;
  }
  return {};
}

HeldEffect RPGBattleAttackDisplayer::PlayEffectOnCharacter(const LogicCharacter* unit, const Info* effect_info,
                                                           bool is_bullet) {
  return Track(StaticPlayEffectOnCharacter(&m_attacker, unit, effect_info), effect_info, is_bullet);
}

HeldEffect RPGBattleAttackDisplayer::PlayEffectOnWorld(Vector3 position, const Info* effect_info, bool is_bullet) {
  const HeldEffect effect = RPGBattleAttackDisplayerMgr::PlayEffectOnWorld(position, effect_info);
  const Node* attacker = CardView::NodeOf(&m_attacker);
  // An effect in the world has no unit to take a rotation from, so it gets the attacker's, unless
  // its record forbids that.
  if (effect && attacker && effect_info->rotate_type != EffectRotateType::NotRotate) {
    effect.Get()->SetRot(attacker->Rotation());
  }
  return Track(effect, effect_info, is_bullet);
}

HeldEffect RPGBattleAttackDisplayer::Track(HeldEffect effect, const Info* info, bool is_bullet) {
  if (!effect) return effect;
  // The file name is kept beside the handle, so DestroyEffect can match an entry even when its
  // effect has been returned elsewhere. Bullets are entered as not to be deleted, whatever their
  // record says.
  m_tracked.push_back({effect, info->fileName, info->need_to_delete && !is_bullet});
  // The attacker is held by Ref because its view may be gone when the load ends;
  // ProcessParticleSpeed then does nothing.
  effect.WhenLoaded([attacker = Engine::Ref(CardView::ViewOf(&m_attacker))](CardBattleEntity& entity) {
    ProcessParticleSpeed(*entity.GetObject(), attacker);
  });
  return effect;
}

void RPGBattleAttackDisplayer::DisplayLaser(const Info* info, const CharacterList& target_list) {
  for (const HeldEffect& laser : StaticDisplayLaser(&m_attacker, info, target_list)) Track(laser, info, false);
}

std::vector<HeldEffect> RPGBattleAttackDisplayer::StaticDisplayLaser(const LogicCharacter* attacker, const Info* info,
                                                                     const CharacterList& target_list,
                                                                     bool include_unactive) {
  std::vector<HeldEffect> lasers;
  for (const LogicCharacter* target : target_list) {
    const RPGBattleCharacter* view = CardView::ViewOf(target);
    // The laser is played on the attacker, once for each target, and only its far end belongs to
    // the target. A target without a view gets none.
    const HeldEffect laser = view ? StaticPlayEffectOnCharacter(attacker, attacker, info) : HeldEffect();
    if (!laser) continue;
    lasers.push_back(laser);
    // Both ends are held by Ref, as either unit may disappear while the laser loads; without the
    // attacker's node there is nothing to attach it to.
    laser.WhenLoaded([unit = Engine::Ref(CardView::NodeOf(attacker)), chest = Engine::Ref(&view->ChestTrans()),
                      mount = info->mount_point, include_unactive](CardBattleEntity& entity) {
      if (!unit) return;
      Node& object = *entity.GetObject();
      // The asset decides how it is drawn: one with a marked part is stretched, any other has its
      // lines laid between the two nodes. Only the second way passes include_unactive on to the
      // search for the mount point.
      if (object.GetBelow<SkillEffectScaleable>()) {
        DisplayScaleableLaser(object, RPGBattleAttackDisplayerMgr::FindMountPoint(*unit, mount), chest);
      } else {
        DisplayLineRendererLaser(object, RPGBattleAttackDisplayerMgr::FindMountPoint(*unit, mount, include_unactive),
                                 chest);
      }
    });
  }
  return lasers;
}

HeldEffect RPGBattleAttackDisplayer::GetLoadedEffect(std::string_view name) const {
  // Searched from the newest, so of several effects with one name the last one played is found.
  // Entries that were returned elsewhere read null and are passed over.
  for (auto tracked = m_tracked.rbegin(); tracked != m_tracked.rend(); ++tracked) {
    const CardBattleEntity* entity = tracked->effect.Get();
    if (entity && entity->GetEntityBaseInfo()->m_strName == name) return tracked->effect;
  }
  return {};
}

Vector3 RPGBattleAttackDisplayer::GetLoadedEffectRootPosition(const Info& info) const {
  const HeldEffect effect = GetLoadedEffect(info.mount_effect_name);
  if (!effect) return {};
  const Node* child = FindPart(effect.GetNode(), info.mount_point);
  // If the part is not found, the position of the whole effect stands in for it.
  return child ? child->Position() : effect.Get()->GetPos();
}

void RPGBattleAttackDisplayer::DestroyEffect(const Info& effectInfo) {
  // Runs backwards because erasing moves the later entries down. Of three entries, erasing index 1
  // moves the last one there, and that one has already been seen.
  for (size_t index = m_tracked.size(); index-- > 0;) {
    if (m_tracked[index].fileName != effectInfo.fileName) continue;
    m_tracked[index].effect.Return();
    m_tracked.erase(m_tracked.begin() + static_cast<ptrdiff_t>(index));
  }
}

void RPGBattleAttackDisplayer::DestroyEffectsWhichNeedToDelete() {
  // The whole list is forgotten, including the entries that are not returned, so bullets in flight
  // can no longer be found or returned through this displayer. It is emptied before the first
  // Return, so the loop runs over its own copy.
  for (const Tracked& tracked : std::exchange(m_tracked, {})) {
    if (tracked.needsDeleting) tracked.effect.Return();
  }
}

void RPGBattleAttackDisplayer::DestroyAllEffects() {
  // Returns bullets and lasting effects as well, whatever needsDeleting says. For an effect that
  // somebody else has returned, Return does nothing.
  for (const Tracked& tracked : std::exchange(m_tracked, {})) tracked.effect.Return();
}
