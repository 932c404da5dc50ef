/*
 * Tells the engine's type registry about the layout widgets: the base of each, and the fields,
 * state, properties and methods that it offers. Every Describe fills the TypeInfo that it is
 * handed, and DescribeWidgetLayout adds the types to the registry. Names written as text are
 * independent of the C++ members, so renaming a member does not change them.
 */
#include "ui/widgets/module.h"

#include "engine/scene/Node.h"
#include "engine/values/Fields.h"
#include "ui/widgets/layout/ImageEffects.h"
#include "ui/widgets/layout/MVUILayout.h"
#include "ui/widgets/layout/Sizing.h"
#include "ui/widgets/text/MVUIImgText.h"

using Engine::DescribeFields;
using Engine::TypeInfo;

void RectOffset::Describe(TypeInfo<RectOffset>& type) {
  // Four numbers are taken in the order of the members: left, right, top, bottom. So (1, 2, 3, 4)
  // has a top of 3.
  type.Constructor<>().Constructor<int32_t, int32_t, int32_t, int32_t>();
  DescribeFields<&RectOffset::left, &RectOffset::right, &RectOffset::top, &RectOffset::bottom>(type);
}

void Widgets::AxisFlags::Describe(TypeInfo<AxisFlags>& type) {
  type.Constructor<>().Constructor<bool, bool>();
  DescribeFields<&AxisFlags::x, &AxisFlags::y>(type);
}

void MVUILayout::Describe(TypeInfo<MVUILayout>& type) {
  using L = MVUILayout;
  type.Base<Component>();
  DescribeFields<&L::m_padding, &L::m_childSpacing, &L::m_align, &L::m_extendSrc, &L::m_extendDst, &L::m_margin,
                 &L::m_autoWidth, &L::m_autoHeight, &L::simplifyLayout, &L::fillWidth, &L::fillHeight, &L::fillPadding,
                 &L::ignoreSelf, &L::ignoreChild, &L::marginByPercent>(type);
  // These eight members are described twice, as fields above and here as state under a name
  // without the prefix. The other seven are fields only.
  type.State<&L::m_padding>("padding")
      .State<&L::m_childSpacing>("childSpacing")
      .State<&L::m_align>("align")
      .State<&L::m_margin>("margin")
      .State<&L::m_autoWidth>("autoWidth")
      .State<&L::m_autoHeight>("autoHeight")
      .State<&L::m_extendSrc>("extendSrc")
      .State<&L::m_extendDst>("extendDst");
}

void MVUILayoutHelper::Describe(TypeInfo<MVUILayoutHelper>& type) {
  // `layout` is state only and `ignoreSelf` a field only, unlike the members of MVUILayout that
  // are both.
  type.Base<Component>().State<&MVUILayoutHelper::layout>("layout").Field<&MVUILayoutHelper::ignoreSelf>("ignoreSelf");
}

void MVUIFillParent::Describe(TypeInfo<MVUIFillParent>& type) {
  using F = MVUIFillParent;
  type.Base<Component>();
  DescribeFields<&F::FillWidth, &F::FillHeight, &F::PaddingWidth, &F::PaddingHeight>(type);
}

void UIContentSizeFitter::Describe(TypeInfo<UIContentSizeFitter>& type) {
  using F = UIContentSizeFitter;
  type.Base<SizeFitter>();
  DescribeFields<&F::m_synHeightRect, &F::m_synWidthRect, &F::m_extraHight, &F::m_staticWigth>(type);
}

void ScaleController::Describe(TypeInfo<ScaleController>& type) {
  // The only method that is described here; the other types offer data alone.
  type.Base<Component>().Field<&ScaleController::Scale>("Scale").Method<&ScaleController::SetScale>("SetScale");
}

void MVUITextAutoSize::Describe(TypeInfo<MVUITextAutoSize>& type) {
  // The remembered text and width are left out: AdjustSize works them out anew.
  type.Base<Component>().Field<&MVUITextAutoSize::text>("text");
}

void MVUIImageFlip::Describe(TypeInfo<MVUIImageFlip>& type) {
  using F = MVUIImageFlip;
  // One value under two names: the field refers to the member itself, while the property goes
  // through SetFlipType.
  type.Base<MeshEffect>()
      .Field<&F::m_FlipType>("m_FlipType")
      .Hidden()
      .Property<&F::FlipType, &F::SetFlipType>("FlipType");
}

void MVUIImageMirror::Describe(TypeInfo<MVUIImageMirror>& type) {
  using M = MVUIImageMirror;
  // The field names differ from the members, `_horizontal` for `m_horizontal`, so they are spelled
  // out instead of going through DescribeFields.
  type.Base<MeshEffect>()
      .Field<&M::m_horizontal>("_horizontal")
      .Hidden()
      .Field<&M::m_vertical>("_vertical")
      .Hidden()
      .Property<&M::IsHorizontal, &M::SetHorizontal>("horizontal")
      .Property<&M::IsVertical, &M::SetVertical>("vertical");
}

void DescribeWidgetLayout(Engine::ClassRegistry& registry) {
  // A Describe alone does not register its type here; a new layout type needs a line in this list
  // as well.
  registry.Add<RectOffset>();
  registry.Add<Widgets::AxisFlags>();
  registry.Add<MVUILayout::Align>();
  registry.Add<MVUILayout>();
  registry.Add<MVUILayoutHelper>();
  registry.Add<MVUIFillParent>();
  registry.Add<UIContentSizeFitter>();
  registry.Add<ScaleController>();
  registry.Add<MVUITextAutoSize>();
  registry.Add<MVUIImageFlip>();
  registry.Add<MVUIImageMirror>();
}
