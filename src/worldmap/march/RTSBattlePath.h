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
  // The spacing for the next SetWayPoint, 0.005 unless it is set. 0 or less gives the way points alone.
  void SetPathSegment(float spacing) { m_segment = spacing; }

  // Moves the marker at the start, if the markers are shown.
  void SetStartPointPosition(Engine::Vector3 position);
  // Shows or hides the markers at both ends. It comes before SetWayPoint, which places only those that are shown.
  void SetStartEndPointVisible(bool visible);
  // Gives the markers their looks at an index, from 0. One that isn't there is a RangeError.
  void SetStartEndPointTexture(int32_t index);
  // The size of the markers at both ends.
  void SetStartEndPointScale(float scale);

  // Gives the line its look at an index, from 0. One that isn't there is a RangeError.
  void SetPathTexture(int32_t index);
  // How wide the line is.
  void SetPathWidth(float width);
  // The colour of the line.
  void SetPathColor(Engine::Colour colour);
  // Draws the line with the additional materials, too.
  void AddSubMaterial();
  // Draws the line with its own material alone.
  void RemoveSubMaterial();

  // The line has `alpha` up to `percent` of its length, which is 0 to 1, and `endAlpha` behind that. Later calls only
  // move that point, until ClearGradient.
  void SetGradientAlpha(float percent, float alpha, float startAlpha, float endAlpha);
  // Shows the whole line alike again.
  void ClearGradient();

  // Shows the line at once.
  void Show();
  // Hides the line at once.
  void Hide();
  // Shows the line and fades it in up to `endAlpha`, if Hide or FadeOut came last.
  void FadeIn(float seconds, float endAlpha, Engine::Ease ease);
  // Fades the line out down to `endAlpha` and hides it, unless Hide or FadeOut came last.
  void FadeOut(float seconds, float endAlpha, Engine::Ease ease);
  // Ends a fade where it is.
  void KillTweenAlpha();
  // Colours the markers. The line takes only the alpha.
  void SetRenderersColor(Engine::Colour colour);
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
