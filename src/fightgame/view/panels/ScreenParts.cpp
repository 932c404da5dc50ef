/*
 * Fills a screen's member references from a table of child paths in one pass, and reports each
 * required row that fails.
 */
#include "fightgame/view/panels/ScreenParts.h"

#include "engine/device/ContentMistakes.h"
#include "engine/values/Format.h"

namespace MavoGame {

bool ScreenPart::FindAll(Engine::Node* root, std::string_view panel, std::initializer_list<ScreenPart> parts) {
  bool isComplete = true;
  for (const ScreenPart& part : parts) {
    Engine::Node* node = root ? root->Find(part.m_path) : nullptr;
    // The assignment stands first in the condition, so an optional part's member is also written,
    // or emptied when its node is missing.
    if (part.m_assign(part.m_member, node) || part.m_need == Optional) continue;
    isComplete = false;
    if (!root) continue;
    const char* message = node ? "{0}: the node \"{1}\" lacks its component" : "{0}: the template has no node \"{1}\"";
    Engine::ReportMistake(Engine::Format(message, panel, part.m_path));
  }
  return isComplete;
}

}  // namespace MavoGame
