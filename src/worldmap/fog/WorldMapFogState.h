#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/values/Conversion.h"
#include "engine/values/Dictionary.h"
#include "engine/values/IntVector2.h"
#include "engine/values/TypeInfoFwd.h"

class JSONObject;

// Which cells of the world map are fogged. It lives apart from WorldMapFog, which draws it, so that the map's helpers
// can ask without a scene; changing it directly redraws nothing. A cell is 2 x 2 pixels of the buffer. Writers pass
// over cells outside the grid, and readers take them as fogged.
class WorldMapFogState {
 public:
  // A side of a cell of fog.
  enum class EnumFogSide : int32_t { Left, Right, Top, Bot };

  static constexpr int32_t WidthCellNum = 340, HeightCellNum = 160;
  static constexpr int32_t GridWidthPixel = 2, GridHeightPixel = 2;
  static constexpr int32_t TextureWidth = WidthCellNum * GridWidthPixel;
  static constexpr int32_t TextureHeight = HeightCellNum * GridHeightPixel;

  // The state of the fog, which all share.
  static WorldMapFogState* Instance();
  WorldMapFogState();  // all clear
  void Reset();        // all fogged

  Engine::Dictionary<std::string, std::string> FogDisplayType;  // the names of the edge tiles

  // Lays or takes away the fog on a pixel, by its index from 0. One outside is an error.
  void SetBufferVisible(int32_t index, bool isFogged);
  // Whether fog lies on a pixel, by its index from 0. One outside is an error.
  bool GetBufferVisible(int32_t index) const;
  const std::vector<uint8_t>& Buffer() const { return m_buffer; }  // row by row; 1 is fogged

  // Whether there is such a cell.
  bool IsValidFogXY(int32_t x, int32_t y) const;
  // The first pixel of a cell.
  Engine::IntVector2 FogXy2BufferXy(int32_t x, int32_t y) const { return {x * GridWidthPixel, y * GridHeightPixel}; }
  // Whether no fog lies on the cell; false for one outside the map.
  bool GetFogIsClearByXy(int32_t x, int32_t y) const;
  void SetCell(int32_t x, int32_t y, bool isFogged);
  void SetBufferByMapIndex(int32_t mapIndex, bool isFogged);  // the index is y * WidthCellNum + x

  // The map's files list the map indices of each id. Every call reads its file anew.
  JSONObject GetProvinceData(int32_t mapId) const;
  // The cells of a map's inner areas, as its file lists them.
  JSONObject GetInnerAreaData(int32_t mapId) const;
  // Removes the fog from provinces of a map, or brings it back. WorldMapFog also shows it.
  void SetProvinceVisible(int32_t mapId, const std::vector<int32_t>& ids, bool visible);
  // Removes the fog from inner areas of a map, or brings it back. WorldMapFog also shows it.
  void SetInnerAreaVisible(int32_t mapId, const std::vector<int32_t>& ids, bool visible);

  // One entry: the edge tile that the cell shows, or nil far from the fog.
  Engine::Array<std::optional<std::string>> GetFogTypeList(int32_t x, int32_t y) const;

  static void Describe(Engine::TypeInfo<WorldMapFogState>& type);

 private:
  void SetAreasVisible(const std::string& file, const std::vector<int32_t>& ids, bool visible);

  std::vector<uint8_t> m_buffer;
};
