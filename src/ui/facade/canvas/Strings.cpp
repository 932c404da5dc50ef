/*
 * Fills the table of texts by id, binds nodes to its ids, and builds strings for labels. Binding
 * runs in two stages: ReadDocItems turns lines into items, and BindDocItems looks up each child
 * and gives it its id. Both kits share these stages and differ only in whether a colon splits off
 * a status. The items hold views into the caller's lines, so they must not outlive that string.
 */
#include "ui/facade/canvas/Strings.h"

#include <charconv>
#include <optional>
#include <vector>

#include "core/json/JSONObject.h"
#include "engine/device/ContentMistakes.h"
#include "engine/values/Characters.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "ui/widgets/older/UiUtil.h"
#include "ui/widgets/status/MVUIStatusText.h"
#include "ui/widgets/text/MVDynDoc.h"

using Engine::Node;

namespace {

struct TransDocItem {
  int32_t m_id;
  std::string_view m_path;
  std::optional<std::string_view> m_status;
};

std::vector<TransDocItem> ReadDocItems(std::string_view lines, bool readsStatus) {
  std::vector<TransDocItem> items;
  for (const std::string_view line : Engine::Split(lines, "\n")) {
    if (line.empty()) continue;
    const std::vector<std::string_view> fields = Engine::Split(line, " ");
    // A line with fewer than two fields has no id. Fields after the second are ignored, and a path
    // with a blank in it fails here, because its second piece is no number.
    const std::optional<int32_t> id = fields.size() > 1 ? Engine::ReadInt32(fields[1]) : std::nullopt;
    if (!id) {
      Engine::WarnOfMistake("SetTextsEditor: no text id in the line \"" + std::string(line) + "\"");
      continue;
    }
    TransDocItem& item = items.emplace_back(TransDocItem{*id, fields[0], std::nullopt});
    // Without statuses, 0 stands for "no split", just as a colon at the very start does; both keep
    // the path whole.
    const size_t colon = readsStatus ? item.m_path.find(':') : 0;
    if (colon == 0 || colon == std::string_view::npos) continue;
    // The status is taken before the path is shortened, since both are cut from the same view:
    // "title:done 1001" gives the status "done", then the path "title".
    item.m_status = item.m_path.substr(colon + 1);
    item.m_path = item.m_path.substr(0, colon);
  }
  return items;
}

void BindDocItems(const std::vector<TransDocItem>& items, Node* root) {
  for (const TransDocItem& item : items) {
    Node* node = MVUINew::GetTrans(root, item.m_path);
    if (!node) continue;
    // The status component is sought on the root, not on the child. If the root has none, the
    // child is bound like one without a status.
    auto* statuses = item.m_status ? root->Get<MVUIStatusText>() : nullptr;
    if (statuses) statuses->SetTextId(*item.m_status, item.m_id);
    MVDynDoc::AddTo(*node, item.m_id, statuses != nullptr);
  }
}

std::string ColouredRun(std::string_view colour, std::string_view text, std::string_view endTag) {
  return UiUtil::ColorToString(UiUtil::IntToColor(colour)).append(text).append(endTag);
}

}  // namespace

void MVUINew::SetDocLabelData(std::string_view json) {
  const JSONObject document(json);
  // Filled apart from the table in use, so that an error on a repeated id leaves that one
  // untouched. JSON that is no table leaves this empty, which clears all labels.
  Engine::Dictionary<int32_t, std::string> labels;
  if (document.IsTable()) {
    for (const std::string& key : document.keys()) {
      // A key that can't be read as a number counts as id 0.
      labels.Add(Engine::ReadInt32(key).value_or(0), document.GetField(key).str());
    }
  }
  MVDynDoc::doc_label() = std::move(labels);
}

void MVUINew::SetTextsEditor(std::string_view lines, Node* node) {
  BindDocItems(ReadDocItems(lines, true), node);
}

void MVUI::SetTextsEditor(std::string_view lines, Node* node) {
  BindDocItems(ReadDocItems(lines, false), node);
}

std::string MVUINew::InsertColorForString(std::string_view colour, std::string_view text) {
  return ColouredRun(colour, text, "</color>");
}

std::string MVUI::InsertColorForString(std::string_view colour, std::string_view text) {
  return ColouredRun(colour, text, "[-]");
}

std::string MVUINew::GetConvertedString(std::string_view codePoints) {
  std::string text;
  for (const std::string_view piece : Engine::Split(codePoints, "-")) {
    uint32_t code = 0;
    const char* end = piece.data() + piece.size();
    const auto [stop, error] = std::from_chars(piece.data(), end, code, 16);
    // Surrogates, 0xD800 to 0xDFFF, are halves of UTF-16 pairs and no characters by themselves.
    const bool isCharacter = code <= 0x10FFFF && (code < 0xD800 || code > 0xDFFF);
    // Comparing the stop with the end rejects trailing letters: "48" is read whole, but "4G" stops
    // after the 4. One bad piece fails the whole string, and no partial text is returned.
    if (error != std::errc() || stop != end || !isCharacter) {
      throw Engine::FormatError("\"" + std::string(piece) + "\" is not a hexadecimal code point.");
    }
    Engine::AppendCharacter(text, code);
  }
  return text;
}
