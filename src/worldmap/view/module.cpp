/*
 * Tells the engine which names lead to the members of four world map components. Each Describe
 * fills the TypeInfo of its class, mostly with member pointers as template arguments, so renaming
 * a member stops the build here while its registered string stays as it is. DescribeWorldView then
 * adds the classes to a registry. The renderer for UGUI goes through DescribeRedrawing, since a
 * write to one of its corners or to its line width has to lead to a redraw.
 */
#include "worldmap/module.h"

#include "engine/render/Mesh.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"
#include "worldmap/view/CameraViewportEditor.h"
#include "worldmap/view/MiniMapViewZone.h"
#include "worldmap/view/WorldMapCamera.h"

using Engine::TypeInfo;

namespace {

// A field that is stored under the name "_Name", and redraws the outline when it is written as "Name".
template <auto Member>
void DescribeRedrawing(TypeInfo<MiniMapViewZoneRenderer_UGUI>& type, std::string_view storedName) {
  using Self = MiniMapViewZoneRenderer_UGUI;
  using Field = std::remove_cvref_t<decltype(std::declval<Self>().*Member)>;
  // The value is stored before Draw runs, so the new one is in place by then. There is no test for
  // a change: writing the same value again redraws too.
  constexpr auto write = [](Self& self, Field value) {
    self.*Member = value;
    self.Draw();
  };
  // Bound to the member itself, without the write function above.
  type.Field<Member>(storedName).Hidden();
  // Drops the first character, so "_TopLeft" is registered as "TopLeft" too. storedName has to
  // start with the underscore, and an empty one would make substr throw.
  type.ExtensionProperty<[](Self& self) { return self.*Member; }, write>(storedName.substr(1));
}

}  // namespace

void WorldMapCamera::Describe(TypeInfo<WorldMapCamera>& type) {
  using C = WorldMapCamera;
  type.Base<Engine::Component>();
  Engine::DescribeFields<&C::MapCoordsXMax, &C::MapCoordsYMax, &C::pressRoot, &C::_layerMask, &C::cameraScaleRate,
                         &C::isTest, &C::ExtraBounds, &C::World2MapCoordsRatio>(type);
  // pressRoot and _layerMask are registered a second time here, under names of their own that lead
  // to the same members. The view zone and the offsets are given as getters without a setter.
  type.State<&C::pressRoot>("PressRoot")
      .State<&C::_layerMask>("LayerMask")
      .Property<&C::Cam>("Cam")
      .Property<&C::ViewZoneMapCoordsXMin>("ViewZoneMapCoordsXMin")
      .Property<&C::ViewZoneMapCoordsXMax>("ViewZoneMapCoordsXMax")
      .Property<&C::ViewZoneMapCoordsYMin>("ViewZoneMapCoordsYMin")
      .Property<&C::ViewZoneMapCoordsYMax>("ViewZoneMapCoordsYMax")
      .Property<&C::ViewZoneMapCoordsRect>("ViewZoneMapCoordsRect")
      .Property<&C::ViewZoneWorldPosRect>("ViewZoneWorldPosRect")
      .Property<&C::WorldPosRect>("WorldPosRect")
      .Property<&C::CameraLookingOffset>("CameraLookingOffset")
      .Property<&C::CameraConstrainOffsetXMin>("CameraConstrainOffsetXMin")
      .Property<&C::CameraConstrainOffsetXMax>("CameraConstrainOffsetXMax")
      .Property<&C::CameraConstrainOffsetZMin>("CameraConstrainOffsetZMin")
      .Property<&C::CameraConstrainOffsetZMax>("CameraConstrainOffsetZMax")
      .Method<&C::GetRayCastHitPos>("GetRayCastHitPos")
      .Method<&C::SetMaxMapCoords>("SetMaxMapCoords");
}

void CameraViewportEditor::Describe(TypeInfo<CameraViewportEditor>& type) {
  using C = CameraViewportEditor;
  type.Base<Engine::Component>();
  Engine::DescribeFields<&C::theCamera, &C::upperDistance, &C::lowerDistance>(type);
}

void MiniMapViewZoneRenderer::Describe(TypeInfo<MiniMapViewZoneRenderer>& type) {
  using R = MiniMapViewZoneRenderer;
  type.Base<Engine::Component>()
      .State<&R::TopLeft>("TopLeft")
      .State<&R::BotLeft>("BotLeft")
      .State<&R::TopRight>("TopRight")
      .State<&R::BotRight>("BotRight")
      .State<&R::LineWidth>("LineWidth")
      .Method<&R::Draw>("Draw");
}

void MiniMapViewZoneRenderer_UGUI::Describe(TypeInfo<MiniMapViewZoneRenderer_UGUI>& type) {
  using R = MiniMapViewZoneRenderer_UGUI;
  type.Base<Engine::MeshEffect>().Method<&R::Draw>("Draw").Method<&R::ModifyMesh>("ModifyMesh");
  DescribeRedrawing<&R::m_topLeft>(type, "_TopLeft");
  DescribeRedrawing<&R::m_botLeft>(type, "_BotLeft");
  DescribeRedrawing<&R::m_topRight>(type, "_TopRight");
  DescribeRedrawing<&R::m_botRight>(type, "_BotRight");
  DescribeRedrawing<&R::m_lineWidth>(type, "_LineWidth");
}

void DescribeWorldView(Engine::ClassRegistry& registry) {
  registry.Add<WorldMapCamera>();
  registry.Add<CameraViewportEditor>();
  registry.Add<MiniMapViewZoneRenderer>();
  registry.Add<MiniMapViewZoneRenderer_UGUI>();
}
