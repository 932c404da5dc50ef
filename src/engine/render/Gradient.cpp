/*
 * Evaluates a gradient whose colour and alpha are looked up separately and put together at the
 * end. SetKeys sorts both lists, and Place relies on that order when it picks the two keys around
 * a time for At to blend. MoveAlphaKey keeps the order by staying between the neighbours.
 */
#include "engine/render/Gradient.h"

#include <algorithm>

namespace Engine {
namespace {

// The keys around a time, and how far it is from the first to the second.
template <class Key>
float Place(const std::vector<Key>& keys, float time, GradientMode mode, const Key*& before, const Key*& after) {
  const auto next = std::ranges::find_if(keys, [&](const Key& key) { return key.time >= time; });
  after = next == keys.end() ? &keys.back() : &*next;
  before = next == keys.begin() || next == keys.end() || mode == GradientMode::Stepped ? after : &*next - 1;
  // Here before->time < time <= after->time, so the divisor is above 0 even when keys share a
  // time. Keys at 0.2 and 0.6 give 0.25 for the time 0.3.
  return before == after ? 0 : (time - before->time) / (after->time - before->time);
}

}  // namespace

Gradient::Gradient(const Colour& from, const Colour& to) {
  SetKeys({{from, 0}, {to, 1}}, {{from.a, 0}, {to.a, 1}});
}

void Gradient::SetKeys(std::vector<ColourKey> colours, std::vector<AlphaKey> alphas) {
  std::ranges::stable_sort(colours, {}, &ColourKey::time);
  std::ranges::stable_sort(alphas, {}, &AlphaKey::time);
  m_colours = std::move(colours);
  m_alphas = std::move(alphas);
}

void Gradient::MoveAlphaKey(size_t index, float time) {
  if (index > 0) time = std::max(time, m_alphas.at(index - 1).time);
  if (index + 1 < m_alphas.size()) time = std::min(time, m_alphas[index + 1].time);
  // For an index past the end, at throws before anything is written.
  m_alphas.at(index).time = time;
}

Colour Gradient::At(float time) const {
  Colour colour(1, 1, 1, 1);
  if (!m_colours.empty()) {
    const ColourKey *before, *after;
    const float way = Place(m_colours, time, mode, before, after);
    colour = Colour::Lerp(before->colour, after->colour, way);
  }
  colour.a = 1;
  if (!m_alphas.empty()) {
    const AlphaKey *before, *after;
    const float way = Place(m_alphas, time, mode, before, after);
    colour.a = before->alpha + (after->alpha - before->alpha) * way;
  }
  return colour;
}

}  // namespace Engine
