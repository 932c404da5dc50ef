/*
 * Holds plain records without methods: the look of a label, the look of a sprite, the gap between
 * two blocks, and a component's style with its size.
 */
#pragma once

#include <array>
#include <string>

#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPicture.h"

// What the authoring tools of the older screens write about styles. The running game reads none of it.
namespace MaVo::Xml2Prefab {

struct MVLabelStyleInfo {
  std::string styleId, fontName;
  int32_t fontSize = 0;
  Engine::FontStyle fontStyle = Engine::FontStyle::Normal;
  std::string color;
  bool gradient = false;
  std::string upColor, downColor;
  Engine::KitTextEffect effectStyle = Engine::KitTextEffect::None;
  Engine::Vector2 effectDistance;
  std::string effectColor;
  int32_t spacingX = 0, spacingY = 0;
};

struct MVSpriteStyleInfo {
  std::string spriteName;
  Engine::KitDrawType type = Engine::KitDrawType::Simple;
  std::string advancedParam;
  int32_t left = 0, right = 0, top = 0, bottom = 0;
  std::string belong_type;
  bool isNew = false;
  int32_t tileGrid = 0;
  // Starts at -1, so a border that was never filled in differs from one of 0.
  std::array<int32_t, 4> border = {-1, -1, -1, -1};
};

// The pair is ordered: RenderUtil::UpdateContainerUI likewise asks with the upper block's id
// first.
struct MVBlockSpacingInfo {
  std::string upId, downId;
  float spacing = 0;
};

struct MVComponentInfo {
  std::string componentName, styleName;
  int32_t width = 0, height = 0;
};

}  // namespace MaVo::Xml2Prefab
