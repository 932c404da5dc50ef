/*
 * Loads patterns and patches from a content file and turns them into the rules that a BrickLayer
 * tries. Load reads the patterns as objects of their own and then joins the references to them by
 * name. Rules resolves mirrors and copies the bricks, so a finished rule no longer depends on the
 * patterns.
 */
#include "worldmap/fog/LegaoPatchManager.h"

#include <algorithm>
#include <ranges>

#include "engine/content/PartReader.h"
#include "engine/device/ContentMistakes.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"
#include "engine/values/Format.h"
#include "engine/values/TypeInfo.h"

namespace {

WorldMap::BrickRule RuleOfPatch(const LegaoPatchInfo& info, const LegaoPatch& patch) {
  // Resolve asks for the same trigger before it looks at rules, so a patch without one would be
  // dead weight.
  if (!LegaoGradual::TriggerDefaultMoveDir(patch.type, patch.relativeIndex)) {
    throw Engine::FormatError(
        Engine::Format("no patch can fire on type {0} at relativeIndex {1}", patch.type, patch.relativeIndex));
  }
  if (!info.condition || !info.result) throw Engine::FormatError("a patch lacks its condition or its result");
  return {patch.type,        patch.relativeIndex,      patch.relativeOffset,
          patch.relativeDir, info.condition->Bricks(), info.result->Bricks()};
}

}  // namespace

std::vector<LegaoGradual> LegaoPattern::Bricks() const {
  std::vector<const LegaoPattern*> mirrors;
  const LegaoPattern* source = this;
  for (; source->isMirror && source->mirrorTarget; source = source->mirrorTarget) {
    // Meeting a pattern twice means that the chain of mirrors is a ring, which would keep this
    // loop going forever.
    if (std::ranges::find(mirrors, source) != mirrors.end()) {
      throw Engine::FormatError("the pattern \"" + source->name + "\" is a mirror of itself");
    }
    mirrors.push_back(source);
  }
  std::vector<LegaoGradual> bricks;
  for (const LegaoData& data : source->datas) {
    LegaoGradual brick{data.type, data.rotate, data.min};
    // Checked before the flips, because GetMirror uses type and rotation as table indices.
    if (!brick.IsValid()) {
      throw Engine::FormatError("the pattern \"" + source->name + "\" has a brick of an unknown type or rotation");
    }
    // Starts with the mirror nearest to the data, as widths may differ. Column 0 goes to 2 through
    // a width of 3 and then to 1 through a width of 4; the other way round it would end at -1.
    for (const LegaoPattern* mirror : mirrors | std::views::reverse) brick = brick.GetMirror(mirror->targetWidth);
    bricks.push_back(brick);
  }
  return bricks;
}

std::vector<WorldMap::BrickRule> LegaoPatchManager::Rules() const {
  std::vector<WorldMap::BrickRule> rules;
  for (const LegaoPatchInfo& info : patchInfos) {
    for (const LegaoPatch& patch : info.patchs) {
      // Caught for each patch, so that a bad one is reported and left out while the others keep
      // their order, which is the order of trying.
      try {
        rules.push_back(RuleOfPatch(info, patch));
      } catch (const Engine::FormatError& error) {
        Engine::ReportMistake(m_file + ": " + error.Message());
      }
    }
  }
  return rules;
}

Engine::Asset* LegaoPatchManager::Load(Engine::AssetFile file) {
  const auto read = [&](Engine::PartReader& reader, pugi::xml_node root, LegaoPatchManager& manager) {
    manager.m_file = file.path;
    reader.ReadFields(root, manager, {}, [&](pugi::xml_node element) {
      auto* pattern = reader.Make<LegaoPattern>(element);
      if (!pattern) return;
      manager.m_patterns.emplace_back(pattern);
      reader.ReadFields(element, *pattern);
    });
    // Comes after all fields are read, so a patch or mirror may name a pattern that stands later
    // in the file. Of patterns with the same name, the first is taken.
    reader.JoinReferences([&](const std::string& name, const Engine::ClassInfo&) -> Engine::Object* {
      const auto found = std::ranges::find_if(manager.m_patterns, [&](const auto& part) { return part->name == name; });
      return found == manager.m_patterns.end() ? nullptr : found->Get();
    });
  };
  return Engine::PartReader::Load<LegaoPatchManager>(file, read);
}

void LegaoPatchManager::AtDestruction() {
  // The patterns were made for this manager alone, so they go with it.
  for (LegaoPattern* pattern : m_patterns) Engine::DestroyNow(pattern);
}
