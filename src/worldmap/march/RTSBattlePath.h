#pragma once

#include <optional>
#include <vector>

#include "engine/motion/Tween.h"
#include "engine/render/Gradient.h"
#include "engine/scene/Component.h"

namespace Engine {
class LineRenderer;
class Material;
class Sprite;
class Texture;
}  // namespace Engine
class TextureOffsetAnimation;

// The colours of a march's route.
enum class EnumRTSBattlePathColor : int32_t { Self, OnDrag, Enemy, Alert };

// The route of a march or a worker on the ground: the line renderer of its node, and the markers "start_point" and
// "end_point" below it. A stepped alpha gradient dims or hides the part that has been travelled. Markers may be
// missing; without a line renderer whatever needs one throws NullReference.
class RTSBattlePath final : public Engine::Component {
 public:
  // The looks of the line, which SetPathTexture picks by their index.
  std::vector<Engine::Ref<Engine::Texture>> m_texture_list;
  // The looks of the markers at its ends, which SetStartEndPointTexture picks by their index.
  std::vector<Engine::Ref<Engine::Sprite>> m_start_point_texture_list, m_end_point_texture_list;
  // More materials for the line, which AddSubMaterial adds.
  std::vector<Engine::Ref<Engine::Material>> m_sub_material_list;

  // In the world; the line lies just above height 0. Each leg is divided by the spacing, as a gradient needs points.
  void SetWayPoint(std::optional<std::vector<Engine::Vector3>> wayPoints);
  void SetPathSegment(float spacing) { m_segment = spacing; }  // 0 or less gives the way points alone

  // Moves the marker at the start.
  void SetStartPointPosition(Engine::Vector3 position);
  // Shows or hides the markers at both ends.
  void SetStartEndPointVisible(bool visible);
  void SetStartEndPointTexture(int32_t index);  // throws RangeError
  // The size of the markers at both ends.
  void SetStartEndPointScale(float scale);

  void SetPathTexture(int32_t index);  // throws RangeError
  // How wide the line is.
  void SetPathWidth(float width);
  // The colour of the line.
  void SetPathColor(Engine::Colour colour);
  // Draws the line with the additional materials, too.
  void AddSubMaterial();
  // Draws the line with its own material alone.
  void RemoveSubMaterial();

  // The line has `alpha` up to that part of its length. Later calls only move that point, until ClearGradient.
  void SetGradientAlpha(float percent, float alpha, float startAlpha, float endAlpha);
  // Shows the whole line alike again.
  void ClearGradient();

  // Shows the line at once.
  void Show();
  // Hides the line at once.
  void Hide();
  void FadeIn(float seconds, float endAlpha, Engine::Ease ease);   // only while it is hidden or fading out
  void FadeOut(float seconds, float endAlpha, Engine::Ease ease);  // only while it isn't
  // Ends a fade where it is.
  void KillTweenAlpha();
  void SetRenderersColor(Engine::Colour colour);  // the line takes only its alpha
  // Colours the route like SetRenderersColor, but the line takes the alpha only at its end.
  void SetRenderEndColor(Engine::Colour colour);

  void OnCreated() override { FindParts(); }

  static void Describe(Engine::TypeInfo<RTSBattlePath>& type);

 private:
  // Callers may set a line up before it is first shown, so every operation makes sure of its parts.
  void FindParts();
  Engine::LineRenderer& Line();
  template <class Work>
  void ForEachMarker(const Work& work);
  void TintMarkers(Engine::Colour colour);
  void Fade(float from, float to, float seconds, Engine::Ease ease, void (RTSBattlePath::*apply)(Engine::Colour));

  bool m_hasFoundParts = false;
  Engine::Ref<Engine::LineRenderer> m_line_renderer;
  Engine::Ref<Engine::Node> m_start_point_trans, m_end_point_trans;
  Engine::Ref<TextureOffsetAnimation> m_tex_off_anim;
  float m_init_width_mul = 1;
  Engine::Vector3 m_start_end_point_origin_scale{1, 1, 1};

  float m_segment = 0.005f;
  bool m_hasPoints = false;
  bool m_start_end_point_visible = false;
  bool m_hiding = false;
  Engine::TweenHandle m_alpha_tween;
  std::optional<Engine::Gradient> m_gradient;  // with the alpha keys start, middle and end
};
