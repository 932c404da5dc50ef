#pragma once

#include <array>

#include "engine/canvas/MeshEffect.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Mesh;
}

namespace WorldMap {

// The trapezoid that the map's camera sees, as the mini-map outlines it in its x-y plane.
struct ViewZoneOutline {
  Engine::Vector3 TopLeft, BotLeft, TopRight, BotRight;
  float LineWidth = 0;

  // Four quads: the left, right, top and bottom band. Both side bands lie to the right of their edges.
  std::array<Engine::Vector3, 16> Bands() const;
};

}  // namespace WorldMap

// Gives the outline to the mesh renderer on its node, whenever Draw is called.
class MiniMapViewZoneRenderer final : public Engine::Component, public WorldMap::ViewZoneOutline {
 public:
  static void Describe(Engine::TypeInfo<MiniMapViewZoneRenderer>& type);

  void Draw();

  void OnCreated() override { static_cast<ViewZoneOutline&>(*this) = {}; }

 private:
  void AtDestruction() override;

  Engine::Ref<Engine::Mesh> m_mesh;
};

// Turns the graphic on its node into the outline. Every setter redraws it.
class MiniMapViewZoneRenderer_UGUI final : public Engine::MeshEffect {
 public:
  static void Describe(Engine::TypeInfo<MiniMapViewZoneRenderer_UGUI>& type);

  void Draw() { MarkGraphic(); }
  void ChangeMesh(Engine::MeshBuilder& builder) override;
  void ModifyMesh(Engine::Mesh* mesh);  // throws NotImplemented: only a graphic's vertices can be changed

 private:
  Engine::Vector3 m_topLeft, m_botLeft, m_topRight, m_botRight;
  float m_lineWidth = 0;
};
