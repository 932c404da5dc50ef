/*
 * Floats numbers and words over a character and pools their labels. Add either merges a number
 * into a recent entry or takes one from the pool, lets the caller place it and puts it in m_list,
 * sorted by the start of its movement. OnFrame moves each entry along the curves, and Remove hides
 * the ended ones, returns them to m_unused and calls their callbacks. Pause and time scale are one
 * state for all HUDs. Callbacks may call back into the HUD, which decides the order of many steps
 * here.
 */
#include "ui/widgets/hud/HUDTextRpgBattle.h"

#include <algorithm>
#include <ranges>

#include "engine/canvas/Shadow.h"
#include "engine/content/Template.h"
#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/kit/KitFont.h"
#include "engine/kit/KitNodes.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/values/Curve.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "ui/widgets/text/MVUIGradient.h"
#include "ui/widgets/text/TextEffects.h"

namespace {

using Engine::Clock;
using Engine::Vector3;

// The lower limit for an entry's scale, which keeps it from reaching 0.
constexpr float kSmallestHudScale = 0.001f;
// Counted in game time from when the entry was first shown.
constexpr float kHudMergeSeconds = 1;

struct HudState {
  bool need_stop = false;
  float hud_time_scale = 1.1f;
};

HudState& Huds() {
  return Engine::FreshState<HudState>();
}

std::shared_ptr<Engine::Curve> HudCurve(Engine::CurveKey first, Engine::CurveKey last) {
  return std::make_shared<Engine::Curve>(std::vector{first, last});
}

std::optional<float> HudNumber(const Engine::Value& value) {
  const std::optional<double> number = value.AsDouble();
  return number ? std::optional(static_cast<float>(*number)) : std::nullopt;
}

// Rounds halves to the even neighbour: 2.5 gives "+2" and -3.5 gives "-4". The minus comes with
// the number, so only the plus is added.
std::string SignedText(float number) {
  return (number > 0 ? "+" : "") + Engine::ToText(Engine::ToInteger<int64_t>(Engine::RoundHalfEven(number)));
}

// The gradient replaces the colours of the label's vertices, alpha and all, so the canvas has to do the fading.
void FadeHudLabel(Engine::Text& label, float alpha) {
  HUDTextRpgBattle::GraphicAlpha(label, alpha);
  label.SetCanvasAlpha(alpha);
}

}  // namespace

// Keys are seconds and value. By default an entry rises 40 units in 3 seconds, stays opaque for
// the first second and fades out by the third, and grows to full size in a quarter of a second.
// The last keys match the default duration of 3.
HUDTextRpgBattle::HUDTextRpgBattle()
    : offsetCurve(HudCurve({0, 0}, {3, 40})),
      alphaCurve(HudCurve({1, 1}, {3, 0})),
      scaleCurve(HudCurve({0, 0}, {0.25f, 1})) {}

void HUDTextRpgBattle::Init() {
  Huds() = {false, Clock::TimeScale()};
}

void HUDTextRpgBattle::SetHudTimeScale(float scale) {
  Huds().hud_time_scale = scale;
}

void HUDTextRpgBattle::SetHudNeedStop(bool need_stop) {
  Huds().need_stop = need_stop;
}

Engine::Colour HUDTextRpgBattle::DocBattleLabelTarget(DocBattleLabelTargetType type) {
  constexpr std::array<Engine::Colour32, 4> kColours = {
      {{170, 195, 254}, {22, 91, 232}, {255, 156, 149}, {194, 5, 14}}};
  // The enum starts at 1, so EnemyTop, which is 3, reads index 2. A value outside 1 to 4 makes
  // at() throw; 0 wraps around to a huge index and throws too.
  return kColours.at(static_cast<size_t>(type) - 1);
}

void HUDTextRpgBattle::Add(std::string_view, const Engine::Value& obj, const Engine::Colour&, float stayDuration,
                           int32_t hudLayer, const Engine::Callback<void(Engine::Node*)>& transChange, bool is_left,
                           Engine::Callback<void()> delete_callback, int32_t is_in_dictionary) {
  if (!IsEnabled()) return;
  if (obj.IsNull()) throw Engine::ArgumentError("A floating text needs a value.");
  if (hudLayer < 1 || hudLayer > 3) throw Engine::ArgumentError("There is no HUD layer " + Engine::ToText(hudLayer));
  const std::optional<float> number = HudNumber(obj);
  // A merged number takes no entry, so its own stay time and delete callback are dropped.
  if (number && (*number == 0 || Merge(*number))) return;
  const EntryHandle entry = TakeEntry();
  if (!entry) return;
  entry->delete_callback = std::move(delete_callback);
  entry->stay = stayDuration;
  entry->val = number.value_or(0);
  // Invisible until the first Move, so it does not flash at a place it is about to leave.
  FadeHudLabel(*entry->label, 0);
  if ((is_in_dictionary == 1 || is_in_dictionary == 2) && entry->gradient) {
    using enum DocBattleLabelTargetType;
    // True when both sides agree: left with 1, or right with 2, gives the player's colours; left
    // with 2, or right with 1, gives the enemy's.
    const bool isPlayers = is_left == (is_in_dictionary == 1);
    entry->gradient->SetColorArray({DocBattleLabelTarget(isPlayers ? playerTop : EnemyTop),
                                    DocBattleLabelTarget(isPlayers ? playerBottom : EnemyBottom)});
  }
  entry->label->SetText(number ? SignedText(*number) : obj.Text());
  const auto isEarlier = [](const EntryHandle& a, const EntryHandle& b) { return Comparison(*a, *b) < 0; };
  // upper_bound puts an entry behind those with the same start, so equal ones keep the order of
  // their arrival.
  m_list.insert(std::ranges::upper_bound(m_list, entry, isEarlier), entry);
  transChange(&entry->label->GetNode());
  // Read only after transChange has placed the node, since Move adds the offset to this position.
  // The callback may have destroyed the label, hence the check.
  if (entry->label) entry->initPos = entry->label->GetNode().LocalPosition();
}

bool HUDTextRpgBattle::Merge(float number) {
  for (const EntryHandle& entry : m_list | std::views::reverse) {
    // Words have the value 0 and so match neither sign. Add has already sorted out a number of 0.
    const bool hasSameSign = number > 0 ? entry->val > 0 : entry->val < 0;
    if (!hasSameSign || !entry->label || entry->time + kHudMergeSeconds < Clock::Time()) continue;
    // The sum is kept unrounded and only its text is rounded. The entry's time is not renewed: one
    // shown at second 10 takes numbers until second 11, however many have joined.
    entry->val += number;
    entry->label->SetText(SignedText(entry->val));
    return true;
  }
  return false;
}

HUDTextRpgBattle::EntryHandle HUDTextRpgBattle::TakeEntry() {
  std::erase_if(m_unused, [](const EntryHandle& entry) { return !entry->label; });
  if (m_unused.empty()) m_unused.push_back(MakeEntry());
  // Even a null from MakeEntry is popped before it is checked, so no null stays in m_unused, where
  // the clean-up above would dereference it.
  EntryHandle entry = std::move(m_unused.back());
  m_unused.pop_back();
  if (!entry) return nullptr;
  entry->time = Clock::Time();
  entry->elapse = 0;
  entry->label->GetNode().SetActive(true);
  entry->label->GetNode().SetLocalScale(Vector3::One * kSmallestHudScale);
  return entry;
}

HUDTextRpgBattle::EntryHandle HUDTextRpgBattle::MakeEntry() {
  Engine::Node& node = *Engine::AddKitChild(GetNode(), entryTemplate ? &entryTemplate->Root() : nullptr);
  auto* label = node.Add<Engine::Text>();
  if (!label) {  // the template has a graphic of its own, as the log says
    Engine::DestroyNow(&node);
    return nullptr;
  }
  node.SetName(Engine::ToText(m_counter++));
  label->SetTakesHits(false);
  label->SetFont(trueTypeFont);
  label->SetFontSize(fontSize);
  label->SetStyle(fontStyle);
  label->SetColour(gradienBottom);
  label->SetHorizontal(Engine::HorizontalOverflow::Overflow);
  label->SetVertical(Engine::VerticalOverflow::Overflow);
  label->SetAnchor(Engine::TextAnchor::MiddleCentre);

  auto entry = std::make_shared<Entry>();
  entry->label = label;
  // The template may bring its own gradient or outline, which is then reused instead of doubled.
  entry->gradient = &Widgets::FindOrAddEffect<MVUIGradient>(node);
  entry->gradient->SetColorArray({gradientTop, gradienBottom});
  auto& outline = Widgets::FindOrAddEffect<Engine::Outline>(node);
  outline.SetEffectColour(effectColor);
  outline.SetDistance({1, -1});
  return entry;
}

void HUDTextRpgBattle::OnFrame() {
  if (Huds().need_stop || m_list.empty()) return;
  // The engine's time scale counts only through the copy that Init took. A frame of 0.02 seconds
  // at a HUD scale of 1.1 moves the entries by 0.022.
  const float seconds = Clock::UnscaledDelta() * Huds().hud_time_scale;
  // Their callbacks may add entries and disable the HUD, so the ended ones are told when all have moved.
  std::vector<EntryHandle> ended;
  for (const EntryHandle& entry : m_list | std::views::reverse) {
    if (!Move(*entry, seconds)) ended.push_back(entry);
  }
  for (const EntryHandle& entry : ended) Remove(entry);
}

// False when the entry has ended.
bool HUDTextRpgBattle::Move(Entry& entry, float seconds) const {
  entry.elapse += seconds;
  // Stays 0 during the stay time. With a stay of 1 and a duration of 3 the entry waits until 1 and
  // ends once elapse exceeds 4. The default scale curve starts at 0, so a waiting entry is nearly
  // invisible.
  const float time = std::max(entry.elapse - entry.stay, 0.0f);
  if (!entry.label || time > duration) return false;
  // A missing curve counts as 0, so without an alpha curve the entry cannot be seen.
  const auto at = [time](const std::shared_ptr<Engine::Curve>& curve) { return curve ? curve->At(time) : 0; };
  FadeHudLabel(*entry.label, at(alphaCurve));
  Engine::Node& node = entry.label->GetNode();
  node.SetLocalScale(Vector3::One * std::max(at(scaleCurve), kSmallestHudScale));
  // Computed from the initial position each time, so nothing adds up over the frames.
  node.SetLocalPosition(entry.initPos + (is_horizontal ? Vector3::Right : Vector3::Up) * at(offsetCurve));
  return true;
}

void HUDTextRpgBattle::Remove(const EntryHandle& entry) {
  // An earlier callback in the same frame may have disabled the HUD and removed this entry
  // already; then its callback must not run twice. The reference must not point into m_list, which
  // is changed here, so callers pass elements of their own vectors.
  if (std::erase(m_list, entry) == 0) return;
  if (entry->label) entry->label->GetNode().SetActive(false);
  // Taken out before the entry returns to the pool, because the callback may call Add, which can
  // reuse this very entry and store a new callback in it.
  const Engine::Callback<void()> callback = std::exchange(entry->delete_callback, {});
  m_unused.push_back(entry);
  Engine::Guarded(callback);
}

void HUDTextRpgBattle::OnEnabled() {
  if (!font) return;
  // Moves the old font field over to its successors and clears it below, so this happens once. A
  // dynamic font replaces trueTypeFont and the style; another one fills bitmapFont only if that is
  // empty.
  if (font->IsDynamic()) {
    trueTypeFont = font->DynamicFont();
    fontStyle = font->Style();
  } else if (!bitmapFont) {
    bitmapFont = font;
  }
  font = nullptr;
}

void HUDTextRpgBattle::OnDisabled() {
  // A copy, since Remove erases from m_list while this loop runs.
  const std::vector<EntryHandle> shown = m_list;
  for (const EntryHandle& entry : shown | std::views::reverse) Remove(entry);
}

Engine::Font* HUDTextRpgBattle::ambigiousFont() const {
  if (trueTypeFont) return trueTypeFont;
  return bitmapFont ? bitmapFont.Get() : font.Get();
}

void HUDTextRpgBattle::SetAmbigiousFont(Engine::Object* value) {
  auto* anyFont = dynamic_cast<Engine::Font*>(value);
  if (!anyFont) return;
  // Exactly one of the two is set and the other cleared, so ambigiousFont returns the font given
  // last.
  bitmapFont = dynamic_cast<Engine::KitFont*>(anyFont);
  trueTypeFont = bitmapFont ? nullptr : anyFont;
  font = nullptr;
}

int32_t HUDTextRpgBattle::Comparison(const Entry& a, const Entry& b) {
  // Gives 1, 0 or -1: starts of 5 and 3 give 1 - 0, equal starts give 0 - 0.
  return (a.movementStart() > b.movementStart()) - (a.movementStart() < b.movementStart());
}

void HUDTextRpgBattle::GraphicAlpha(Engine::Graphic& graphic, float alpha) {
  Engine::Colour colour = graphic.GetColour();
  colour.a = alpha;
  graphic.SetColour(colour);
}
