#pragma once

#include <string>
#include <vector>

#include "engine/content/Asset.h"
#include "worldmap/fog/BrickLayer.h"

// One brick of a pattern.
struct LegaoData {
  int32_t type = 0, rotate = 0;
  Engine::IntVector2 min;

  static void Describe(Engine::TypeInfo<LegaoData>& type);
};

// A group of bricks: its own, or those of another pattern, mirrored in x.
class LegaoPattern final : public Engine::Object {
 public:
  std::string name;
  std::vector<LegaoData> datas;
  bool isMirror = false;
  int32_t targetWidth = 2;
  Engine::Ref<LegaoPattern> mirrorTarget;

  // Throws FormatError for an invalid brick, or when patterns mirror each other in a circle.
  std::vector<LegaoGradual> Bricks() const;

  static void Describe(Engine::TypeInfo<LegaoPattern>& type);
};

// The cell of a brick on which a replacement fires, and how the patterns are laid on that brick.
struct LegaoPatch {
  int32_t type = 0, relativeIndex = 0;
  Engine::IntVector2 relativeOffset;
  int32_t relativeDir = 0;

  static void Describe(Engine::TypeInfo<LegaoPatch>& type);
};

// A rule: where the first pattern is found, the second one takes its place.
struct LegaoPatchInfo {
  Engine::Ref<LegaoPattern> condition, result;
  std::vector<LegaoPatch> patchs;

  static void Describe(Engine::TypeInfo<LegaoPatchInfo>& type);
};

// The replacement rules of the brick fog, from a ".patches" file (docs/content.md). The patterns are its parts.
class LegaoPatchManager final : public Engine::Asset {
 public:
  std::vector<LegaoPatchInfo> patchInfos;

  // In the order of the file. Each patch that cannot be used logs an error and is left out.
  std::vector<WorldMap::BrickRule> Rules() const;

  static Engine::Asset* Load(Engine::AssetFile file);
  static void Describe(Engine::TypeInfo<LegaoPatchManager>& type);

 private:
  void AtDestruction() override;

  std::string m_file;
  std::vector<Engine::Ref<LegaoPattern>> m_patterns;
};
