/*
 * Turns the boss events of the stage into calls on the tip screen and decides which boss the
 * single bar belongs to. m_bossUid holds that choice: OnBossCreate and RefreshBossHP compare it
 * with the uid that comes in, and ShowBoss changes it. Init fetches the screen; while m_ui is null
 * the calls to the screen are dropped.
 */
#include "fightgame/view/hud/tips/RotateTipModule.h"

#include <optional>
#include <utility>

#include "engine/values/Conversion.h"
#include "engine/values/Numbers.h"
#include "fightgame/client/entry/StageStatics.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "fightgame/view/hud/HudParts.h"
#include "fightgame/view/hud/tips/UIPanelRotateTip.h"
#include "fightgame/view/panels/LayoutMgr.h"

namespace MavoGame {

RotateTipModule::RotateTipModule() : Widget(eLM_PanelRotateTip) {
  m_listeners.Add(FG_GameEvent::CreateBoss, {this, &RotateTipModule::OnBossCreate});
  m_listeners.Add(FG_GameEvent::BossDead, {this, &RotateTipModule::OnBossDead});
  m_listeners.Add(FG_GameEvent::BossHPChanged, {this, &RotateTipModule::RefreshBossHP});
  m_listeners.Add(FG_GameEvent::BossShowCast, {this, &RotateTipModule::ShowBossCastSlider});
  m_listeners.Add(FG_GameEvent::BossCastInterrupt, {this, &RotateTipModule::InterruptBossCast});
}

RotateTipModule* RotateTipModule::Registered() {
  return LayoutMgr::Find<RotateTipModule>(eLM_PanelRotateTip).get();
}

void RotateTipModule::Init() {
  m_ui = GetUI<UIPanelRotateTip>();
}

void RotateTipModule::ShowGetAward(std::string type, int32_t count) {
  if (m_ui) m_ui->ShowGetAward(std::move(type), count);
}

void RotateTipModule::ShowGetAward(std::string type, std::string msg) {
  if (m_ui) m_ui->ShowGetAward(std::move(type), std::move(msg));
}

void RotateTipModule::ShowWarning(bool toshow) {
  if (m_ui) m_ui->ShowOnHitWarning(toshow);
}

void RotateTipModule::ShowEnemyWarning(bool clickToHide) {
  if (m_ui) m_ui->ShowEnemyWarning(clickToHide);
}

void RotateTipModule::HideEnemyWarning() {
  if (m_ui) m_ui->HideEnemyWarning();
}

void RotateTipModule::ShowBossWarning(bool stopGame) {
  if (m_ui) m_ui->ShowBossWarning(stopGame);
}

void RotateTipModule::HideBossWarning() {
  if (m_ui) m_ui->HideBossWarning();
}

void RotateTipModule::ShowBossWarningTapScreen() {
  if (m_ui) m_ui->ShowBossWarningTapScreen();
}

void RotateTipModule::ShowBossHP() {
  if (m_ui) m_ui->ShowBossHP();
}

void RotateTipModule::OnBossCreate(const Engine::Value& obj) {
  // This is noted even when there is no screen yet to show the boss.
  isBossCreate = true;
  if (!m_ui) return;
  if (const auto* boss = static_cast<const CMonster*>(RecordFrom(obj, Engine::ClassOf<CMonster>()))) {
    const CMonster* shown = LivingBoss(m_bossUid);
    // A second boss does not take the bar from a living one, but the same boss may be announced
    // again.
    if (!shown || shown == boss) ShowBoss(*boss);
  } else if (const std::optional<double> monsterId = obj.AsDouble()) {
    // A bare row id names no creature, so the uid is cleared; RefreshBossHP then accepts the HP of
    // whichever creature an event names.
    m_bossUid = 0;
    m_ui->OnBossCreate(Engine::ToInteger(*monsterId));
  }
}

const CMonster* RotateTipModule::LivingBoss(int64_t uid) const {
  const CMonster* boss = uid != 0 ? CMonsterMgr::Get(uid) : nullptr;
  // A uid of 0, an unknown uid, a monster that is no real boss and a dead boss all give null, so
  // callers need one test.
  return boss && boss->IsRealBoss() && !boss->IsDie() ? boss : nullptr;
}

void RotateTipModule::ShowBoss(const CMonster& boss) {
  // If the bar refuses the monster, the uid stays with the boss shown so far.
  if (!m_ui->OnBossCreate(boss.GetMonsterID())) return;
  m_bossUid = boss.GetUid();
  // This must follow OnBossCreate, which sets the maximum from the row. With 1000 in the row and
  // 1500 on the creature, the refresh below changes the text from 1000/1000 to 1500/1500.
  m_ui->maxBossHPNum = boss.GetMaxHP();  // scaled, unlike the row's
  m_ui->RefreshBossHP(1);
}

void RotateTipModule::RefreshBossHP(const Engine::Value& obj) {
  const std::optional<int64_t> uid = obj.AsInt64();
  if (!m_ui || !uid) return;
  if (m_bossUid != 0 && m_bossUid != *uid) {
    const CMonster* next = LivingBoss(*uid);
    // Another uid takes over the bar if it is a living boss and the one shown no longer is. HP
    // events of other monsters end here.
    if (!next || LivingBoss(m_bossUid)) return;
    ShowBoss(*next);
  }
  // A hero may have the same uid as the boss.
  const CCreature* boss = CMonsterMgr::Get(*uid);
  // Monsters are asked first, so with a shared uid the boss's HP count and not the hero's.
  if (!boss) boss = CPlayerMgr::Get(*uid);
  // This just stores the fraction; the bar draws it in its next step.
  if (boss) m_ui->UpdateBossHP(Hud::Fraction(boss->GetHP(), boss->GetMaxHP()));
}

void RotateTipModule::ShowBossCastSlider(const Engine::Value& obj) {
  if (const std::optional<double> seconds = obj.AsDouble(); seconds && m_ui) {
    m_ui->ShowBossCastSlider(static_cast<float>(*seconds));
  }
}

void RotateTipModule::InterruptBossCast(const Engine::Value&) {
  if (m_ui) m_ui->HideBossCastSlider();
}

}  // namespace MavoGame
