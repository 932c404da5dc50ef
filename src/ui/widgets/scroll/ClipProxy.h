#pragma once

#include <cstdint>

#include "engine/canvas/Graphic.h"
#include "engine/values/Dictionary.h"

// An invisible graphic inside a scroll view. The view's mask clips it like any other, and it passes that on to what the
// mask cannot reach: graphics below nested canvases, and the materials of effects. Inside an outer scroll view the
// rectangle is first cut down by that view's mask.
class ClipProxy final : public Engine::Graphic {
 public:
  static void Describe(Engine::TypeInfo<ClipProxy>& type);

  void SetExtraClipper(Engine::RectangleMask* clipper);
  void ForcePerformClipping();

  // Adds the graphics below nested canvases or, with `force`, all active ones. Each is listed once.
  void AddMaskGraphic(Engine::Node& trans, bool force, bool ignoreSelf);
  void ClearMaskGraphic() { m_maskableSet.Clear(); }
  int32_t MaskGraphicCount() const { return m_maskableSet.Count(); }
  void AddAllEffMaterial(Engine::Node& trans);
  void ClearEffMaterial() { m_effMaterialSet.Clear(); }

  Engine::Rectangle FixClipRect(const Engine::Rectangle& rect) const;
  Engine::Vector4 GetEffClipArea() const;  // min x, min y, max x, max y in the world
  void UpdateEffClip();

  void Cull(const Engine::Rectangle& clip, bool isValid) override;
  void SetClip(const Engine::Rectangle& clip, bool isValid) override;
  void SetClipSoftness(Engine::Vector2 softness) override;
  void OnCreated() override { FindMask(); }

 protected:
  void BuildMesh(Engine::MeshBuilder&) override {}

 private:
  void FindMask();
  void Add(Graphic& graphic);
  bool IsUnderNestedCanvas(const Engine::Node& trans) const;
  void SearchMaskGraphicUnderCanvas(const Engine::Node& trans, bool underCanvas);
  template <class Action>
  void PassOn(const Action& act);

  // Both by object id.
  Engine::Dictionary<int32_t, Engine::Ref<Graphic>> m_maskableSet;
  Engine::Dictionary<int32_t, Engine::Ref<Engine::Material>> m_effMaterialSet;
  Engine::Ref<Engine::RectangleMask> m_ownMask, m_extraClipper;
  bool m_isPassingOn = false;
};
