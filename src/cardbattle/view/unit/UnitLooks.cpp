/*
 * Writes a unit's condition into the shader properties of its model and can take it back for the
 * next battle. CollectRenderers has to run before the light or the rim is used, since both work on
 * the list it makes, and again when the model's skins change. Each kind of tween has its own
 * holder, so a new one replaces only its own kind. The flags and the list of switched looks record
 * what RestoreModel must undo.
 */
#include "cardbattle/view/unit/UnitLooks.h"

#include <utility>

#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/unit/RPGBattleCharacter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "ui/facade/scene/MaterialValues.h"
#include "worldmap/looks/GlobalColor.h"

namespace CardView {
namespace {

using UiFacade::Store;

constexpr const char* kBrightness = "_OColor_I";
constexpr const char* kRimIntensity = "_SkillStateRimIntensity";

// An inactive child is passed over with all that is below it. "Revise" is the exception, because
// the body can be inactive while it waits for its entrance.
void CollectSkins(const Node& node, std::vector<Ref<Engine::Renderer>>& skins) {
  for (auto* skin : node.GetAll<Engine::SkinnedMeshRenderer>()) skins.emplace_back(skin);
  for (const Node* child : node.Children()) {
    if (child->IsActive() || child->Name() == "Revise") CollectSkins(*child, skins);
  }
}

}  // namespace

void UnitLooks::CollectRenderers() {
  m_renderers.clear();
  CollectSkins(m_view.GetNode(), m_renderers);
}

void UnitLooks::RestoreModel() {
  // Kill(true) takes a tween to its end values, so a model that is still red doesn't keep the
  // tint.
  m_redden.Kill(true);
  // Switch erases from m_switchedOn, so the loop runs over a list taken out of the member
  // beforehand.
  for (const Look look : std::exchange(m_switchedOn, {})) Switch(look, false);
  if (m_wasCloaked) SetCloak(false, true);
  // What follows undoes the light and the rim: each tween back to normal is started and then
  // completed on the spot.
  if (!m_wasLit) return;
  ShowNormal();
  m_light.Kill(true);
  TweenRim(0);
  m_rim.Kill(true);
}

void UnitLooks::End() {
  // Without the argument the tweens stop where they are; putting the model right is left to
  // RestoreModel.
  for (OwnedTweens* tweens : {&m_redden, &m_light, &m_rim, &m_cloak}) tweens->Kill();
}

void UnitLooks::Redden() {
  const RPGBattleAttackConfig& config = AttackConfig();
  m_redden.Replace(UiFacade::BlendSkins(m_view.GetNode(), "_RColor", Engine::Colour::Red, Engine::Colour::White,
                                        config.character_redden_duration.AsFloat(),
                                        EaseNamed(config.character_redden_ease)));
}

void UnitLooks::ShowLight() {
  m_wasLit = true;
  m_light.Kill();
  for (Engine::Renderer* renderer : m_renderers) {
    if (renderer) m_light.Add(GlobalColor::TweenSingleLight(*renderer));
  }
}

void UnitLooks::ShowNormal() {
  m_light.Kill();
  for (Engine::Renderer* renderer : m_renderers) {
    if (renderer) m_light.Add(GlobalColor::TweenSingleDefault(*renderer));
  }
}

void UnitLooks::Fresnel() {
  // An older pulse would otherwise still wake up and turn the rim off in the middle of the new
  // one.
  m_pulse.Stop();
  if (!m_renderers.empty()) m_pulse = m_view.Run(Pulse());
}

// The rim takes 0.2 seconds to reach 2 and starts back one second after the beginning, so it stays
// full for about 0.8.
Engine::Routine UnitLooks::Pulse() {
  TweenRim(2);
  co_await Engine::RealSeconds(1);
  TweenRim(0);
}

void UnitLooks::TweenRim(float intensity) {
  m_rim.Kill();
  for (Engine::Renderer* renderer : m_renderers) {
    const auto tween = renderer ? UiFacade::TweenValue(*renderer, Store::Own, kRimIntensity, intensity, 0.2f) : nullptr;
    // Unscaled, because the close-up sets the time scale to 0 and the rim would never light up.
    if (tween) m_rim.Add(tween->SetEase(Engine::Ease::Linear)->SetUnscaled());
  }
}

void UnitLooks::SetShine(bool on) {
  auto* first = m_view.GetNode().GetBelow<Engine::Renderer>();
  if (first) UiFacade::SetValue(*first, Store::Own, kBrightness, on ? AttackConfig().shineValue.AsFloat() : 1.0f);
}

void UnitLooks::SetCloak(bool on, bool atOnce) {
  m_wasCloaked = true;
  m_cloak.Kill();
  // Cloaked skins go to 0.3 and uncloaked ones back to 1. A duration of 0 applies the value at
  // once, as RestoreModel needs.
  for (const auto& tween : UiFacade::TweenOwnFloats(m_view.GetNode(), "_AlphaCof", on ? 0.3f : 1, atOnce ? 0 : 0.2f)) {
    m_cloak.Add(tween);
  }
}

void UnitLooks::Switch(Look look, bool on) {
  // A look may have several rows, and all of them are applied: Frozen sets three properties. The
  // table is built on each call since the value for Dark comes from the configuration.
  const struct {
    Look look;
    const char* property;
    float on, off;
  } values[] = {{Look::Stone, "_Stone", 1, 0},
                {Look::Frozen, kBrightness, 3, 1},
                {Look::Frozen, "_Stone", 1, 0},
                {Look::Frozen, "_STTexTile", 0.2f, 1},
                {Look::Dark, kBrightness, AttackConfig().ultimateSkillCharacterDarkValue.AsFloat(), 1}};
  // Erasing first keeps a look in the list at most once, even when it is switched on twice.
  std::erase(m_switchedOn, look);
  if (on) m_switchedOn.push_back(look);
  for (const auto& value : values) {
    if (value.look == look) MVUI::SetAllMaterialFloat(&m_view.GetNode(), value.property, on ? value.on : value.off);
  }
}

}  // namespace CardView
