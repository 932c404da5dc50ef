/*
 * Turns way points into a finely divided line on the ground and controls its looks, its end
 * markers and its fades. The methods that draw reach the line through a lookup of parts that runs
 * once, on creation or at the first call that needs it. The renderer's gradient is what is drawn
 * now, while m_gradient keeps the stepped alpha across calls. m_hiding holds the latest wish to
 * show or hide, even while a fade still runs.
 */
#include "worldmap/march/RTSBattlePath.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/scene/NodeSearch.h"
#include "engine/motion/Tweens.h"
#include "engine/render/EffectRenderers.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Node.h"
#include "engine/values/Numbers.h"
#include "worldmap/march/TextureOffsetAnimation.h"

using Engine::Colour;
using Engine::Node;
using Engine::Vector3;

namespace {

constexpr float kPathLineHeight = 0.002f;
constexpr size_t kMostPathLinePoints = 1000000;

// The spacing, widened where the line would have too many points. Every leg may add one point by rounding.
double BoundedSpacing(const std::vector<Vector3>& wayPoints, double spacing) {
  double length = 0;
  for (size_t i = 1; i < wayPoints.size(); ++i) length += Vector3::Distance(wayPoints[i - 1], wayPoints[i]);
  // A leg gives at most its length / spacing + 1 points, so one point for each way point is set
  // aside. Two way points 10000 apart at 0.005 would give 2,000,000 points; the spacing becomes
  // 10000 / 999998, about 0.01.
  return std::max(spacing, length / static_cast<double>(kMostPathLinePoints - wayPoints.size()));
}

std::vector<Vector3> DivideLegs(const std::vector<Vector3>& wayPoints, float wantedSpacing) {
  // Negated so that NaN counts as no spacing, too. The limit on way points keeps the unsigned
  // subtraction in BoundedSpacing above zero.
  if (!(wantedSpacing > 0) || wayPoints.empty() || wayPoints.size() >= kMostPathLinePoints) return wayPoints;
  const double spacing = BoundedSpacing(wayPoints, wantedSpacing);
  std::vector<Vector3> points;
  for (size_t i = 1; i < wayPoints.size(); ++i) {
    const Vector3 from = wayPoints[i - 1], to = wayPoints[i];
    const double step = spacing / Vector3::Distance(from, to);
    points.push_back(from);
    // The far end is left to the next leg or the last push_back: a leg of 1 at 0.4 gives 0, 0.4
    // and 0.8 here. Two way points on one spot make the step infinite, which ends the loop at
    // once.
    for (int32_t n = 1; step > 0 && static_cast<float>(n * step) < 1; ++n) {
      points.push_back(Vector3::Lerp(from, to, static_cast<float>(n * step)));
    }
  }
  points.push_back(wayPoints.back());
  return points;
}

template <class T>
T* PathLookAt(const std::vector<Engine::Ref<T>>& list, int32_t index, const char* name) {
  if (index >= 0 && index < std::ssize(list)) return list[index];
  throw Engine::RangeError(std::string(name) + " of the path line has no entry " + Engine::ToText(index) + ".");
}

Engine::SpriteRenderer* SpriteOfMarker(const Node* marker) {
  return marker ? marker->Get<Engine::SpriteRenderer>() : nullptr;
}

}  // namespace

void RTSBattlePath::FindParts() {
  // The flag is set before the search, so a part that is missing now isn't looked for again.
  // Line() runs this first, so the initial width is read before SetPathWidth can change it.
  if (std::exchange(m_hasFoundParts, true)) return;
  Node& node = GetNode();
  m_line_renderer = node.Get<Engine::LineRenderer>();
  m_start_point_trans = GetTrans(&node, "start_point");
  m_end_point_trans = GetTrans(&node, "end_point");
  m_tex_off_anim = node.Get<TextureOffsetAnimation>();
  if (m_line_renderer) {
    m_init_width_mul = m_line_renderer->widthMultiplier;
    m_line_renderer->liesOnGround = true;
  }
  if (m_start_point_trans) m_start_end_point_origin_scale = m_start_point_trans->LocalScale();
}

Engine::LineRenderer& RTSBattlePath::Line() {
  FindParts();
  return *m_line_renderer;
}

template <class Work>
void RTSBattlePath::ForEachMarker(const Work& work) {
  FindParts();
  if (m_start_point_trans) work(*m_start_point_trans);
  if (m_end_point_trans) work(*m_end_point_trans);
}

void RTSBattlePath::SetWayPoint(std::optional<std::vector<Vector3>> wayPoints) {
  if (!wayPoints) return;
  for (Vector3& point : *wayPoints) point.y = kPathLineHeight;
  Line().SetPoints(DivideLegs(*wayPoints, m_segment));
  // An empty list gives the line no points, but leaves the markers and m_hasPoints as they were.
  if (wayPoints->empty()) return;
  m_hasPoints = true;
  SetStartPointPosition(wayPoints->front());
  if (m_start_end_point_visible && m_end_point_trans) m_end_point_trans->SetPosition(wayPoints->back());
}

void RTSBattlePath::SetStartPointPosition(Vector3 position) {
  // Needs no FindParts: the flag is only true after SetStartEndPointVisible, which has run it.
  if (m_start_end_point_visible && m_start_point_trans) m_start_point_trans->SetPosition(position);
}

void RTSBattlePath::SetStartEndPointVisible(bool visible) {
  m_start_end_point_visible = visible;
  ForEachMarker([&](Node& marker) { marker.SetActive(visible); });
}

void RTSBattlePath::SetStartEndPointTexture(int32_t index) {
  // Both looks are fetched before either marker changes, so an index that only one list has
  // changes nothing.
  Engine::Sprite* start = PathLookAt(m_start_point_texture_list, index, "m_start_point_texture_list");
  Engine::Sprite* end = PathLookAt(m_end_point_texture_list, index, "m_end_point_texture_list");
  FindParts();
  if (auto* renderer = SpriteOfMarker(m_start_point_trans)) renderer->SetSprite(start);
  if (auto* renderer = SpriteOfMarker(m_end_point_trans)) renderer->SetSprite(end);
}

void RTSBattlePath::SetStartEndPointScale(float scale) {
  // Scales the size found at first, not the current one, so calls don't add up: 2 and then 3 gives
  // three times. Both markers use the start marker's size.
  ForEachMarker([&](Node& marker) { marker.SetLocalScale(m_start_end_point_origin_scale * scale); });
}

void RTSBattlePath::SetPathTexture(int32_t index) {
  // Starts from the line's present block, to keep the tiling and offset that
  // TextureOffsetAnimation writes there.
  Engine::PropertyValues block = Line().Block();
  block.SetTexture("_MainTex", PathLookAt(m_texture_list, index, "m_texture_list"));
  Line().SetBlock(block);
}

void RTSBattlePath::SetPathWidth(float width) {
  Line().widthMultiplier = width;
  // A wider line gets longer dashes, so that they keep their proportions.
  const float tiling = m_init_width_mul / width;
  // With an initial width of 1, a width of 2 gives 0.5 and turns a tiling of 12 into 6. A width of
  // 0 gives no finite value and leaves the multiplier alone.
  if (m_tex_off_anim && std::isfinite(tiling)) m_tex_off_anim->TilingXMultiplier = tiling;
}

void RTSBattlePath::SetPathColor(Colour colour) {
  Line().SetGradient({colour, colour});
  if (!m_gradient) return;
  // The plain gradient above has replaced the steps. Its colour keys go into m_gradient, whose own
  // alphas then win over that of `colour`.
  m_gradient->SetKeys(Line().GetGradient().ColourKeys(), m_gradient->AlphaKeys());
  Line().SetGradient(*m_gradient);
}

void RTSBattlePath::AddSubMaterial() {
  if (m_sub_material_list.empty()) return;
  std::vector<Engine::Ref<Engine::Material>> materials{Line().SharedMaterial()};
  materials.insert(materials.end(), m_sub_material_list.begin(), m_sub_material_list.end());
  Line().SetSharedMaterials(std::move(materials));
}

void RTSBattlePath::RemoveSubMaterial() {
  if (!m_sub_material_list.empty()) Line().SetSharedMaterials({Line().SharedMaterial()});
}

void RTSBattlePath::SetGradientAlpha(float percent, float alpha, float startAlpha, float endAlpha) {
  if (!m_hasPoints) return;
  Engine::LineRenderer& line = Line();
  if (!m_gradient) {
    m_gradient.emplace().mode = Engine::GradientMode::Stepped;
    // The middle key is moved to `percent` below. With alpha 0, endAlpha 1 and percent 0.25, the
    // first quarter of the line is hidden.
    m_gradient->SetKeys(line.GetGradient().ColourKeys(), {{startAlpha, 0}, {alpha, 0}, {endAlpha, 1}});
  }
  m_gradient->MoveAlphaKey(1, std::isnan(percent) ? 0 : percent);
  line.SetGradient(*m_gradient);
}

void RTSBattlePath::ClearGradient() {
  m_gradient.reset();
  Engine::Gradient gradient;
  gradient.SetKeys(Line().GetGradient().ColourKeys(), {{1, 0}, {1, 1}});
  Line().SetGradient(gradient);
}

void RTSBattlePath::Show() {
  // A fade out that went on would change the alpha again and then hide the node.
  KillTweenAlpha();
  m_hiding = false;
  GetNode().SetActive(true);
  SetRenderersColor(Colour::White);
}

void RTSBattlePath::Hide() {
  KillTweenAlpha();
  m_hiding = true;
  GetNode().SetActive(false);
}

void RTSBattlePath::FadeIn(float seconds, float endAlpha, Engine::Ease ease) {
  if (!m_hiding) return;
  Show();
  Fade(0, endAlpha, seconds, ease, &RTSBattlePath::SetRenderersColor);
}

void RTSBattlePath::FadeOut(float seconds, float endAlpha, Engine::Ease ease) {
  // Set when the fade starts, not when it ends, so that a second FadeOut is ignored and FadeIn can
  // interrupt the first.
  if (std::exchange(m_hiding, true)) return;
  // SetRenderersColor would replace the steps by one alpha and bring back the travelled part, so a
  // stepped line fades only its last key.
  Fade(1, endAlpha, seconds, ease, m_gradient ? &RTSBattlePath::SetRenderEndColor : &RTSBattlePath::SetRenderersColor);
  m_alpha_tween->OnComplete({this, &RTSBattlePath::Hide});
}

void RTSBattlePath::Fade(float from, float to, float seconds, Engine::Ease ease, void (RTSBattlePath::*apply)(Colour)) {
  KillTweenAlpha();
  const auto show = [this, apply](float alpha) { (this->*apply)({1, 1, 1, alpha}); };
  m_alpha_tween = Engine::Tweens::Count(from, to, seconds, {this, show})->SetEase(ease)->SetTarget(this);
}

void RTSBattlePath::KillTweenAlpha() {
  if (const Engine::TweenHandle fade = std::exchange(m_alpha_tween, nullptr)) fade->Kill();
}

void RTSBattlePath::SetRenderersColor(Colour colour) {
  Colour own = Line().StartColour();
  own.a = colour.a;
  Line().SetGradient({own, own});
  TintMarkers(colour);
}

void RTSBattlePath::SetRenderEndColor(Colour colour) {
  Engine::Gradient gradient = Line().GetGradient();
  std::vector<Engine::AlphaKey> alphas = gradient.AlphaKeys();
  if (alphas.empty()) alphas = {{1, 0}, {1, 1}};
  // Only the line's gradient changes, not m_gradient: alphas of 0, 0, 1 are drawn as 0, 0, 0.5 at
  // half alpha, and the next SetGradientAlpha restores the 1.
  alphas.back().alpha = colour.a;
  gradient.SetKeys(gradient.ColourKeys(), std::move(alphas));
  Line().SetGradient(gradient);
  TintMarkers(colour);
}

void RTSBattlePath::TintMarkers(Colour colour) {
  ForEachMarker([&](Node& marker) {
    if (auto* renderer = SpriteOfMarker(&marker)) renderer->colour = colour;
  });
}
