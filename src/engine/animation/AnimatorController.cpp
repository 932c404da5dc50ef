/*
 * Reads an animation state machine from its file, hands out its clips and builds the plan that
 * animators play. Load fills a controller through a PartReader and then asks for the plan, which
 * is kept in m_plan and returned by later calls. Clips declared in the file belong to the
 * controller: they are copied with it and destroyed with it, while clips found elsewhere are just
 * referred to by its states.
 */
#include "engine/animation/AnimatorController.h"

#include <algorithm>

#include "engine/animation/AnimatorPlan.h"
#include "engine/content/FieldCopy.h"
#include "engine/content/PartReader.h"

namespace Engine {

AnimatorController::AnimatorController() = default;
AnimatorController::~AnimatorController() = default;

Asset* AnimatorController::Load(AssetFile file) {
  // A state's clip is looked up in this file first, then in the content.
  const AssetFinder find = [&file](std::string_view path, const ClassInfo& wanted) -> Asset* {
    // The lambda reads file.place and file.find when it is called, so Load may move the bytes out
    // of the file but not these two.
    const auto& own = static_cast<AnimatorController&>(*file.place).m_ownClips;
    const auto clip = std::ranges::find(own, path, [](const Ref<AnimationClip>& clip) { return clip->Name(); });
    return clip == own.end() ? file.find(path, wanted) : clip->Get();
  };
  const auto read = [](PartReader& reader, pugi::xml_node root, AnimatorController& controller) {
    const auto readClip = [&](pugi::xml_node element) {
      auto* clip = reader.Make<AnimationClip>(element);
      if (!clip) return;
      controller.m_ownClips.emplace_back(clip);
      clip->SetName(element.attribute("name").value());
      reader.ReadFields(element, *clip, "name");
    };
    reader.ReadFields(root, controller, {}, readClip);
    reader.JoinReferences([](const std::string&, const ClassInfo&) { return nullptr; });
    controller.Plan();  // so that mistakes are reported at load time
  };
  return PartReader::Load<AnimatorController>({file.path, std::move(file.bytes), find, file.place}, read);
}

std::vector<AnimationClip*> AnimatorController::Clips() const {
  std::vector<AnimationClip*> clips;
  const auto add = [&](AnimationClip* clip) {
    // States without a clip are skipped, and a clip that several states share is listed once, at
    // its first place.
    if (clip && std::ranges::find(clips, clip) == clips.end()) clips.push_back(clip);
  };
  for (const Ref<AnimationClip>& clip : m_ownClips) add(clip);
  for (const ControllerLayer& layer : m_layers) {
    for (const ControllerState& state : layer.states) add(state.clip);
  }
  return clips;
}

const AnimatorPlan& AnimatorController::Plan() const {
  // The plan points into m_layers, so the vectors of layers and states must not be reallocated
  // once it exists.
  if (!m_plan) m_plan = std::make_unique<AnimatorPlan>(*this);
  return *m_plan;
}

// A copy has clips of its own, so that their events may be replaced for it alone.
void AnimatorController::TakeContent(const Asset& original) {
  for (const AnimationClip* clip : static_cast<const AnimatorController&>(original).m_ownClips) {
    if (!clip) continue;
    AnimationClip* copy = MakeAnother(*clip);
    CopyFields(*clip, *copy, CopiedObjects());
    copy->SetName(clip->Name());
    m_ownClips.emplace_back(copy);
    for (ControllerLayer& layer : m_layers) {
      for (ControllerState& state : layer.states) {
        // This relies on m_layers already holding the original's references. States that play one
        // of its own clips are turned to the copy; the others go on sharing theirs.
        if (state.clip.Get() == clip) state.clip = copy;
      }
    }
  }
}

void AnimatorController::AtDestruction() {
  for (const Ref<AnimationClip>& clip : m_ownClips) DestroyNow(clip);
}

}  // namespace Engine
