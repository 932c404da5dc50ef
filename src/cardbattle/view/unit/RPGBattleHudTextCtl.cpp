/*
 * Shows the floating texts of one unit, such as damage, cures and kill streaks, through one widget
 * for each kind. ShowHud checks the request, loads a missing widget and works out the place;
 * AddHud then hands the text over, at once or after a wait that keeps min_interval between two
 * texts. The counters per layer limit how many texts stand there together. They go up when a
 * widget places a text and down when it reports the text's end.
 */
#include "cardbattle/view/unit/RPGBattleHudTextCtl.h"

#include <algorithm>

#include "assets/resources/ResMgr.h"
#include "base/runtime/Debuger.h"
#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/stage/RPGBattleManager.h"
#include "engine/device/Clock.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/values/Value.h"
#include "ui/widgets/hud/HUDTextRpgBattle.h"

namespace {

struct HudTemplate {
  EnumRPGBattleHudType kind;
  const char* name;
};

constexpr HudTemplate kHudTemplates[] = {
    {EnumRPGBattleHudType::PhysicalDamage, "RPGBattle/cobra_physical_damage_hudtext"},
    {EnumRPGBattleHudType::PhysicalCritical, "RPGBattle/cobra_physical_critical_hudtext"},
    {EnumRPGBattleHudType::Energy, "RPGBattle/cobra_energy_damage_hudtext"},
    {EnumRPGBattleHudType::Cure, "RPGBattle/cobra_cure_damage_hudtext"},
    {EnumRPGBattleHudType::KillRecoverEnergy, "RPGBattle/cobra_kill_recover_energy_hudtext"},
    {EnumRPGBattleHudType::EnemyKillRecoverEnergy, "RPGBattle/cobra_Enemy_kill_recover_energy_hudtext"},
    {EnumRPGBattleHudType::Shield, "RPGBattle/cobra_shield_hudtext"},
    {EnumRPGBattleHudType::EffectTextHud, "RPGBattle/cobra_effect_text_hudtext"},
    {EnumRPGBattleHudType::DoubleKill, "RPGBattle/cobra_double_kill_hudtext"},
    {EnumRPGBattleHudType::TripleKill, "RPGBattle/cobra_triple_kill_hudtext"},
    {EnumRPGBattleHudType::QuadraKill, "RPGBattle/cobra_quadra_kill_hudtext"},
    {EnumRPGBattleHudType::PentaKill, "RPGBattle/cobra_penta_kill_hudtext"},
    {EnumRPGBattleHudType::DecreaedShield, "RPGBattle/cobra_decreaed_shield_hudtext"},
    {EnumRPGBattleHudType::PentaKill2, "RPGBattle/cobra_penta_kill2_hudtext"}};

// Null for a kind without a row in the table; ShowHud uses this to turn such a text away before
// anything is loaded.
const char* HudTemplateOf(EnumRPGBattleHudType kind) {
  const auto found = std::ranges::find(kHudTemplates, kind, &HudTemplate::kind);
  return found == std::end(kHudTemplates) ? nullptr : found->name;
}

}  // namespace

RPGBattleHudTextCtl& RPGBattleHudTextCtl::AddAndInitHudCtl(Engine::Node& node, float min_interval) {
  RPGBattleHudTextCtl& control = *node.Add<RPGBattleHudTextCtl>();
  control.min_interval = min_interval;
  control.InitHudText();
  return control;
}

void RPGBattleHudTextCtl::InitHudText() {
  using enum EnumRPGBattleHudType;
  // These three kinds are fetched ahead; the others are loaded when first asked for.
  for (const EnumRPGBattleHudType kind : {PhysicalDamage, PhysicalCritical, EffectTextHud}) Load(kind);
  // Counts as a text just added, so with an interval of 0.2 s a text asked for 0.05 s after this
  // waits another 0.15 s.
  m_last_add_time = Engine::Clock::Time();
}

void RPGBattleHudTextCtl::Load(EnumRPGBattleHudType kind) {
  const auto arrive = [self = Engine::Ref(this), kind](Engine::Value, Engine::Node* node) {
    auto* widget = node ? node->GetBelow<HUDTextRpgBattle>(true) : nullptr;
    // A kind can be requested again while its first load is under way. The first widget to arrive
    // stays, and later copies are destroyed.
    if (!self || !widget || self->m_widgets[kind]) return Engine::DestroyNow(node);
    self->m_widgets[kind] = widget;
  };
  ResMgr::LoadEffect(HudTemplateOf(kind), arrive, {}, &GetNode());
}

void RPGBattleHudTextCtl::ShowHud(HudText text, Engine::Vector3 start_screen_pos) {
  const RPGBattleManager* manager = RPGBattleManager::Instance();
  const Engine::Camera* camera = manager ? manager->HudCamera() : nullptr;
  // Layers count from 1 up to the number of counters; AddHud relies on this check when it indexes
  // them.
  if (!camera || !HudTemplateOf(text.kind) || text.layer < 1 || text.layer > std::ssize(m_layerCounts)) return;
  if (!m_widgets[text.kind]) Load(text.kind);
  // A full layer drops the text instead of queueing it: with a maximum of 3 and three texts
  // standing, the fourth is lost.
  if (CountOnLayer(text.layer) >= CardView::EntryOf(CardView::AttackConfig().hudConfig.layerHudMaxCount, text.layer)) {
    return;
  }
  // Tested again because the load above may or may not have delivered already. If it has not, this
  // text is given up, and a later one can use the widget.
  if (!m_widgets[text.kind]) {
    return Debuger::LogError("This HUD Type don't excit or its Transform has something ERROR");
  }
  // The place is fixed now, so a text that has to wait appears where it was asked for, even if the
  // unit has moved on. Setting z to 0 keeps it in the plane of this node.
  Engine::Vector3 position = GetNode().ToLocal(camera->ScreenToWorld(start_screen_pos));
  position.z = 0;
  if (TimeToWait() <= 0) return AddHud(text, position);
  StartRoutine(AddHudLater(std::move(text), position));
}

// With an interval of 0.2 s, a last text at 10.0 and the clock at 10.05, 0.15 s are left; zero or
// less means go ahead.
float RPGBattleHudTextCtl::TimeToWait() const {
  return min_interval - (Engine::Clock::Time() - m_last_add_time);
}

// Waits in a loop, because several texts can wake together: the first one added restarts the
// interval, and the rest have to wait again.
Engine::Routine RPGBattleHudTextCtl::AddHudLater(HudText text, Engine::Vector3 position) {
  while (TimeToWait() > 0) co_await Engine::Seconds(TimeToWait());
  AddHud(text, position);
}

void RPGBattleHudTextCtl::AddHud(const HudText& text, Engine::Vector3 position) {
  HUDTextRpgBattle* widget = m_widgets[text.kind];
  // The widget is looked up afresh, as it may have been destroyed during the wait.
  if (!widget) return;
  // Effect texts get tone 1 if good and 2 if bad; other kinds get 0.
  const int32_t tone = text.kind != EnumRPGBattleHudType::EffectTextHud ? 0 : text.is_good ? 1 : 2;
  int32_t& count = m_layerCounts[text.layer - 1];
  // The widget places only the texts that it has taken, and reports the end of only those.
  const auto place = [&](Engine::Node* entry) {
    entry->SetLocalPosition(position);
    ++count;
  };
  widget->Add("", text.content, Engine::Colour::White, text.stay_dur_time, text.layer, place, text.is_left,
              {this, [&count] { --count; }}, tone);
  // Set even if the widget has not taken the text, so a refused one also starts the interval.
  m_last_add_time = Engine::Clock::Time();
}

// The stop is set on the widget class and names no unit, so it is not limited to the texts of one
// character.
void RPGBattleHudTextCtl::PauseOneCharacterAllHud() {
  HUDTextRpgBattle::SetHudNeedStop(true);
}

void RPGBattleHudTextCtl::RestartOneCharacterAllHud() {
  HUDTextRpgBattle::SetHudNeedStop(false);
}
