/*
 * Shows the texts that rise over a unit: numbers for health and energy, kill streaks, shields and
 * named effects. The public calls choose a kind and a wording and end in ShowAt, which finds the
 * layer and the place in the configuration and hands the text to the control at a point on the
 * screen. The control comes from an effect that InitHud loads, and until it has arrived texts are
 * dropped, not queued.
 */
#include "cardbattle/view/unit/UnitTexts.h"

#include "assets/resources/ResMgr.h"
#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/stage/RPGBattleManager.h"
#include "cardbattle/view/unit/RPGBattleCharacter.h"
#include "cardbattle/view/unit/RPGBattleHudTextCtl.h"
#include "data/tables/DocmData.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/values/Value.h"
#include "framework/runtime/bridge/FGDocmData.h"
#include "ui/root/paths/Names.h"

namespace CardView {
namespace {

using HudKind = EnumRPGBattleHudType;

constexpr int32_t kBattleDocument = 2;  // in both lists of FGDocmData: the field "name" of "doc_battle"

struct KillStreak {
  int32_t kills;
  HudKind kind, placeOf;
};

// Every row with the right number is shown. Five kills match two rows and so bring up two texts,
// the second using the layer and place configured for the first; six kills match none.
constexpr KillStreak kKillStreaks[] = {{2, HudKind::DoubleKill, HudKind::DoubleKill},
                                       {3, HudKind::TripleKill, HudKind::TripleKill},
                                       {4, HudKind::QuadraKill, HudKind::QuadraKill},
                                       {5, HudKind::PentaKill, HudKind::PentaKill},
                                       {5, HudKind::PentaKill2, HudKind::PentaKill}};

std::string BattleLabel(DocBattleLabelId label, const std::vector<Engine::Value>& values = {}) {
  return MavoGame::FGDocmData::GetEscLabel(kBattleDocument, kBattleDocument, static_cast<int32_t>(label), values);
}

}  // namespace

void UnitTexts::InitHud(Node* hudRoot) {
  // Loading may finish after the view has gone, so the callback holds a Ref and checks it. A node
  // that arrives too late is destroyed instead of staying without an owner.
  const auto arrive = [view = Ref(&m_view)](Engine::Value, Node* node) {
    if (!view || !node) return Engine::DestroyNow(node);
    // Puts the card's id into the node's name, which sets it apart from those of other units.
    node->SetName(MVUI::SetParams(node->Name(), {view->CardData().id}));
    view->texts.m_control = &RPGBattleHudTextCtl::AddAndInitHudCtl(*node, 0);
  };
  ResMgr::LoadEffect("RPGBattle/hud_ctl_root", arrive, {}, hudRoot);
}

void UnitTexts::UnInitHud() {
  // The fade works on the node and must stop before it is destroyed. m_control is cleared last
  // because HudNode goes through it.
  m_fade.Kill();
  Engine::Destroy(HudNode());
  m_control = nullptr;
}

RPGBattleHudTextCtl* UnitTexts::DamageHUDText() const {
  return m_control;
}

Node* UnitTexts::HudNode() const {
  return m_control ? &m_control->GetNode() : nullptr;
}

void UnitTexts::ShowHpChange(int32_t amount, HudKind kind) {
  // The sign follows the kind, not the amount: only Cure gets a plus. An amount of 0 shows no
  // number, but an immune or dodged hit still gets its word below.
  if (amount != 0) Show(kind, (kind == HudKind::Cure ? "+" : "-") + DocmData::GetKMBTNum(amount));
  if (kind == HudKind::ImmuneDamage) ShowEffectText(DocBattleLabelId::ImmuneDamage, true);
  if (kind == HudKind::Dodge) ShowEffectText(DocBattleLabelId::Dodged, true);
}

void UnitTexts::ShowEnergyChange(int32_t change, EnumEnergyChangeType type) {
  const std::string amount = DocmData::GetKMBTNum(change);
  // A change of 0 counts as a loss here, since only 1 and more get the plus. Energy from a kill
  // uses a label with the amount in it, and its kind depends on the unit's side.
  if (type != EnumEnergyChangeType::Kill) return Show(HudKind::Energy, (change < 1 ? "-" : "+") + amount);
  Show(m_view.CardData().is_player ? HudKind::KillRecoverEnergy : HudKind::EnemyKillRecoverEnergy,
       BattleLabel(DocBattleLabelId::KillRecoverEnergy, {amount}));
}

void UnitTexts::ChangeKillNum(int32_t kills) {
  for (const KillStreak& streak : kKillStreaks) {
    if (streak.kills == kills) ShowAt(streak.placeOf, streak.kind, "", true);
  }
}

void UnitTexts::ShowEffectText(DocBattleLabelId label, bool isGood) {
  Show(HudKind::EffectTextHud, BattleLabel(label), isGood);
}

void UnitTexts::ShowShieldHud(std::string_view text) {
  Show(HudKind::Shield, text);
}

void UnitTexts::ShowDecreaseShieldHud(std::string_view text) {
  if (!IsOnHook()) Show(HudKind::DecreaedShield, text);
}

// In the usual case a text takes the layer and place of its own kind; only the kill streaks call
// ShowAt with another.
void UnitTexts::Show(HudKind kind, std::string_view text, bool isGood) {
  ShowAt(kind, kind, text, isGood);
}

// placeOf decides where the text goes, kind decides what the control shows there.
void UnitTexts::ShowAt(HudKind placeOf, HudKind kind, std::string_view text, bool isGood) {
  const RPGBattleManager* manager = RPGBattleManager::Instance();
  const RPGBattleHudConfig& config = AttackConfig().hudConfig;
  const int32_t layer = EntryOf(config.hudLayer, static_cast<int32_t>(placeOf));
  const int32_t place = EntryOf(config.hudPos, static_cast<int32_t>(placeOf));
  // A place of 0 in the configuration turns the kind off.
  if (!m_control || !manager || !manager->scene_camera || place == 0) return;
  // Place 1 is fixed at 1.5 above the unit's position; other places look up their offset in the
  // configuration.
  const Vector3 offset = place == 1 ? Vector3(0, 1.5f, 0) : OffsetOf(EntryOf(config.layerStartPosOffset, place).list);
  // The offset is added in the world, before the projection, so its size on the screen changes
  // with the camera.
  const Vector3 start = manager->scene_camera->WorldToScreen(m_view.GetNode().Position() + offset);
  m_control->ShowHud({kind, std::string(text), layer, m_view.CardData().is_player, isGood}, start);
}

void UnitTexts::PauseHud() {
  if (m_control) m_control->PauseOneCharacterAllHud();
}

void UnitTexts::RestartHud() {
  if (m_control) m_control->RestartOneCharacterAllHud();
}

void UnitTexts::FadeIn(bool realTime) {
  FadeHudIn(HudNode(), realTime, m_fade);
}

void UnitTexts::FadeOut(bool realTime) {
  const RPGBattleAttackConfig& config = AttackConfig();
  // Replace puts the new fade in the holder that FadeIn also uses, so the two don't work on the
  // node against each other.
  m_fade.Replace(FadeHudOut(HudNode(), config.hud_fade_out_duration, config.hud_fade_out_ease, realTime));
}

}  // namespace CardView
