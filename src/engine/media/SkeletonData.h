#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Asset.h"

namespace Engine {

// An animation of a skeleton.
struct SkeletonClip {
  std::string name;
  float length = 1;  // seconds
  static void Describe(TypeInfo<SkeletonClip>& type);
};

// The animations that a skeleton knows, as a file:
//
//   <SkeletonData>
//     <animations>
//       <item name="wave" length="1.5"/>
//     </animations>
//   </SkeletonData>
class SkeletonData final : public Asset {
 public:
  static void Describe(TypeInfo<SkeletonData>& type);

  std::vector<SkeletonClip> animations;
  const SkeletonClip* Find(std::string_view name) const;  // or null
};

}  // namespace Engine
