#include "engine/render/ShownList.h"

#include <algorithm>

namespace Engine {

ShownList::ShownList(const Camera& camera) {
  const CameraView view(camera);
  for (Drawable* drawable : Drawable::All()) {
    if (const std::optional<DrawPlace> place = drawable->FindPlace(view)) m_things.push_back({*place, drawable});
  }
  // Most scenes are in order already: their things lie at one distance, or in the order of the tree.
  if (!std::ranges::is_sorted(m_things, {}, &Thing::place)) std::ranges::stable_sort(m_things, {}, &Thing::place);
  const auto isOpaque = [](const Thing& thing) { return !thing.place.isTransparent; };
  m_opaqueCount = static_cast<size_t>(std::ranges::partition_point(m_things, isOpaque) - m_things.begin());
}

}  // namespace Engine
