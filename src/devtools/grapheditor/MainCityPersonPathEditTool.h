#pragma once

#include <string>
#include <vector>

#include "devtools/gizmos/LineDrawing.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Template;
}
namespace DevTools {
struct WalkerGraph;
}
class SceneCamera;

// Lays out a graph of walking points with the mouse. It stands beside a Camera and a SceneCamera, whose events it takes
// over; "DevTools/PathEditor" is such a scene. The graph is read when the tool starts, and written only by Save.
//
// A point is a node named "point" whose child has the collider that is hit.
class MainCityPersonPathEditTool final : public DevTools::SceneViewDrawer {
 public:
  using Points = std::vector<Engine::Ref<Engine::Node>>;

  static void Describe(Engine::TypeInfo<MainCityPersonPathEditTool>& type);
  static std::string FilePath();

  Engine::Ref<Engine::Camera> camera;
  Engine::Ref<Engine::Node> point_list_root;
  Engine::Ref<Engine::Template> point_prefab;  // without it a point is an empty node
  Points vec_pos_list;                         // the vertices
  Points line_pos1_list, line_pos2_list;       // the two ends of each edge
  Engine::Ref<Engine::Node> last_click_go;     // the selected point

  // Selects a point, and with Control held joins it to the one selected before. Elsewhere it adds a point at the last
  // ray hit, joined to the selected one.
  void OnClick(Engine::Node* hit);
  void OnDoubleClick(Engine::Node* hit);                  // removes a point with its edges
  void OnDrag(Engine::Node* hit, Engine::Vector2 delta);  // moves a point, or else the camera
  void OnScroll(Engine::Node* hit, float amount);         // zooms
  void Save();

  void OnStart() override;
  void OnGui() override;

 private:
  void DrawInSceneView() override;

  void Read();
  DevTools::WalkerGraph ToGraph() const;
  size_t EdgeCount() const;
  Engine::Node& AddPoint();
  void AddEdge(Engine::Node* first, Engine::Node* second);
  void Select(Engine::Node& point);

  Engine::Ref<SceneCamera> m_input;
};
