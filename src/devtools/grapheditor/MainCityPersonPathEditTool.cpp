/*
 * Lets a developer edit the graph of walking points in a scene and keeps it in a JSON file.
 * OnStart takes over the SceneCamera's mouse events and loads the file; the handlers then change
 * the point nodes, the list of vertices and the two parallel lists of edge ends. DrawInSceneView
 * draws the edges from those lists, and Save turns them into a WalkerGraph and writes its text. An
 * edge is the pair at the same index of both lists, so they must grow and shrink together.
 */
#include "devtools/grapheditor/MainCityPersonPathEditTool.h"

#include <algorithm>
#include <unordered_map>

#include "base/runtime/Debuger.h"
#include "city/input/SceneCamera.h"
#include "core/files/GuardedFiles.h"
#include "devtools/grapheditor/WalkerGraph.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/device/Input.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Gui.h"
#include "engine/scene/Scene.h"
#include "engine/values/Text.h"
#include "ui/root/paths/Layers.h"

using Engine::Input;
using Engine::Node;
using Engine::Vector3;

namespace {

constexpr int32_t kPointLayer = 8;
constexpr float kSelectedScale = 2;
constexpr float kMinFieldOfView = 1, kMaxFieldOfView = 30;
constexpr Engine::Rectangle kSaveButton{40, 20, 100, 25};

std::string GraphFolder() {
  return Engine::Application::current.persistentDataPath + "/Resources/prefab/model/main_city_walk_character";
}

// The point that the hit node belongs to, or null.
Node* PointOf(const Node* hit) {
  Node* parent = hit ? hit->Parent() : nullptr;
  // The collider sits on a child, so the point is the direct parent of what was hit. AddPoint
  // gives the name that is looked for here; changing one without the other would make points
  // impossible to pick.
  return parent && parent->Name().ends_with("point") ? parent : nullptr;
}

Vector3 TopOf(const Node& point) {
  // Edges are drawn between the tops of the capsules. A point without one counts as having no
  // height.
  const auto* capsule = point.GetBelow<Engine::CapsuleCollider>();
  return point.Position() + Vector3::Up * (capsule ? capsule->Height() : 0);
}

}  // namespace

std::string MainCityPersonPathEditTool::FilePath() {
  return GraphFolder() + "/config.json";
}

void MainCityPersonPathEditTool::OnStart() {
  using Tool = MainCityPersonPathEditTool;
  camera = GetNode().Get<Engine::Camera>();
  m_input = GetNode().Get<SceneCamera>();
  if (m_input) {
    // Also where the program passes for a phone: fingers have no wheel.
    m_input->useMouse = true;
    m_input->useTouch = false;
    m_input->onClick.Set({this, &Tool::OnClick});
    m_input->onDoubleClick.Set({this, &Tool::OnDoubleClick});
    m_input->onDrag.Set({this, &Tool::OnDrag});
    m_input->onScroll.Set({this, &Tool::OnScroll});
  }
  // The graph is loaded even without a SceneCamera; then only the mouse events are missing.
  Read();
}

void MainCityPersonPathEditTool::OnGui() {
  if (Engine::Gui::Button(kSaveButton, "保存配置")) Save();
  if (Input::IsHeld(Engine::Key::Control)) {
    Engine::Gui::Label({40, 60, 100, 20}, "连接点模式");
  } else {
    Engine::Gui::Label({40, 60, 300, 20}, "添加点模式(按住control/command进入连接点模式)");
  }
}

void MainCityPersonPathEditTool::DrawInSceneView() {
  for (size_t edge = 0; edge < EdgeCount(); ++edge) {
    const Node *first = line_pos1_list[edge], *second = line_pos2_list[edge];
    if (first && second) Engine::Lines::Draw(TopOf(*first), TopOf(*second), Engine::Colour::Red);
  }
}

// -- Editing

// Templates and scripts can make the two lists differ in length.
size_t MainCityPersonPathEditTool::EdgeCount() const {
  return std::min(line_pos1_list.size(), line_pos2_list.size());
}

Node& MainCityPersonPathEditTool::AddPoint() {
  Node* point = point_prefab ? Engine::Instantiate(*point_prefab, point_list_root) : Node::Make("", point_list_root);
  point->SetName("point");
  MVUI::SetLayer(kPointLayer, point);
  vec_pos_list.emplace_back(point);
  return *point;
}

void MainCityPersonPathEditTool::AddEdge(Node* first, Node* second) {
  line_pos1_list.emplace_back(first);
  line_pos2_list.emplace_back(second);
}

void MainCityPersonPathEditTool::Select(Node& point) {
  // The former point goes back to a scale of one, whatever scale its template had.
  if (last_click_go) last_click_go->SetLocalScale(Vector3::One);
  last_click_go = &point;
  point.SetLocalScale(Vector3::One * kSelectedScale);
}

void MainCityPersonPathEditTool::OnClick(Node* hit) {
  Node* point = PointOf(hit);
  // A click beside the points always joins the new point to the selected one; between existing
  // points only Control does.
  const bool joins = !point || Input::IsHeld(Engine::Key::Control);
  if (!point) {
    if (!m_input) return;
    point = &AddPoint();
    point->SetPosition(m_input->lastWorldPosition);
  }
  // The edge has to come before Select, which overwrites last_click_go. Clicking the ground for A
  // and then for B gives the edge from B to A; A itself gets none if nothing was selected.
  if (joins && last_click_go) AddEdge(point, last_click_go);
  Select(*point);
}

void MainCityPersonPathEditTool::OnDoubleClick(Node* hit) {
  Node* point = PointOf(hit);
  if (!point) return;
  // Going backwards, an erased entry shifts only edges that were already checked. With A-B, B-C
  // and C-D, removing B erases index 1, then 0, and leaves C-D.
  for (size_t edge = EdgeCount(); edge-- > 0;) {
    if (line_pos1_list[edge] != point && line_pos2_list[edge] != point) continue;
    line_pos1_list.erase(line_pos1_list.begin() + edge);
    line_pos2_list.erase(line_pos2_list.begin() + edge);
  }
  std::erase_if(vec_pos_list, [point](const Node* vertex) { return vertex == point; });
  // The node goes last, as the searches above still compare with it.
  Engine::DestroyNow(point);
}

void MainCityPersonPathEditTool::OnDrag(Node* hit, Engine::Vector2 delta) {
  Node* point = PointOf(hit);
  if (!point) {
    // The camera looks along a diagonal of the ground, so the screen's axes lie at 45 degrees to the world's.
    const Engine::Vector2 step = delta / 15 * 1.4142135f * 0.5f;
    // A drag of (15, 0) gives a step of about 0.71 and moves the camera by (0.71, 0, -0.71), which
    // is one unit along the diagonal.
    GetNode().SetLocalPosition(GetNode().LocalPosition() + Vector3(step.x + step.y, 0, step.y - step.x));
    return;
  }
  if (!m_input) return;
  // Otherwise the ray could hit the dragged point itself. It is shown again whether or not the ray
  // hits, and without a hit the point stays where it was.
  hit->SetActive(false);  // the ray is to find what lies under it
  const bool isOverGround = m_input->Raycast(Input::MousePosition());
  hit->SetActive(true);
  if (isOverGround) point->SetPosition(m_input->lastWorldPosition);
}

void MainCityPersonPathEditTool::OnScroll(Node*, float amount) {
  if (camera) camera->fieldOfView = std::clamp(camera->fieldOfView + amount, kMinFieldOfView, kMaxFieldOfView);
}

// -- The file

void MainCityPersonPathEditTool::Read() {
  std::string error;
  // A missing file is read as an empty text, which yields an error and no graph, so the scene's
  // points stay as they are.
  const std::string text = Engine::Files::Exists(FilePath()) ? GuardedFiles::LoadFile(FilePath()) : "";
  const std::optional<DevTools::WalkerGraph> graph = DevTools::WalkerGraph::Read(text, error);
  if (!error.empty()) Debuger::LogError(error);
  // An error alone doesn't stop the loading: a graph that was read up to a fault still replaces
  // the points.
  if (!graph) return;

  if (point_list_root) {
    // The children are copied first, since destroying them changes the list being walked.
    const Points old(point_list_root->Children().rbegin(), point_list_root->Children().rend());
    for (Node* point : old) Engine::DestroyNow(point);
  }
  vec_pos_list = line_pos1_list = line_pos2_list = {};
  for (const Vector3& vertex : graph->vertices) {
    // The last vertex ends up selected, though not enlarged, so the next click on the ground
    // continues from it.
    last_click_go = &AddPoint();
    last_click_go->SetLocalPosition(vertex);
  }
  // The indices fit because the list was emptied above and refilled in the graph's order, and
  // WalkerGraph::Read has checked each edge against the vertices.
  for (const auto& [first, second] : graph->edges) AddEdge(vec_pos_list[first], vec_pos_list[second]);
}

// Without the points that were destroyed, and the edges with an end that is not a vertex.
DevTools::WalkerGraph MainCityPersonPathEditTool::ToGraph() const {
  DevTools::WalkerGraph graph;
  std::unordered_map<const Node*, size_t> indices;
  for (const Node* point : vec_pos_list) {
    if (!point) continue;
    // The index counts the vertices written so far, not the places in vec_pos_list. If the second
    // of three points was destroyed, the third gets index 1 and the numbering has no gap.
    indices[point] = graph.vertices.size();
    // The local position where it can be: a trip through the world's space would round what was read from the file.
    const bool isLocal = !point_list_root || point->Parent() == point_list_root;
    graph.vertices.push_back(isLocal ? point->LocalPosition() : point_list_root->ToLocal(point->Position()));
  }
  for (size_t edge = 0; edge < EdgeCount(); ++edge) {
    const auto first = indices.find(line_pos1_list[edge]), second = indices.find(line_pos2_list[edge]);
    // A destroyed end finds nothing here, because null is never entered into the map.
    if (first != indices.end() && second != indices.end()) graph.edges.emplace_back(first->second, second->second);
  }
  return graph;
}

void MainCityPersonPathEditTool::Save() {
  const std::string text = ToGraph().ToText();
  // The folder must exist before the file can be written. Both calls report success as 0, and a
  // failure of the first skips the second.
  const bool isSaved = GuardedFiles::CreateDirectory(GraphFolder()) == 0 &&
                       GuardedFiles::SaveBytes(FilePath(), Engine::BytesOf(text)) == 0;
  // Success is an error line too, so that it shows whatever the log's switches hide.
  Debuger::LogError(isSaved ? "保存成功" : "The walker graph could not be written to " + FilePath());
}
