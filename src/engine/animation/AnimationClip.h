#pragma once

#include <string>
#include <vector>

#include "engine/animation/EventCall.h"
#include "engine/content/Asset.h"
#include "engine/values/Curve.h"

namespace Engine {

// A call when a clip passes this time.
struct ClipEvent : EventCall {
  float time = 0;  // in seconds; after the clip's end it is the end
  static void Describe(TypeInfo<ClipEvent>& type);
};

// A curve that animates one field over the clip's time.
struct ClipMove : Curve {
  std::string node;       // the path below the animated node: "Panel/Title"
  std::string component;  // its class; without one the field is the node's own
  std::string field;      // "alpha", "localPosition.y"; "localScale" without an axis has the value on all of them
  static void Describe(TypeInfo<ClipMove>& type);
};

// An animation clip that animators play. A file "NAME.clip" says:
//
//   <AnimationClip length="0.5">
//     <events><Event time="0.5" method="TriggerEvent" text="opened"/></events>
//     <moves>
//       <Move node="Panel" field="localScale">
//         <keys><Key time="0" value="0.8"/><Key time="0.5" value="1"/></keys>
//       </Move>
//     </moves>
//   </AnimationClip>
class AnimationClip final : public Asset {
 public:
  static void Describe(TypeInfo<AnimationClip>& type);

  float length = 1;  // in seconds
  // The clip begins again at its end.
  bool isLooping = false;
  std::vector<ClipEvent> events;  // changes affect running playback at once
  std::vector<ClipMove> moves;
};

}  // namespace Engine
