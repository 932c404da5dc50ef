/*
 * Registers the window widgets' component types with the engine's type descriptions. Each Describe
 * fills the TypeInfo of one type with its base and with pointers to the members it exposes, and
 * DescribeWidgetWindows adds these types to a registry. The functions keep nothing themselves;
 * what they record goes into the argument they are given. A new type needs both steps: a Describe
 * and a line in DescribeWidgetWindows.
 */
#include "ui/widgets/module.h"

#include "engine/canvas/RectangleMask.h"
#include "engine/controls/ScrollRectangle.h"
#include "engine/kit/KitWidget.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"
#include "ui/widgets/windows/DepthHelpers.h"
#include "ui/widgets/windows/MVUILayerAdapter.h"
#include "ui/widgets/windows/MVUILifeLast.h"
#include "ui/widgets/windows/MVUIWindow.h"
#include "ui/widgets/windows/ViewBase.h"

using Engine::DescribeFields;
using Engine::TypeInfo;

void ViewBase::Describe(TypeInfo<ViewBase>& type) {
  using V = ViewBase;
  type.Base<Component>();
  DescribeFields<&V::m_camera_obj, &V::m_window_depth, &V::m_render_tree, &V::m_is_full_view, &V::m_is_opaque_view,
                 &V::m_is_float_view, &V::UseGameObjectActive>(type);
  // The two callbacks are recorded as State, apart from the fields above.
  type.State<&V::UpdateCallback>("UpdateCallback").State<&V::LateUpdateCallback>("LateUpdateCallback");
  // Each name is written out beside its member pointer, so renaming a C++ method leaves the
  // exposed name as it was. Changing one of the strings changes the name under which the method is
  // described.
  type.Method<&V::Init>("Init")
      .Method<&V::UpdateView>("UpdateView")
      .Method<&V::OnMessage>("OnMessage")
      .Method<&V::ProcessCamera>("ProcessCamera")
      .Method<&V::IsFullView>("IsFullView")
      .Method<&V::IsOpaqueView>("IsOpaqueView")
      .Method<&V::IsFloatView>("IsFloatView")
      .Method<&V::GetViewCamera>("GetViewCamera")
      .Method<&V::GetCameraDepth>("GetCameraDepth")
      .Method<&V::GetLayeredWinDepth>("GetLayeredWinDepth")
      .Method<&V::SetCameraDepth>("SetCameraDepth")
      .Method<&V::SetWinDepth>("SetWinDepth")
      .Method<&V::SetWinAutoDepth>("SetWinAutoDepth")
      .Method<&V::GetSiblingIndex>("GetSiblingIndex")
      .Method<&V::SetCameraEnable>("SetCameraEnable")
      .Method<&V::SetCameraActive>("SetCameraActive")
      .Method<&V::SetWinZAxis>("SetWinZAxis")
      .Method<&V::SetTouchOtherCallback>("SetTouchOtherCallback")
      .Method<&V::SetTouchSelfCallback>("SetTouchSelfCallback")
      .Method<&V::SetCameraCallback>("SetCameraCallback")
      .Method<&V::SetAdaptLayerShow>("SetAdaptLayerShow")
      .Method<&V::AddWindowListener>("AddWindowListener")
      .Method<&V::RemoveWindowListener>("RemoveWindowListener");
}

void ViewBaseLua::Describe(TypeInfo<ViewBaseLua>& type) {
  // With ViewBase as the base, the shared members stay in one description and only the callback
  // that this type adds is listed.
  type.Base<ViewBase>().State<&ViewBaseLua::InitFinishCallback>("InitFinishCallback");
}

void ViewBaseCSharp::Describe(TypeInfo<ViewBaseCSharp>& type) {
  type.Base<ViewBase>();
}

void MVUIWindow::Describe(TypeInfo<MVUIWindow>& type) {
  // Getter and setter share one name, so Depth is described as a value, while SetAutoDepth stays a
  // method.
  type.Base<Component>().Property<&MVUIWindow::Depth, &MVUIWindow::SetDepth>("Depth").Method<&MVUIWindow::SetAutoDepth>(
      "SetAutoDepth");
}

void MVUILayerSortEntry::Describe(TypeInfo<MVUILayerSortEntry>& type) {
  using E = MVUILayerSortEntry;
  type.Base<Component>();
  DescribeFields<&E::renderComp, &E::order, &E::originOrder, &E::childrenOffset>(type);
}

void MVUILayerAdapter::Describe(TypeInfo<MVUILayerAdapter>& type) {
  // Only the base is given: this description exposes no member of the type's own.
  type.Base<Component>();
}

void MVUILifeLast::Describe(TypeInfo<MVUILifeLast>& type) {
  type.Base<Component>();
}

void ResetSortingOrder::Describe(TypeInfo<ResetSortingOrder>& type) {
  type.Base<Component>().Field<&ResetSortingOrder::m_sortorder>("m_sortorder");
}

void WidgetOffsetOrder::Describe(TypeInfo<WidgetOffsetOrder>& type) {
  type.Base<Component>().Method<&WidgetOffsetOrder::UpdateOffset>("UpdateOffset");
  DescribeFields<&WidgetOffsetOrder::offset, &WidgetOffsetOrder::widgets>(type);
}

void ParticleMask::Describe(TypeInfo<ParticleMask>& type) {
  // mt is recorded as State and the other two as Field; moving it into the fields would change how
  // it is described.
  type.Base<Component>().Field<&ParticleMask::mask>("mask").State<&ParticleMask::mt>("mt").Field<&ParticleMask::sr>(
      "sr");
}

void MVUIVisible::Describe(TypeInfo<MVUIVisible>& type) {
  type.Base<Component>().Field<&MVUIVisible::NeedChange>("NeedChange");
}

void DescribeWidgetWindows(Engine::ClassRegistry& registry) {
  // ViewBase is added ahead of the two types that name it as their base.
  registry.Add<ViewBase>();
  registry.Add<ViewBaseLua>();
  registry.Add<ViewBaseCSharp>();
  registry.Add<MVUIWindow>();
  registry.Add<MVUILayerSortEntry>();
  registry.Add<MVUILayerAdapter>();
  registry.Add<MVUILifeLast>();
  registry.Add<ResetSortingOrder>();
  registry.Add<WidgetOffsetOrder>();
  registry.Add<ParticleMask>();
  registry.Add<MVUIVisible>();
}
