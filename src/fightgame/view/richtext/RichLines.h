#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

// A laid-out rich text, in the space of its rectangle: the origin is the pivot, and y grows upward.
namespace MavoGame {

enum class CharType : int32_t { Normal, UnderWire, DeleteWire };  // a glyph, an underline, a strike-through

// A corner of a drawn character, measured from the text's pivot.
struct RichVertex {
  Engine::Vector2 position, uv0;
  Engine::Colour32 color;

  static void Describe(Engine::TypeInfo<RichVertex>& type);
};

// A character as it is drawn.
struct CharData {
  CharType cType = CharType::Normal;
  std::array<RichVertex, 4> vertices;  // top left, top right, bottom right, bottom left

  static void Describe(Engine::TypeInfo<CharData>& type);
};

// An emoji, by its centre.
struct AssetData {
  int32_t emojiId = 0;
  float x = 0, y = 0, width = 0, height = 0;

  static void Describe(Engine::TypeInfo<AssetData>& type);
};

// A part of a text that can be tapped, and what a tap reports.
struct LinkData {
  Engine::Rectangle rect;
  std::shared_ptr<const std::string> arg;  // shared by all lines of the link, however long it is

  static void Describe(Engine::TypeInfo<LinkData>& type);
};

// A line of a text as it is drawn.
struct LineData {
  float x = 0, y = 0, z = 0;  // the top left corner
  float width = 0, height = 0;
  float charMaxHeight = 0, charMinY = 0, charMaxY = 0;  // of its glyphs, around the baseline
  std::vector<CharData> charDatas;
  std::vector<AssetData> assetDatas;
  std::vector<LinkData> linkDatas;

  static void Describe(Engine::TypeInfo<LineData>& type);
};

// The lines and their size. It keeps its memory from one layout to the next.
class RichLines {
 public:
  std::span<LineData> All() { return {m_lines.data(), m_count}; }
  std::span<const LineData> All() const { return {m_lines.data(), m_count}; }
  void Clear() {
    m_count = 0;
    preferredSize = {};
  }

  // An empty line behind the others, which counts once it is kept.
  LineData& Begin(float height);
  void Keep() { ++m_count; }

  Engine::Vector2 preferredSize;

 private:
  std::vector<LineData> m_lines;
  size_t m_count = 0;
};

}  // namespace MavoGame
