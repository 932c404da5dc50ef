/*
 * Describes the canvas components and their helper types to the engine's type registry, under the
 * names by which their members are known there. Each Describe fills the TypeInfo of its own class:
 * the base, the fields with their getters and setters, and then properties and methods that have
 * no field behind them. DescribeCanvas adds all of these types, and the enums that their fields
 * use, to a registry. The strings are separate from the C++ names, so renaming a member leaves
 * them as they are.
 */
#include "engine/canvas/module.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/CanvasScaler.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/canvas/MeshBuilder.h"
#include "engine/canvas/RectangleMask.h"
#include "engine/canvas/Shadow.h"
#include "engine/canvas/SizeFitter.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/values/Fields.h"

namespace Engine {

// Describe is a static member, which is what lets it form pointers to private fields such as
// m_mode. The same holds for the other classes here.
void Canvas::Describe(TypeInfo<Canvas>& type) {
  type.Base<Component>()
      .OnePerNode()
      .Field<&Canvas::m_mode>("mode")
      .Accessors<&Canvas::Mode, &Canvas::SetMode>()
      .Field<&Canvas::m_camera>("camera")
      .Accessors<&Canvas::GetCamera, &Canvas::SetCamera>()
      .Field<&Canvas::m_planeDistance>("planeDistance")
      .Accessors<&Canvas::PlaneDistance, &Canvas::SetPlaneDistance>()
      .Field<&Canvas::m_hasOwnSorting>("ownSorting")
      .Accessors<&Canvas::HasOwnSorting, &Canvas::SetOwnSorting>()
      .Field<&Canvas::m_sortingLayer>("sortingLayer")
      .Accessors<&Canvas::SortingLayer, &Canvas::SetSortingLayer>()
      .Field<&Canvas::m_sortingOrder>("sortingOrder")
      .Accessors<&Canvas::SortingOrder, &Canvas::SetSortingOrder>();
  // These go through functions alone, with no field named for them. A property with a single
  // function, such as isRoot, can only be read. Root is wrapped in a lambda because the method
  // gives a reference and the description is handed a pointer.
  type.Property<&Canvas::SortingLayerName, &Canvas::SetSortingLayerName>("sortingLayerName")
      .Property<&Canvas::ScaleFactor, &Canvas::SetScaleFactor>("scaleFactor")
      .Property<&Canvas::IsRoot>("isRoot")
      .Method<[](Canvas& canvas) { return &canvas.Root(); }>("Root")
      .Method<&Canvas::UpdateAll>("UpdateAll");
}

void CanvasScaler::Describe(TypeInfo<CanvasScaler>& type) {
  type.Base<Component>()
      .OnePerNode()
      .Field<&CanvasScaler::m_referenceSize>("referenceSize")
      .Accessors<&CanvasScaler::ReferenceSize, &CanvasScaler::SetReferenceSize>()
      .Field<&CanvasScaler::m_match>("match")
      .Accessors<&CanvasScaler::Match, &CanvasScaler::SetMatch>()
      .Field<&CanvasScaler::m_narrowAspect>("narrowAspect")
      .Accessors<&CanvasScaler::NarrowAspect, &CanvasScaler::SetNarrowAspect>();
}

// The alpha is paired with a setter, while the three switches are public members described
// directly, so no setter of the class is named for them.
void CanvasGroup::Describe(TypeInfo<CanvasGroup>& type) {
  type.Base<Component>()
      .OnePerNode()
      .Field<&CanvasGroup::m_alpha>("alpha")
      .Accessors<&CanvasGroup::Alpha, &CanvasGroup::SetAlpha>();
  DescribeFields<&CanvasGroup::takesHits, &CanvasGroup::isInteractable, &CanvasGroup::ignoresParents>(type);
}

// The description shared by images and raw images, which name Graphic as their base and add only
// their own fields. The colour and the material have setters; takesHits and hitPadding are
// described as bare fields.
void Graphic::Describe(TypeInfo<Graphic>& type) {
  type.Base<Component>()
      .OnePerNode()
      .Field<&Graphic::m_colour>("colour")
      .Accessors<&Graphic::GetColour, &Graphic::SetColour>()
      .Field<&Graphic::m_material>("material")
      .Accessors<&Graphic::GetMaterial, &Graphic::SetMaterial>()
      .Field<&Graphic::m_takesHits>("takesHits")
      .Field<&Graphic::m_hitPadding>("hitPadding");
  // The three change flags are listed as State, not as Field, which keeps them apart from the
  // settings above. The main texture and the canvas can be read here but not set.
  type.Property<&Graphic::MainTexture>("mainTexture")
      .Property<&Graphic::CanvasAlpha, &Graphic::SetCanvasAlpha>("canvasAlpha")
      .Property<&Graphic::GetCanvas>("canvas")
      .State<&Graphic::m_geometryChanged>("geometryChanged")
      .State<&Graphic::m_materialChanged>("materialChanged")
      .State<&Graphic::m_layoutChanged>("layoutChanged")
      .Method<&Graphic::FadeAlpha>("FadeAlpha")
      .Method<&Graphic::MarkAll>("MarkAll");
}

// Everything that changes the picture is paired with a setter; hitThreshold is a plain public
// member without one.
void Image::Describe(TypeInfo<Image>& type) {
  type.Base<Graphic>()
      .Field<&Image::m_sprite>("sprite")
      .Accessors<&Image::GetSprite, &Image::SetSprite>()
      .Field<&Image::m_kind>("kind")
      .Accessors<&Image::Kind, &Image::SetKind>()
      .Field<&Image::m_fillMethod>("fillMethod")
      .Accessors<&Image::GetFillMethod, &Image::SetFillMethod>()
      .Field<&Image::m_fillAmount>("fillAmount")
      .Accessors<&Image::FillAmount, &Image::SetFillAmount>()
      .Field<&Image::m_fillsClockwise>("fillsClockwise")
      .Accessors<&Image::FillsClockwise, &Image::SetFillsClockwise>()
      .Field<&Image::hitThreshold>("hitThreshold");
}

void RawImage::Describe(TypeInfo<RawImage>& type) {
  type.Base<Graphic>().Field<&RawImage::m_texture>("texture").Accessors<&RawImage::GetTexture, &RawImage::SetTexture>();
}

// Enough for a script to hand one to an effect and to see what that made of it.
void MeshBuilder::Describe(TypeInfo<MeshBuilder>& type) {
  // The lambda hands out only the position of a vertex, so the vertex type itself needs no
  // description here.
  type.Constructor<>()
      .Property<&MeshBuilder::VertexCount>("vertexCount")
      .Extension<[](MeshBuilder& builder, int32_t index) { return builder.Vertex(index).position; }>("PositionAt");
}

// Neither this class nor the shadow and outline below ask for OnePerNode, unlike the other
// components described here.
void MeshEffect::Describe(TypeInfo<MeshEffect>& type) {
  type.Base<Component>();
}
void Shadow::Describe(TypeInfo<Shadow>& type) {
  type.Base<MeshEffect>()
      .Field<&Shadow::m_colour>("effectColour")
      .Accessors<&Shadow::EffectColour, &Shadow::SetEffectColour>()
      .Field<&Shadow::m_distance>("distance")
      .Accessors<&Shadow::Distance, &Shadow::SetDistance>()
      .Field<&Shadow::m_usesGraphicAlpha>("usesGraphicAlpha")
      .Accessors<&Shadow::UsesGraphicAlpha, &Shadow::SetUsesGraphicAlpha>();
}
// Adds nothing of its own: an outline takes its colour, distance and alpha switch from Shadow and
// differs only in how it changes the vertices.
void Outline::Describe(TypeInfo<Outline>& type) {
  type.Base<Shadow>();
}

// The padding and the softness are stored settings. The canvas rectangle has a getter only, so it
// can be read but not assigned.
void RectangleMask::Describe(TypeInfo<RectangleMask>& type) {
  type.Base<Component>()
      .OnePerNode()
      .Field<&RectangleMask::m_padding>("padding")
      .Accessors<&RectangleMask::Padding, &RectangleMask::SetPadding>()
      .Field<&RectangleMask::m_softness>("softness")
      .Accessors<&RectangleMask::Softness, &RectangleMask::SetSoftness>()
      .Property<&RectangleMask::CanvasRectangle>("canvasRectangle")
      .Method<&RectangleMask::MarkState>("MarkState");
}

// Names Component as the base although the C++ base is LayoutComponent, which has no description
// here and isn't added below. LayoutGroup does the same.
void SizeFitter::Describe(TypeInfo<SizeFitter>& type) {
  type.Base<Component>()
      .OnePerNode()
      .Field<&SizeFitter::m_horizontal>("horizontalFit")
      .Accessors<&SizeFitter::HorizontalFit, &SizeFitter::SetHorizontalFit>()
      .Field<&SizeFitter::m_vertical>("verticalFit")
      .Accessors<&SizeFitter::VerticalFit, &SizeFitter::SetVerticalFit>();
}

// A plain value and not a component, so it has a constructor and no base. LayoutElement holds two
// of them, one for each axis.
void LayoutWish::Describe(TypeInfo<LayoutWish>& type) {
  type.Constructor<>();
  DescribeFields<&LayoutWish::minimum, &LayoutWish::preferred, &LayoutWish::flexible>(type);
}

// The getter behind "priority" is the LayoutPriority override that layout sources share, so a
// script and the layout see the same number.
void LayoutElement::Describe(TypeInfo<LayoutElement>& type) {
  type.Base<Component>()
      .OnePerNode()
      .Field<&LayoutElement::m_width>("width")
      .Accessors<&LayoutElement::Width, &LayoutElement::SetWidth>()
      .Field<&LayoutElement::m_height>("height")
      .Accessors<&LayoutElement::Height, &LayoutElement::SetHeight>()
      .Field<&LayoutElement::m_priority>("priority")
      .Accessors<&LayoutElement::LayoutPriority, &LayoutElement::SetLayoutPriority>()
      .Field<&LayoutElement::m_ignoresLayout>("ignoresLayout")
      .Accessors<&LayoutElement::IgnoresLayout, &LayoutElement::SetIgnoresLayout>();
}

// Padding and spacing are described once here; the grid and the line name this class as their base
// and add only what is their own.
void LayoutGroup::Describe(TypeInfo<LayoutGroup>& type) {
  type.Base<Component>()
      .OnePerNode()
      .Field<&LayoutGroup::m_padding>("padding")
      .Accessors<&LayoutGroup::Padding, &LayoutGroup::SetPadding>()
      .Field<&LayoutGroup::m_spacing>("spacing")
      .Accessors<&LayoutGroup::Spacing, &LayoutGroup::SetSpacing>();
}
void GridLayout::Describe(TypeInfo<GridLayout>& type) {
  type.Base<LayoutGroup>()
      .Field<&GridLayout::m_cellSize>("cellSize")
      .Accessors<&GridLayout::CellSize, &GridLayout::SetCellSize>()
      .Field<&GridLayout::m_columns>("columns")
      .Accessors<&GridLayout::Columns, &GridLayout::SetColumns>();
}
// Rows and columns are one class, told apart by this single switch.
void LineLayout::Describe(TypeInfo<LineLayout>& type) {
  type.Base<LayoutGroup>()
      .Field<&LineLayout::m_isVertical>("isVertical")
      .Accessors<&LineLayout::IsVertical, &LineLayout::SetVertical>();
}

// A base is added before the classes derived from it: Graphic before Image, MeshEffect before
// Shadow before Outline, LayoutGroup before its two layouts. Field types follow no such order, as
// CanvasMode comes after the Canvas that uses it. A new type with a Describe above needs its own
// line here.
void DescribeCanvas(ClassRegistry& registry) {
  registry.Add<Canvas>();
  registry.Add<CanvasMode>();
  registry.Add<CanvasScaler>();
  registry.Add<CanvasGroup>();
  registry.Add<Graphic>();
  registry.Add<Image>();
  registry.Add<ImageKind>();
  registry.Add<FillMethod>();
  registry.Add<RawImage>();
  registry.Add<MeshBuilder>();
  registry.Add<MeshEffect>();
  registry.Add<Shadow>();
  registry.Add<Outline>();
  registry.Add<RectangleMask>();
  registry.Add<SizeFitter>();
  registry.Add<SizeFit>();
  registry.Add<LayoutWish>();
  registry.Add<LayoutElement>();
  registry.Add<LayoutGroup>();
  registry.Add<GridLayout>();
  registry.Add<LineLayout>();
}

}  // namespace Engine
