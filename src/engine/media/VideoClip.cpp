/*
 * Reads the small description of a video, checks its numbers and gives them out as an asset or as
 * a bare format. FormatOf goes through Load, so both ways keep to the same limits.
 */
#include "engine/media/VideoClip.h"

#include "engine/content/PartReader.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Files.h"

namespace Engine {

Asset* VideoClip::Load(AssetFile file) {
  return PartReader::Load<VideoClip>(file, [&](PartReader& reader, pugi::xml_node root, VideoClip& clip) {
    reader.ReadFields(root, clip);
    // The negated test also turns away a frame rate that is not a number, which "frameRate <= 0"
    // would let through.
    if (clip.frameCount < 1 || !(clip.frameRate > 0) || clip.width < 1 || clip.height < 1) {
      throw FormatError(file.path + ": a video's frame count, frame rate, width and height must be above 0");
    }
  });
}

VideoFormat VideoClip::FormatOf(const std::string& path) {
  const std::string format = std::string(WithoutEnding(path)) + ".video";
  if (!Files::Exists(format)) {
    if (!Files::Exists(path)) throw InputOutputError("There is no video \"" + path + "\"");
    WarnOfMistake("The length of the video \"" + path + "\" is unknown");
    return {};
  }
  const AssetFinder findNothing = [](std::string_view, const ClassInfo&) { return nullptr; };
  Ref<Asset> place;
  auto* clip = static_cast<VideoClip*>(Load({format, Files::ReadBytes(format), findNothing, place}));
  // Copies the format out of the temporary asset, which is gone after the next line.
  const VideoFormat result = *clip;
  DestroyNow(clip);
  return result;
}

}  // namespace Engine
