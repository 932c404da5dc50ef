/*
 * Keeps an error level for each facade and turns a row's message into text for the log or an
 * exception. Messages of the script side are logged at once; those of the system side go through
 * MVUI::ReportError, where the stored level decides. Both levels sit in one shared state but are
 * set and read apart.
 */
#include "ui/root/paths/Rows.h"

#include <string>

#include "base/runtime/Debuger.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"
#include "ui/root/paths/FacadeState.h"

using Engine::Node;

namespace {

struct FacadeStates {
  UiRoot::FacadeState ofScripts, ofSystem;
};

std::string FillMessage(std::string_view message, const Node* node, std::string_view path) {
  // The name goes in first, so a "{path}" inside a node's name would be filled in too. Without a
  // node the name is empty.
  const std::string withName = Engine::Replace(message, "{name}", node ? node->Name() : "");
  return Engine::Replace(withName, "{path}", path);
}

}  // namespace

UiRoot::FacadeState& MVUINew::State() {
  return Engine::FreshState<FacadeStates>().ofScripts;
}

UiRoot::FacadeState& MVUI::State() {
  return Engine::FreshState<FacadeStates>().ofSystem;
}

void MVUINew::SetErrorLevel(int32_t level) {
  State().sErrorLevel = level;
}

void MVUI::SetErrorLevel(MVUIErrorLevel level) {
  State().sErrorLevel = static_cast<int32_t>(level);
}

Node* MVUI::GetTrans(Node* root, std::string_view path) {
  if (root && !root->IsDestroyed()) return root->Find(path);
  // A row with a message of its own then adds a second report, unless this one throws.
  ReportError("GetTrans trans null : path is " + std::string(path));
  return nullptr;
}

void MVUI::ReportError(std::string_view error) {
  const std::string text = "[MVUI Error]:" + std::string(error);
  const auto level = static_cast<MVUIErrorLevel>(State().sErrorLevel);
  if (level == MVUIErrorLevel::Error) Debuger::LogError(text);
  if (level == MVUIErrorLevel::Exception) throw Engine::Error("Exception", text);
}

void UiRoot::ScriptManner::Report(std::string_view message, const Node* node, std::string_view path) {
  Debuger::LogError(FillMessage(message, node, path));
}

void UiRoot::SystemManner::Report(std::string_view message, const Node* node, std::string_view path) {
  MVUI::ReportError(FillMessage(message, node, path));
}
