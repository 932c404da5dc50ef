/*
 * Ties the curves of a clip to fields of the objects below a node and feeds their values into a
 * PoseBlend. Begin resolves the targets once through Find and hands on what the clip before last
 * showed, and Add samples the curves at a given time. Targets store indices into the blend, so the
 * same blend has to be passed to both.
 */
#include "engine/animation/ClipPose.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/animation/PoseBlend.h"
#include "engine/device/Guarded.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

// "position.y" is the field "position" and axis 1; -1 stands for all.
int SplitAxis(std::string_view& field) {
  const size_t dot = field.rfind('.');
  // Only a suffix of one letter is an axis; any other name stays whole.
  if (dot == field.npos || dot + 2 != field.size()) return -1;
  const char axis = field.back();
  field = field.substr(0, dot);
  const size_t place = std::string_view("xyzwrgba").find(axis);
  // The letters of colours share the axes of vectors: "b" is found at 6, and 6 % 4 is axis 2, like
  // "z".
  return place == std::string_view::npos ? -1 : static_cast<int>(place % 4);
}

}  // namespace

void ClipPose::Begin(Node& node, const AnimationClip* clip, PoseBlend& blend) {
  if (m_clip && m_clip.Get() == clip) return;
  m_clip = clip;
  // The old targets are kept aside while the list is refilled, because Find looks up their last
  // values.
  const std::vector<Target> before = std::exchange(m_targets, {});
  if (!clip) return;
  for (size_t move = 0; move < clip->moves.size(); ++move) {
    // Guarded one by one, so that a curve that fails to bind doesn't keep the others from it.
    Guarded([&] { Find(node, move, before, blend); });
  }
}

void ClipPose::Find(Node& node, size_t index, const std::vector<Target>& before, PoseBlend& blend) {
  const ClipMove& move = m_clip->moves[index];
  Node* below = node.Find(move.node);
  Object* object = below && !move.component.empty() ? static_cast<Object*>(below->Get(move.component)) : below;
  if (!object) return;  // one clip may serve several models, and not all of them have all parts
  std::string_view name = move.field;
  const int axis = SplitAxis(name);
  const FieldInfo* field = object->Class().FindField(name);
  if (!field || field->isReadOnly) {
    throw ArgumentError("The clip \"" + m_clip->Name() + "\" moves \"" + move.field + "\", which \"" +
                        std::string(object->Class().Name()) + "\" doesn't have");
  }
  const size_t place = blend.Bind(*object, *field);
  // Without a suffix one curve drives all axes: on a Vector3 the loop runs from 0 to 2, while
  // "position.y" runs for 1 alone.
  const int last = axis < 0 ? PoseBlend::AxesOf(*field) - 1 : axis;
  for (int one = std::max(axis, 0); one <= last; ++one) {
    const auto old = std::ranges::find_if(
        before, [&](const Target& target) { return target.field == place && target.axis == one && target.isShown; });
    // Without an old target that was shown, `start` stays empty, and Add fades from what the
    // layers below give.
    m_targets.push_back({index, place, one, old == before.end() ? std::nullopt : std::optional(old->last), 0, false});
  }
}

void ClipPose::Add(double time, bool isLooping, float fade, float weight, PoseBlend& blend) {
  if (!m_clip) return;
  const double length = std::max<double>(m_clip->length, 0);
  // A looping clip whose time is exactly at an end shows that end, not the next beginning.
  const double inPass = isLooping && length > 0 && time > length ? std::fmod(time, length) : std::min(time, length);
  for (Target& target : m_targets) {
    // Once more at weight 0, so that the field goes back.
    if (target.move >= m_clip->moves.size() || (weight <= 0 && !target.isShown)) continue;
    const float value = m_clip->moves[target.move].At(static_cast<float>(inPass));
    const float start = target.start.value_or(blend.Below(target.field, target.axis));
    // Kept before the layer's weight is applied, so that the next clip fades from the clip's own
    // value.
    target.last = blend.Between(target.field, start, value, fade);
    target.isShown = weight > 0;
    blend.Add(target.field, target.axis, target.last, std::max(weight, 0.0f));
  }
}

}  // namespace Engine
