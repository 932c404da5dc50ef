#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/values/Dictionary.h"
#include "engine/values/IntVector2.h"

// The constants of the UI: the screen that windows are designed for, and where fonts and atlases come from.
class MVUISettings {
 public:
  static constexpr std::string_view ProjectName = "MV";
  static constexpr Engine::IntVector2 DesignSize = {1334, 750};
  static constexpr float NarrowAspect = 1.7f;  // a squarer screen shows the whole design width, and more height

  static constexpr std::string_view FontDirAtResources = "fonts";
  static constexpr std::string_view NewFontDirPath = "Assets/AssetRes_BaseBundle/font";
  static const std::vector<std::string> FontSuffixList;
  static constexpr std::string_view DefaultFontName = "rodinui";

  static constexpr std::string_view UIImageRootDir = "Assets/AssetRes/atlas_ugui";
  static constexpr std::string_view DynResourceIconDir = "Assets/AssetRes/dyn_resource_icon";
  // The UI's sprite atlases with their authoring folders. Of two sprites with one name, the earlier atlas's is used.
  static const Engine::Dictionary<std::string, std::string> AtlasNameAndDir;

  static inline bool IsDynamicCreateUI = false;
  static inline bool EnableDynamicAtlas = false;
};
