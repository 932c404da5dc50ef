/*
 * Loads ".clip" files: the XML root's content is read into a new clip's fields by means of the
 * class's description.
 */
#include "engine/animation/AnimationClip.h"

#include "engine/content/PartReader.h"

namespace Engine {

AssetKind AnimationClip::Kind() {
  const auto load = [](AssetFile file) -> Asset* {
    return PartReader::Load<AnimationClip>(file, [](PartReader& reader, pugi::xml_node root, AnimationClip& clip) {
      reader.ReadFields(root, clip.Class(), clip.Class().fromObject(&clip));
    });
  };
  return {.classInfo = &ClassOf<AnimationClip>, .endings = "clip", .load = load};
}

}  // namespace Engine
