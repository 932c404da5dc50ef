/*
 * Converts the graph of walking points to JSON text and back. Read parses the text, takes the
 * vertices and then the edges, whose numbers it checks against the vertices just read. ToText
 * writes the same layout, with fixed values for the people and speeds, which Read ignores.
 */
#include "devtools/grapheditor/WalkerGraph.h"

#include <rapidjson/document.h>

#include <cmath>
#include <cstdint>

#include "engine/values/Format.h"
#include "engine/values/Numbers.h"

namespace DevTools {
namespace {

constexpr int32_t kMaxPeople = 15;
constexpr float kMaxSpeed = 2.5f, kMinSpeed = 1;

std::string ArrayText(const std::vector<std::string>& rows) {
  std::string text = "[\n";
  // The last row is told by its address, not its text: an equal row earlier in the list must keep
  // its comma. No rows give an empty but valid array.
  for (const std::string& row : rows) text += "\t\t[" + row + (&row == &rows.back() ? "]\n" : "],\n");
  return text + "\t]";
}

// The numbers of an array that has exactly `count` of them, each within the range of a float; else none.
std::vector<double> NumbersOf(const rapidjson::Value& row, size_t count) {
  // An empty result can stand for a fault because the callers ask for two or three numbers, never
  // for none.
  if (!row.IsArray() || row.Size() != count) return {};
  std::vector<double> numbers;
  for (const rapidjson::Value& number : row.GetArray()) {
    if (!number.IsNumber() || !std::isfinite(number.GetFloat())) return {};
    numbers.push_back(number.GetDouble());
  }
  return numbers;
}

// These two give the fault, or the empty text.
std::string ReadVertices(const rapidjson::Value& rows, WalkerGraph& graph) {
  for (const rapidjson::Value& row : rows.GetArray()) {
    const std::vector<double> xyz = NumbersOf(row, 3);
    if (xyz.empty())
      return Engine::Format("config.json: vertex {0} is not three numbers", std::ssize(graph.vertices) + 1);
    graph.vertices.emplace_back(xyz[0], xyz[1], xyz[2]);
  }
  return {};
}

std::string ReadEdges(const rapidjson::Value& rows, WalkerGraph& graph) {
  const auto isVertex = [&graph](double number) {
    // With three vertices 1, 2 and 3 pass, while 0, 4 and 1.5 fail. The check comes before the
    // conversion to an index, so subtracting 1 can't go below zero.
    return number >= 1 && number <= static_cast<double>(graph.vertices.size()) && number == std::floor(number);
  };
  for (const rapidjson::Value& row : rows.GetArray()) {
    const std::vector<double> ends = NumbersOf(row, 2);
    if (ends.empty() || !isVertex(ends[0]) || !isVertex(ends[1])) {
      return Engine::Format("config.json: edge {0} is not two numbers of vertices", std::ssize(graph.edges) + 1);
    }
    graph.edges.emplace_back(Engine::ToInteger(ends[0]) - 1, Engine::ToInteger(ends[1]) - 1);
  }
  return {};
}

}  // namespace

std::string WalkerGraph::ToText() const {
  std::vector<std::string> vertexRows, edgeRows;
  for (const Engine::Vector3& vertex : vertices) {
    vertexRows.push_back(Engine::Format("{0}, {1}, {2}", vertex.x, vertex.y, vertex.z));
  }
  for (const auto& [from, to] : edges) edgeRows.push_back(std::to_string(from + 1) + ", " + std::to_string(to + 1));
  // Doubled braces stand for single ones in the text.
  return Engine::Format(
      "{{\n\t\"max_people\": {0},\n\t\"max_speed\": {1},\n\t\"min_speed\": {2},\n\t\"vertex\": {3},\n\t\"edge\": "
      "{4}\n}}",
      kMaxPeople, kMaxSpeed, kMinSpeed, ArrayText(vertexRows), ArrayText(edgeRows));
}

std::optional<WalkerGraph> WalkerGraph::Read(std::string_view text, std::string& error) {
  // Not JSONObject, which makes what it can of a text that is cut off: such a file must not replace the scene's points.
  rapidjson::Document file;
  // The iterative parser keeps deep nesting off the call stack. A text that fails to parse leaves
  // no object, so the lookup below reports the field as absent.
  file.Parse<rapidjson::kParseFullPrecisionFlag | rapidjson::kParseIterativeFlag>(text.data(), text.size());
  const auto arrayOf = [&](const char* field) -> const rapidjson::Value* {
    if (file.IsObject() && file.HasMember(field) && file[field].IsArray()) return &file[field];
    error = Engine::Format("config.json没有{0}字段", field);
    return nullptr;
  };
  const rapidjson::Value* vertexRows = arrayOf("vertex");
  if (!vertexRows) return std::nullopt;
  WalkerGraph graph;
  error = ReadVertices(*vertexRows, graph);
  // After a bad vertex the edges are left out, since their numbers could mean vertices that were
  // not read.
  if (!error.empty()) return graph;
  // Without a list of edges the vertices are still returned, along with the error.
  if (const rapidjson::Value* edgeRows = arrayOf("edge")) error = ReadEdges(*edgeRows, graph);
  return graph;
}

}  // namespace DevTools
