#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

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

  ImgDepthType m_depthType = ImgDepthType::BgIcon;
};
