/*
 * Moves map objects, plays monster states, shakes cameras and lays out the footprints of marches.
 * SetMoveFootprint compares the distance with the fade length and lets a FootprintTrail show
 * either one whole sprite or two fading ends. Both ways prefer a ready material from
 * MarchMoveFootMaterials and otherwise set up the renderer's own one. Movements share one tween
 * id, through which a new one replaces the one before.
 */
#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/device/Clock.h"
#include "engine/device/Log.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Sprite.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Numbers.h"
#include "ui/facade/kit/OlderWidgets.h"
#include "worldmap/effects/CameraEffects.h"
#include "worldmap/map/MVMapUtil.h"
#include "worldmap/map/MapNodes.h"
#include "worldmap/map/MarchMoveFootMaterials.h"

using Engine::Node;
using Engine::SpriteDrawMode;
using Engine::SpriteRenderer;
using Engine::Vector3;

namespace {

// part / whole, from 0 to 1. Nothing of nothing is 0.
float ClampedShare(float part, float whole) {
  // 5 / 0 is infinity and ends as 1, but 0 / 0 is NaN, which a clamp would let through.
  const float share = part / whole;
  return std::isnan(share) ? 0 : std::clamp(share, 0.0f, 1.0f);
}

// Lays out the sprites of one march's footprints.
struct FootprintTrail {
  Node& root;
  std::string_view spriteName;
  float angle, speed;

  void ShowWhole(Vector3 source, Vector3 target, float length) const {
    MVUI::SetTab(&root, "short_tab_status");
    SpriteRenderer& sprite = Place("short_tab_status/footprint_sp", (source + target) / 2);
    if (Engine::Material* preset = Preset(true, 0)) {
      // Read before the size is replaced, so that only the length changes.
      const float height = sprite.Size().y;
      // An earlier pass through the branch below may have left a stretched scale, which would
      // lengthen the tiled sprite again.
      sprite.GetNode().SetLocalScale(Vector3::One);
      sprite.SetDrawMode(SpriteDrawMode::Tiled);
      sprite.SetSize({length, height});
      sprite.SetSharedMaterial(preset);
      return;
    }
    // A length of 10 over a sprite 2.5 wide gives 4, used both as the scale along x and as the
    // material's _Repeat.
    const float repeat = length / WidthOf(sprite);
    sprite.SetDrawMode(SpriteDrawMode::Simple);
    sprite.GetNode().SetLocalScale({repeat, 1, 1});
    Scroll(sprite, repeat);
  }

  void ShowEnds(Vector3 source, Vector3 target, float length, float fadeLength) const {
    MVUI::SetTab(&root, "long_tab_status");
    // Each end is centred half a fade length inside the trail: with length 100 and fade length 20
    // the share is 0.1, so the centres lie at 10% and 90% of the way.
    const float share = ClampedShare(fadeLength * 0.5f, length);
    SpriteRenderer& left = Place("long_tab_status/left_sp", source + (target - source) * share);
    // Measured once, since both ends show the same sprite.
    const float repeat = fadeLength / WidthOf(left);
    FadeEnd(left, repeat, 1);
    FadeEnd(Place("long_tab_status/right_sp", target + (source - target) * share), repeat, 0);
  }

 private:
  SpriteRenderer& Place(std::string_view path, Vector3 position) const {
    Node& node = WorldMap::RequireNode(&root, path);
    MVMapUtil::SetMapSprite(&node, spriteName);
    // Must follow SetMapSprite, which puts the node at the sprite's remembered place.
    node.SetLocalPosition(position);
    node.SetLocalEuler({90, angle, 0});
    return WorldMap::RequireSpriteRenderer(node);
  }

  void FadeEnd(SpriteRenderer& sprite, float repeat, int32_t direction) const {
    sprite.GetNode().SetLocalScale({repeat, 1, 1});
    // A preset is shared and used as it is; only the renderer's own material receives the repeat,
    // speed and fade direction.
    if (Engine::Material* preset = Preset(false, direction)) {
      sprite.SetDrawMode(SpriteDrawMode::Simple);
      sprite.SetSharedMaterial(preset);
    } else if (Engine::Material* own = Scroll(sprite, repeat)) {
      own->SetFloat("_FadeDir", static_cast<float>(direction));
    }
  }

  Engine::Material* Preset(bool isWhole, int32_t direction) const {
    const MarchMoveFootMaterials* presets = MarchMoveFootMaterials::Instance();
    // Null without an instance too, which sends the callers to their fallback.
    return presets ? presets->GetMoveFootMaterial(isWhole, Engine::ToInteger(speed), direction) : nullptr;
  }

  // Returns the renderer's own material, if it has one.
  Engine::Material* Scroll(SpriteRenderer& sprite, float repeat) const {
    Engine::Material* own = sprite.OwnMaterial();
    if (!own) return nullptr;
    own->SetFloat("_Repeat", repeat);
    own->SetFloat("_Speed", speed);
    return own;
  }

  float WidthOf(const SpriteRenderer& renderer) const {
    const float width = renderer.GetSprite() ? renderer.GetSprite()->GetRectangle().width : 0;
    // The width is a divisor, so a missing sprite or a zero width must not get past this point.
    if (width > 0) return width;
    throw Engine::NullReference("The footprint sprite \"" + std::string(spriteName) + "\" is missing or has no width");
  }
};

constexpr int64_t kActionMove = 0x6D617263;  // the id of these tweens

}  // namespace

void MVMapUtil::StopActionMove(Node& trans) {
  Engine::Tweens::Kill(&trans, false, kActionMove);
}

void MVMapUtil::SetActionMove(Node& trans, Vector3 scouce_pos, Vector3 target_pos, bool change_pos, float time_left,
                              float cost_time) {
  StopActionMove(trans);
  // With 3 of 10 seconds left the node jumps to 0.7 of the way. More time left than the whole cost
  // puts it at the start.
  if (change_pos) trans.SetLocalPosition(Vector3::Lerp(scouce_pos, target_pos, 1 - ClampedShare(time_left, cost_time)));
  // Starts from where the node is now, so `scouce_pos` has no effect unless `change_pos` is set.
  Engine::Tweens::MoveLocalTo(&trans, target_pos, time_left)->SetEase(Engine::Ease::Linear)->SetId(kActionMove);
}

void MVMapUtil::SetMonsterStatus(Node& trans, int32_t status) {
  auto* animator = trans.GetBelow<Engine::Animator>();
  if (!animator) return;
  const Engine::EnumMember* known = Engine::EnumOf<DRAGON_FIGHT_STATUS>().Find(status);
  // An unknown number plays the idle state.
  const std::string state = known ? known->name : "monster_idle";
  animator->Play(state);
  if (static_cast<DRAGON_FIGHT_STATUS>(status) == DRAGON_FIGHT_STATUS::monster_die) {
    Engine::Log::Info(Engine::ToText(Engine::Clock::RealTime()) + ">play " + state);  // in the form of MVUtil.Log
  }
}

void MVMapUtil::ShakeCamera(Node& trans, float duration, Vector3 strength, int32_t vibrato) {
  // A node without a CameraShake is left alone.
  if (auto* shake = trans.Get<CameraShake>()) shake->Shake(duration, strength, vibrato);
}

void MVMapUtil::SetMoveFootprint(Node& trans, Text sp_name, Vector3 source_pos, Vector3 target_pos,
                                 float rotation_angle, float distance, float speed, float fade_dis) {
  const FootprintTrail trail{trans, sp_name, rotation_angle, speed};
  // With a fade distance of 20, a distance of 39 is shown whole and one of 40 as two ends.
  if (distance < 2 * fade_dis) {
    trail.ShowWhole(source_pos, target_pos, distance);
  } else {
    trail.ShowEnds(source_pos, target_pos, distance, fade_dis);
  }
}
