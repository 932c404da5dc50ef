#pragma once

#include <cstdint>
#include <string>

#include "engine/content/Asset.h"

namespace Engine {

// What is known of a video before it is shown.
struct VideoFormat {
  int64_t frameCount = 30;
  float frameRate = 30;
  int32_t width = 1280, height = 720;
  double Length() const { return static_cast<double>(frameCount) / frameRate; }
};

// A video. Frames are not decoded, so a small file beside the video describes it, with the extension "video":
//
//   <VideoClip frameCount="90" frameRate="30" width="1344" height="750"/>
class VideoClip final : public Asset, public VideoFormat {
 public:
  static void Describe(TypeInfo<VideoClip>& type);
  static Asset* Load(AssetFile file);

  // The format of a video file on the device. One without a description file beside it is taken to last for a second,
  // with a warning in the log. Throws InputOutputError when there is no video, FormatError when the description is
  // invalid.
  static VideoFormat FormatOf(const std::string& path);
};

}  // namespace Engine
