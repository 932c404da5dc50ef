#include "engine/render/ShownList.h"

#include <algorithm>

#include "engine/scene/ReusableList.h"

namespace Engine {
namespace {

// Of two renderers on one node the later one is in front.
bool IsBehind(const ShownList::Thing& a, const ShownList::Thing& b) {
  if (a.place != b.place) return a.place < b.place;
  return a.drawable->PlaceInList() < b.drawable->PlaceInList();
}

}  // namespace

ShownList::ShownList(const Camera& camera) : m_things(ListPool<Thing>::Take()) {
  const CameraView view(camera);
  for (Drawable* drawable : Drawable::All()) {
    if (const std::optional<DrawPlace> place = drawable->FindPlace(view)) m_things.push_back({*place, drawable});
  }
  // Most scenes are in order already: their things lie at one distance, or in the order of the tree.
  if (!std::ranges::is_sorted(m_things, IsBehind)) std::ranges::sort(m_things, IsBehind);
  const auto isOpaque = [](const Thing& thing) { return !thing.place.isTransparent; };
  m_opaqueCount = static_cast<size_t>(std::ranges::partition_point(m_things, isOpaque) - m_things.begin());
}

ShownList::~ShownList() {
  ListPool<Thing>::GiveBack(std::move(m_things));
}

}  // namespace Engine
