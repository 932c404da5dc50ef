#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// The depth categories of the older kit's images, the hindmost one first.
enum class ImgDepthType : int32_t {
  PageMask,
  BgIcon,
  AtlasBg,
  AtlasBasicComponent,
  AtlasIcon,
  AtalsMainScene,
  DynIcon,
  UpperAtlas,
  UpperIcon,
  Label
};

// Marks an image of the older kit with its depth category, for scripts to read.
class MVImgDepth final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVImgDepth>& type);

  // Nothing in the program depends on it.
  ImgDepthType m_depthType = ImgDepthType::BgIcon;
};
