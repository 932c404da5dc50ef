#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/render/Drawable.h"
#include "engine/render/Material.h"

namespace Engine {

// Base of all components that show something in the scene.
//
// Materials have three scopes. The shared ones may belong to many renderers. Whoever first reads `material` copies a
// shared one for this renderer alone and puts the copy in its place; the copies are destroyed with the renderer. The
// property block holds values that override those of the materials for this renderer; several writers share it, so each
// reads it, changes it and writes it back.
class Renderer : public Drawable {
 public:
  static void Describe(TypeInfo<Renderer>& type);

  // Slots without a material hold null.
  const std::vector<Ref<Material>>& SharedMaterials() const { return m_materials; }
  void SetSharedMaterials(std::vector<Ref<Material>> materials) { m_materials = std::move(materials); }
  // The first material, which others may share. To change its values for this renderer alone take `material`.
  Material* SharedMaterial() const { return m_materials.empty() ? nullptr : m_materials[0].Get(); }
  void SetSharedMaterial(Material* material);
  // The first material as a copy of this renderer's own, made at the first use.
  Material* OwnMaterial() { return m_materials.empty() ? nullptr : MakeOwn(m_materials[0]); }
  // What it is drawn with: its first material, else the default of its kind.
  const Material* DrawnMaterial() const { return SharedMaterial() ? SharedMaterial() : DefaultMaterial(); }
  // All materials as copies of this renderer's own.
  std::vector<Ref<Material>> OwnMaterials();

  // Values that count for this renderer instead of its material's. Read it, change it and assign it again.
  const PropertyValues& Block() const { return m_block; }
  void SetBlock(const PropertyValues& block) { m_block = block; }
  bool HasBlock() const { return !m_block.HasNone(); }

  // The sorting layer, by its number; higher ones are in front, unless an opaque thing hides them.
  int32_t SortingLayer() const { return m_sortingLayer; }
  void SetSortingLayer(int32_t layer) { m_sortingLayer = layer; }
  // The sorting layer's number as text.
  std::string SortingLayerName() const;
  void SetSortingLayerName(const std::string& name);
  // The order within the sorting layer; a greater one is in front, unless an opaque thing hides it.
  int32_t SortingOrder() const { return m_sortingOrder; }
  void SetSortingOrder(int32_t order) { m_sortingOrder = order; }

  // The bounds of all that it shows, in the world.
  virtual Bounds WorldBounds() const;
  virtual Bounds LocalBounds() const { return {}; }

  // Whether some camera had it in its view in the last frame; what stands before it doesn't matter. A new one counts as
  // visible until the next frame has been drawn, and while there is no camera nothing changes. One that is switched off
  // is shown by no camera.
  bool IsVisible() const;
  void NoteSeen();
  void SetVisible(bool visible) { m_isSwitchedOn = visible; }
  std::optional<DrawPlace> FindPlace(const CameraView& view) const override;

  int32_t LightmapIndex() const { return m_lightmapIndex; }  // -1 is none
  void SetLightmapIndex(int32_t index) { m_lightmapIndex = index; }
  Vector4 LightmapScaleOffset() const { return m_lightmapScaleOffset; }
  void SetLightmapScaleOffset(Vector4 value) { m_lightmapScaleOffset = value; }

  // Static batching of a subtree. Here it is only recorded.
  static void Batch(Node& root);
  bool IsBatched() const { return m_isBatched; }

  // A copied renderer must not share the original's own materials, which are destroyed with the original.
  void OnCreated() override;
  void OnEnabled() override;

 protected:
  void AtDestruction() override;
  virtual const Material* DefaultMaterial() const { return Material::Default(); }

 private:
  bool IsOwn(const Ref<Material>& material) const;
  Material* MakeOwn(Ref<Material>& place);

  std::vector<Ref<Material>> m_materials;
  std::vector<Ref<Material>> m_ownCopies;
  PropertyValues m_block;
  int32_t m_sortingLayer = 0, m_sortingOrder = 0;
  int32_t m_lightmapIndex = -1;
  Vector4 m_lightmapScaleOffset{1, 1, 0, 0};
  bool m_isSwitchedOn = true;
  uint32_t m_seenIn = 0;  // the number of the last drawn frame that had it in a view
  bool m_isBatched = false;
};

}  // namespace Engine
