#pragma once

#include <cstdint>
#include <vector>

#include "core/scene/SortingOrder.h"
#include "engine/values/TypeInfoFwd.h"
#include "ui/widgets/MissingPart.h"

namespace Engine {
class KitWidget;
class Material;
class RectangleMask;
class ScrollRectangle;
}  // namespace Engine

// When a subtree is given one sorting order, what lies below this marker gets that order plus m_sortorder.
class ResetSortingOrder final : public SortingOffset {
 public:
  static void Describe(Engine::TypeInfo<ResetSortingOrder>& type);
};

// Gives widgets of the older kit consecutive depths.
class WidgetOffsetOrder final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<WidgetOffsetOrder>& type);

  int32_t offset = 0;
  std::vector<Engine::Ref<Engine::KitWidget>> widgets;

  void UpdateOffset();
};

// Tells the material of the particles beside it where the mask above them lies in the world, again whenever the scroll
// rectangle above them moves.
class ParticleMask final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<ParticleMask>& type);
  static void AddParticleMask(Engine::Node& node);  // to every node with a particle system

  Engine::Ref<Engine::RectangleMask> mask;
  Engine::Ref<Engine::Material> mt;
  Engine::Ref<Engine::ScrollRectangle> sr;  // templates carry it; not read here

  void UpdateClip();

  void OnStart() override;

 private:
  Widgets::MissingPart m_missing;
};

// A development aid: frames the part of the UI that the screen shows.
class MVUIVisible final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVUIVisible>& type);

  static inline bool NeedChange = false;  // a component of this class fits the border anew in the next frame
  static void CheckVisible();

  void OnFrame() override;
};
