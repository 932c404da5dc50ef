// How a CViewCreature plays the command records of the logic.

#include "fightgame/view/hud/controls/BattleControlModule.h"
#include "fightgame/view/hud/controls/UIPanelBattleControl.h"
#include "fightgame/view/hud/heads/CThingHead.h"
#include "fightgame/view/views/BindPoints.h"
#include "fightgame/view/views/CViewCreature.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/entities/BattleEntity.h"
#include "framework/runtime/entities/CEffectMgr.h"
#include "framework/runtime/entities/ShaderMgr.h"

namespace MavoGame {
namespace {

constexpr float kTurnSeconds = 0.2f, kStealthFadeSeconds = 0.3f;
constexpr int32_t kDeathAnimation = 18, kFaintAnimation = 28;
constexpr int32_t kDeathEffect = 330000001;
constexpr int32_t kFollowFeet = 1, kFollowHead = 2;

// The mask keeps the shift within 0 to 31, so a type of 35 would share bit 3 with type 3.
int32_t BitOfState(eMTShowState type) {
  return 1 << (static_cast<int32_t>(type) & 31);
}

// Hiding has parked the model far away, where a creature that stands still would stay.
void ShowInPlace(NewEntity& entity) {
  // The move comes before SetShow, so that the model does not appear at its parking place. An
  // entity that is already active keeps its shown position.
  if (!entity.GetActive()) entity.SetPos(entity.GetRealPos());
  entity.SetShow(true, true);
}

}  // namespace

// Sorts a record by its kind and passes it to the matching handler. Each cast checks the class as
// well, so a record of a listed kind but of another class does nothing. A stop carries nothing
// that is read here and needs no cast.
void CViewCreature::OnCommand(const IFspCmdType& cmd) {
  // The logic's own records share their kinds with those for views, and mean nothing here.
  switch (cmd.GetCmdType()) {
    case CmdFspEnum::eFspMove:
      if (const auto* move = dynamic_cast<const CmdFspMove*>(&cmd)) OnMove(*move);
      break;
    case CmdFspEnum::eFspStopMove:
      OnStopMove();
      break;
    case CmdFspEnum::eFspRotation:
      // A direct turn is handed on without a duration; any other takes kTurnSeconds.
      if (const auto* turn = dynamic_cast<const CmdFspRotation*>(&cmd))
        turn->m_directRat ? DirectRotate(turn->m_ratation) : StartRotate(turn->m_ratation, kTurnSeconds);
      break;
    case CmdFspEnum::eBuff:
      if (const auto* buff = dynamic_cast<const CmdFspBuff*>(&cmd)) OnBuff(*buff);
      break;
    case CmdFspEnum::eState:
      if (const auto* state = dynamic_cast<const CmdFspState*>(&cmd)) OnShowState(*state);
      break;
    case CmdFspEnum::eLife:
      if (const auto* life = dynamic_cast<const CmdFspLife*>(&cmd)) DoCmdFspLife(*life);
      break;
    case CmdFspEnum::eUIHead:
      if (const auto* update = dynamic_cast<const CmdFspUIHead*>(&cmd)) OnHeadUpdate(*update);
      break;
    default:
      break;
  }
}

// Only the animation is chosen here; no position is read from the record. A dead creature ignores
// it, so that a late move cannot replace the death animation.
void CViewCreature::OnMove(const CmdFspMove& move) {
  if (m_bDead) return;
  PlayMove(move.m_moveEnum, move.m_isInCombat, move.m_isSprint, move.m_moveAni);
  // Written after PlayMove, so that this value stands whatever PlayMove does to m_state.
  // OnStopMove looks for it.
  if (move.m_isShadowMove) m_state = kShadowMove;
}

void CViewCreature::OnStopMove() {
  if (m_bDead) return;
  // Tested before PlayMoveStop runs, so that the test sees the state as the move left it. Other
  // moves leave the frame number alone.
  if (m_state == kShadowMove) ShadowMoveStopFrame = FGLua::CurrentFrameIndex;
  PlayMoveStop(false);
}

// m_dicBuff holds one effect handle for each effect id. Adding an id that is already running
// changes nothing, and a single removal ends it: after add, add, remove the effect is gone.
void CViewCreature::OnBuff(const CmdFspBuff& buff) {
  CEffectMgr& effects = CEffectMgr::Required();
  if (const int32_t* running = m_dicBuff.Find(buff.effectId)) {
    if (buff.bAdd) return;
    effects.Destroy(*running);
    m_dicBuff.Remove(buff.effectId);
  }
  // A removal ends here with a null entity. Its effect was destroyed above, which works even when
  // the creature has no entity.
  const std::shared_ptr<NewEntity> entity = buff.bAdd ? GetEnt(0) : nullptr;
  if (!entity) return;
  const auto bindType = static_cast<eBindType>(buff.bindType);
  // The head and feet positions go through CreateByCreaturePos; other bind types hang the effect
  // on a bind point, and only those receive effectScale.
  const bool isAboveHead = bindType == eBindType::CreatureHeadPos;
  const int32_t handle =
      isAboveHead || bindType == eBindType::CreaturePos
          ? effects.CreateByCreaturePos(buff.effectId, entity, isAboveHead ? kFollowHead : kFollowFeet)
          : effects.Create(buff.effectId, *entity, SBindPont::GetBindPont(bindType), nullptr, buff.effectScale);
  m_dicBuff.Set(buff.effectId, handle);
  // An effect begun on an invisible creature has to be hidden separately, or it would give away
  // where the creature stands.
  if (const std::shared_ptr<CEffect> effect = effects.GetEffect(handle); effect && !IsVisible()) effect->SetShow(false);
}

// ---- Show states ----

void CViewCreature::SetShowState(eMTShowState type, bool bSet) {
  // Changes the one bit and nothing on the screen. With 8 stored, setting type 1 gives 10, and
  // clearing type 3 then leaves 2.
  m_iShowState = bSet ? m_iShowState | BitOfState(type) : m_iShowState & ~BitOfState(type);
}

bool CViewCreature::CheckState(eMTShowState type) const {
  return (m_iShowState & BitOfState(type)) != 0;
}

// The bit is recorded before the entity is looked up, so CheckState answers correctly even for a
// creature that has no entity yet; just the visible part is skipped then.
void CViewCreature::OnShowState(const CmdFspState& state) {
  SetShowState(state.type, state.bAdd);
  const std::shared_ptr<NewEntity> entity = GetEnt(0);
  switch (state.type) {
    case eMTShowState::AlphaToHalf:
      if (entity) ShowHalfAlpha(*entity, state.bAdd);
      break;
    case eMTShowState::AlphaToHide:
      if (entity) ShowHidden(*entity, state.bAdd);
      break;
    case eMTShowState::Silence:
      // Only the end of a silence on the m_bMaster view acts here: each skill id in the record's
      // parameters is released in the battle controls. Its beginning merely sets the bit.
      if (BattleControlModule* module = m_bMaster && !state.bAdd ? BattleControlModule::Registered() : nullptr) {
        for (const int32_t skillId : state.param) module->SetSlience(skillId, false);
      }
      break;
    case eMTShowState::Show:
      // Remembered even when there is no node to switch yet.
      m_isDeactivated = !state.bAdd;
      if (Engine::Node* node = GetObject()) node->SetActive(state.bAdd);
      break;
    case eMTShowState::SealFlag:
      m_stateFly = state.bAdd;
      break;
    case eMTShowState::Faint:
      // The end of the state starts no animation here.
      if (state.bAdd) PlayAnima(kFaintAnimation);
      break;
    default:
      break;
  }
}

// Switching on first brings back a creature that was hidden, then fades it to half. Switching off
// restores the head bar's alpha and removes the shader.
void CViewCreature::ShowHalfAlpha(NewEntity& entity, bool isOn) {
  if (!isOn) {
    if (m_head) m_head->SetHeadAlpha(1);
    return entity.RemoveShader();
  }
  ShowInPlace(entity);
  // Asked before the hide bit is cleared below, so the answer belongs to the state before this
  // change. An invisible creature gets 0 seconds and is half transparent at once instead of
  // fading.
  const float seconds = IsVisible() ? kStealthFadeSeconds : 0;
  // Half transparency replaces hiding, so the two bits do not stay set together.
  SetShowState(eMTShowState::AlphaToHide, false);
  entity.SetShader(eShaderType::eAlphaToHalf, Engine::Colour::White, seconds, false, nullptr);
}

void CViewCreature::ShowHidden(NewEntity& entity, bool isOn) {
  if (!isOn) {
    entity.RemoveShader();
    return ShowInPlace(entity);
  }
  // The entity is switched off only in the callback at the end of the fade; doing it now would
  // leave no fade to see.
  entity.SetShader(eShaderType::eAlphaToHide, Engine::Colour::White, kStealthFadeSeconds, false,
                   WhileAlive(this, [](CViewCreature& view) {
                     // Looked up again, since the entity that began the fade may have been
                     // replaced or removed meanwhile.
                     if (const std::shared_ptr<NewEntity> faded = view.GetEnt(0)) faded->SetShow(false, true);
                   }));
}

// ---- Death and revival ----

void CViewCreature::DoCmdFspLife(const CmdFspLife& life) {
  // m_bDead is set before the entity is needed, so OnMove and OnStopMove obey it even when nothing
  // is loaded.
  if (IsDestroyed()) return;
  m_bDead = !life.state;
  if (m_head) m_head->SetHeadShow(life.state);
  const std::shared_ptr<BattleEntity> unit = GetEnt();
  if (!unit) return;
  // Applies to death and revival alike, so neither plays at a speed left over from before.
  unit->SetSpeed(1);
  if (life.state) {
    // Cleared before Reborn, which thus meets a unit already marked as living. RestoreColor also
    // takes back the black that a death may have given.
    unit->m_dead = false;
    unit->RestoreColor();
    return unit->Reborn();
  }
  unit->SetTrigger("die_trigger");
  unit->PlayAnima(kDeathAnimation);
  // The effect is placed at the last reported position, not attached to the unit. Without a move
  // record there is none, nor for a creature that is neither a monster nor m_bMaster.
  const MtBaseMoveInfo* move = FindMove(0);
  if (move && (life.monsterType != eMonsterType::MONSTER_TYPE_NONE || m_bMaster)) {
    CEffectMgr::Required().Destroy(m_deadEffectHid);  // of a death before the last revival
    m_deadEffectHid = CEffectMgr::Required().Create(kDeathEffect, move->m_pos, move->m_dir);
  }
  if (life.monsterType == eMonsterType::CanDestroyedPoliceCar) unit->SetColor(Engine::Colour::Black);
  // Set last, after the trigger, the animation and the colour have been applied.
  unit->m_dead = true;
}

// ---- The head bar ----

void CViewCreature::OnHeadUpdate(const CmdFspUIHead& update) {
  // The copy keeps the head bar alive through the calls below, even if m_head is replaced. Without
  // a head bar or m_mtInfo the whole record is dropped, the new name or team included.
  const std::shared_ptr<CThingHead> head = m_head;
  if (!head || !m_mtInfo) return;
  const eShowHeadType headType = m_mtInfo->headType;
  // The kinds share the record's fields: name also carries the chat text, and damagePercent the
  // seconds for which a chat line is shown.
  switch (update.type) {
    case CmdFspUIHead::kName:
      m_mtInfo->name = update.name;
      return head->SetName(update.name);
    case CmdFspUIHead::kLevel:
      return head->SetLevel(update.lv, update.name);
    case CmdFspUIHead::kHitPoints:
      if (headType == eShowHeadType::Player_AllShow || headType == eShowHeadType::Player_FriendShow)
        head->SetHp(update.curHp, update.maxHp);
      return;
    case CmdFspUIHead::kFloatingText:
      if (headType != eShowHeadType::None)
        head->SetHud(update.hudText, update.hudType, update.damagePercent, update.isSkillDamage);
      return;
    case CmdFspUIHead::kVisible:
      return head->SetHeadShow(update.bShow);
    case CmdFspUIHead::kLockButton:
      return head->SetLockBtn(update.bShow);
    case CmdFspUIHead::kTeam:
      // SetCamp has to come first, because SetHpAndCamp passes on the m_bTeam stored there.
      SetCamp(update.bTeam);
      return SetHpAndCamp();
    case CmdFspUIHead::kChatBubble:
      if (!update.bShow) return head->HideChat();
      head->SetHeadShow2(true);
      return head->ShowChatStr(update.name, update.damagePercent);
    case CmdFspUIHead::kChatLine:
      return ShowChatLine(update);
    case CmdFspUIHead::kEffect:
      return ShowHeadEffect(update);
    case CmdFspUIHead::kCampIcon:
      return head->SetCampIcon(update.camp);
    case CmdFspUIHead::kExclamation:
      return head->SetExclamationPoint(update.exclamationActive);
    case CmdFspUIHead::kRevertCampIcon:
      return head->RevertCampIcon();
    case CmdFspUIHead::kStars:
      return head->SetStarList(update.starNum, update.stageNum);
  }
}

// The handle is not kept, so unlike an effect of OnBuff this one cannot be ended from here. An
// invisible creature gets no effect at all, rather than a hidden one.
void CViewCreature::ShowHeadEffect(const CmdFspUIHead& update) {
  const std::shared_ptr<NewEntity> entity = GetEnt(0);
  if (!entity || !IsVisible()) return;
  const auto bindType = static_cast<eBindType>(update.effectBindPos);
  if (bindType == eBindType::CreatureHeadPos) {
    CEffectMgr::Required().CreateByCreaturePos(update.effectId, entity, kFollowHead);
  } else {
    CEffectMgr::Required().Create(update.effectId, *entity, SBindPont::GetBindPont(bindType));
  }
}

// A creature hides only its own line: the one bubble may show another's by now.
void CViewCreature::ShowChatLine(const CmdFspUIHead& update) {
  UIPanelBattleControl* controls = BattleControlModule::RegisteredScreen();
  if (!controls) return;
  if (update.bShow) {
    controls->ShowChatStr(update.name, update.damagePercent, GetObject());
    // The hiding branch takes this flag back whether or not the bubble still follows this
    // creature, so a second hide does nothing.
    mShowChat = true;
  } else if (std::exchange(mShowChat, false) && controls->mChatFollowTrans == GetObject()) {
    controls->HideChat();
  }
}

// Hands on the team alone, and only to a head bar of type Player_AllShow that is not the m_bMaster
// view's own.
void CViewCreature::SetHpAndCamp() {
  if (!m_bMaster && m_head && m_head->headType == eShowHeadType::Player_AllShow) m_head->SetTeam(m_bTeam);
}

// Just stores the team; the head bar changes when SetHpAndCamp is called.
void CViewCreature::SetCamp(bool bTeam) {
  m_bShowCmap = true;
  m_bTeam = bTeam;
}

void CViewCreature::ShowChatStr(std::string_view text, float duration) {
  if (m_head) m_head->ShowChatStr(text, duration);
}

void CViewCreature::HideChat() {
  if (m_head) m_head->HideChat();
}

}  // namespace MavoGame
