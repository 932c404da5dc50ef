/*
 * Holds the fog of the whole map as a shared buffer of pixels, 1 for fog and 0 for clear, and
 * derives from it the tile that a cell shows. A cell is a block of pixels, which SetCell fills as
 * a whole, so a test of the cell reads just one of them. Provinces and inner areas are lists of
 * cell indices in map files; a list is read and checked completely before the first cell changes.
 * Cells outside the grid are ignored when written and count as fogged when read.
 */
#include "worldmap/fog/WorldMapFogState.h"

#include <rapidjson/reader.h>

#include <algorithm>
#include <optional>

#include "core/json/JSONObject.h"
#include "engine/device/ContentMistakes.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "engine/values/ParseJson.h"
#include "worldmap/map/MVMapUtil.h"

namespace {

// Made at its first use, so that a reset leaves nothing: the leak checker cannot follow a Dictionary to its later
// blocks, and would report those that are still there when a test program ends.
struct SharedFogState {
  std::optional<WorldMapFogState> state;
};

using FogSide = WorldMapFogState::EnumFogSide;
// Each side has its own bit, so a rule can test or mark two sides in one step.
constexpr uint8_t FogSideBit(FogSide side) {
  return 1 << static_cast<int>(side);
}
constexpr uint8_t kFogLeft = FogSideBit(FogSide::Left), kFogRight = FogSideBit(FogSide::Right);
constexpr uint8_t kFogTop = FogSideBit(FogSide::Top), kFogBot = FogSideBit(FogSide::Bot);

// A rule applies when its two neighbours (or one, named twice) are fogged and no earlier rule has marked one of the
// sides `unmarked`. The last rule that applies chooses the tile.
struct FogEdgeRule {
  Engine::IntVector2 first, second;
  uint8_t unmarked, marks;
  // The constructor stores `tile` under `key` in FogDisplayType, and GetFogTypeList looks it up
  // there.
  const char* key;
  const char* tile;
};

// The order matters. Corners come first and mark two sides, which blocks the straight rules for
// these sides; the diagonal rules come last and need both of their sides unmarked. If just (-1, 0)
// and (0, -1) are fogged, the first rule marks Bot and Left, MidRight and MidTop are then blocked,
// and InnerTopRight remains.
constexpr FogEdgeRule kFogEdgeRules[] = {
    {{-1, 0}, {0, -1}, 0, kFogBot | kFogLeft, "InnerTopRight", "Fog_up_right_corner"},
    {{0, -1}, {1, 0}, 0, kFogBot | kFogRight, "InnerTopLeft", "Fog_up_left_corner"},
    {{-1, 0}, {0, 1}, 0, kFogTop | kFogLeft, "InnerBotRight", "Fog_down_right_corner"},
    {{1, 0}, {0, 1}, 0, kFogTop | kFogRight, "InnerBotLeft", "Fog_down_left_corner"},
    {{-1, 0}, {-1, 0}, kFogLeft, kFogLeft, "MidRight", "Fog_right_middle"},
    {{1, 0}, {1, 0}, kFogRight, kFogRight, "MidLeft", "Fog_left_middle"},
    {{0, 1}, {0, 1}, kFogTop, kFogTop, "MidBot", "Fog_down_middle"},
    {{0, -1}, {0, -1}, kFogBot, kFogBot, "MidTop", "Fog_up_middle"},
    {{-1, -1}, {-1, -1}, kFogBot | kFogLeft, 0, "OuterTopRight", "Fog_up_right"},
    {{1, -1}, {1, -1}, kFogBot | kFogRight, 0, "OuterTopLeft", "Fog_up_left"},
    {{-1, 1}, {-1, 1}, kFogTop | kFogLeft, 0, "OuterBotRight", "Fog_down_right"},
    {{1, 1}, {1, 1}, kFogTop | kFogRight, 0, "OuterBotLeft", "Fog_down_left"},
};

std::string ProvinceFile(int32_t mapId) {
  return "fog_info_" + Engine::ToText(mapId);
}

std::string InnerAreaFile(int32_t mapId) {
  return "center_area_coords_" + Engine::ToText(mapId);
}

// JSONObject reads what it can of a file that is cut off, and the last index of that would name a wrong cell.
bool IsCompleteMapFile(const std::string& text) {
  // Trailing commas and comments are accepted, and parsing stops after the first complete value,
  // so text behind it does no harm.
  constexpr unsigned kFlags =
      rapidjson::kParseTrailingCommasFlag | rapidjson::kParseCommentsFlag | rapidjson::kParseStopWhenDoneFlag;
  // Starts at the first brace and skips what stands before it. Without a brace the stream is
  // empty, which fails to parse.
  rapidjson::StringStream stream(text.c_str() + std::min(text.find('{'), text.size()));
  rapidjson::BaseReaderHandler<> ignore;
  return Engine::ParseJson<kFlags>(stream, ignore);
}

// Nothing when an entry is not a list of integers.
std::optional<std::vector<int32_t>> MapIndicesOf(const JSONObject& areas, const std::vector<int32_t>& ids) {
  std::vector<int32_t> indices;
  // A file that holds no object gives an empty list, which changes no cell and reports no mistake.
  if (!JSONObject::IsObject(areas)) return indices;
  for (const int32_t id : ids) {
    const JSONObject area = areas.GetField(Engine::ToText(id));
    // An id that the file does not have is skipped; the other ids still count.
    if (!area) continue;
    if (!area.IsArray()) return std::nullopt;
    for (int32_t i = 0; i < area.list_count(); ++i) {
      const JSONObject index = area.GetListAt(i);
      // Gives up the indices collected so far too, so one bad entry keeps the whole call from
      // changing cells.
      if (!index.IsInt()) return std::nullopt;
      indices.push_back(index.AsInt());
    }
  }
  return indices;
}

// Guards the two accessors that take a bare pixel index: a wrong index throws here, whereas
// SetCell ignores a wrong cell.
size_t CheckedFogPixel(int32_t index) {
  if (index >= 0 && index < WorldMapFogState::TextureWidth * WorldMapFogState::TextureHeight) return index;
  throw Engine::RangeError("The fog buffer has no pixel " + Engine::ToText(index) + ".");
}

}  // namespace

WorldMapFogState* WorldMapFogState::Instance() {
  std::optional<WorldMapFogState>& state = Engine::FreshState<SharedFogState>().state;
  // Created on first use. Its buffer starts with zeros, which means clear, so a map that should
  // begin fogged needs a call of Reset.
  return state ? &*state : &state.emplace();
}

WorldMapFogState::WorldMapFogState() : m_buffer(TextureWidth * TextureHeight) {
  // "Mid" belongs to no rule: it is the tile of a fogged cell to which none of them applies.
  FogDisplayType.Add("Mid", "Fog_middle");
  for (const FogEdgeRule& rule : kFogEdgeRules) FogDisplayType.Add(rule.key, rule.tile);
}

void WorldMapFogState::Reset() {
  std::ranges::fill(m_buffer, 1);
}

void WorldMapFogState::SetBufferVisible(int32_t index, bool isFogged) {
  // Changes a single pixel, not the whole block of a cell.
  m_buffer[CheckedFogPixel(index)] = isFogged;
}

bool WorldMapFogState::GetBufferVisible(int32_t index) const {
  return m_buffer[CheckedFogPixel(index)];
}

bool WorldMapFogState::IsValidFogXY(int32_t x, int32_t y) const {
  return x >= 0 && x < WidthCellNum && y >= 0 && y < HeightCellNum;
}

bool WorldMapFogState::GetFogIsClearByXy(int32_t x, int32_t y) const {
  const Engine::IntVector2 pixel = FogXy2BufferXy(x, y);
  // The buffer is read only after the coordinates have passed the check. Cells outside the grid
  // are not clear, so cells at the border have fog as neighbours.
  return IsValidFogXY(x, y) && !m_buffer[pixel.x + pixel.y * TextureWidth];
}

void WorldMapFogState::SetCell(int32_t x, int32_t y, bool isFogged) {
  if (!IsValidFogXY(x, y)) return;
  const Engine::IntVector2 pixel = FogXy2BufferXy(x, y);
  for (int32_t row = pixel.y; row < pixel.y + GridHeightPixel; ++row) {
    std::fill_n(&m_buffer[pixel.x + row * TextureWidth], GridWidthPixel, isFogged);
  }
}

void WorldMapFogState::SetBufferByMapIndex(int32_t mapIndex, bool isFogged) {
  // Indices run row by row: with a width of W, index W + 2 is the cell (2, 1). A negative index
  // gives a negative x or y, which SetCell ignores.
  SetCell(mapIndex % WidthCellNum, mapIndex / WidthCellNum, isFogged);
}

JSONObject WorldMapFogState::GetProvinceData(int32_t mapId) const {
  return MVMapUtil::GetMapDataText(ProvinceFile(mapId));
}

JSONObject WorldMapFogState::GetInnerAreaData(int32_t mapId) const {
  return MVMapUtil::GetMapDataText(InnerAreaFile(mapId));
}

void WorldMapFogState::SetProvinceVisible(int32_t mapId, const std::vector<int32_t>& ids, bool visible) {
  SetAreasVisible(ProvinceFile(mapId), ids, visible);
}

void WorldMapFogState::SetInnerAreaVisible(int32_t mapId, const std::vector<int32_t>& ids, bool visible) {
  SetAreasVisible(InnerAreaFile(mapId), ids, visible);
}

void WorldMapFogState::SetAreasVisible(const std::string& file, const std::vector<int32_t>& ids, bool visible) {
  const std::string text = MVMapUtil::GetMapDataText(file);
  // An incomplete file changes nothing and is not reported here.
  if (!IsCompleteMapFile(text)) return;
  const auto indices = MapIndicesOf(text, ids);
  if (!indices)
    return Engine::ReportMistake("The map file \"" + file + "\" has an area that is not a list of integers.");
  for (const int32_t index : *indices) SetBufferByMapIndex(index, !visible);
}

Engine::Array<std::optional<std::string>> WorldMapFogState::GetFogTypeList(int32_t x, int32_t y) const {
  const auto isFogged = [&](Engine::IntVector2 offset) { return !GetFogIsClearByXy(x + offset.x, y + offset.y); };
  const char* key = isFogged({}) ? "Mid" : nullptr;
  uint8_t marked = 0;
  for (const FogEdgeRule& rule : kFogEdgeRules) {
    // If just (-1, 0) and (-1, -1) are fogged, MidRight applies and marks Left, which blocks
    // OuterTopRight, so the tile is "Fog_right_middle". With (-1, -1) alone no side is marked, and
    // it is "Fog_up_right".
    if ((marked & rule.unmarked) || !isFogged(rule.first) || !isFogged(rule.second)) continue;
    marked |= rule.marks;
    key = rule.key;
  }
  // The list has one entry, which is empty for a clear cell without fogged neighbours.
  return {key ? std::optional(FogDisplayType.At(key)) : std::nullopt};
}
