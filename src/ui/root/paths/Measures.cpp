/*
 * Measures a line of text and looks up block gaps, keeping the generator and the gap table in a
 * shared MeasureState.
 */
#include "ui/root/paths/Measures.h"

#include <optional>

#include "core/json/JSONObject.h"
#include "core/settings/BuiltInJson.h"
#include "engine/scene/FreshState.h"
#include "engine/text/Text.h"

namespace {

struct MeasureState {
  Engine::TextGenerator generator;
  std::optional<JSONObject> s_space_info;  // read on first use
};

}  // namespace

float MVUINew::CalculateMinTextHeight(Engine::Text* text) {
  if (!text) return 0;
  Engine::TextSettings settings = text->SettingsFor({});
  // Overflow both ways keeps the empty extents from wrapping or cutting the sample.
  settings.horizontal = Engine::HorizontalOverflow::Overflow;
  settings.vertical = Engine::VerticalOverflow::Overflow;
  settings.hasHiddenLines = true;
  // "Ap" reaches above and below the baseline. A height of 48 at 2 pixels per unit gives 24.
  return Engine::FreshState<MeasureState>().generator.PreferredHeight(u"Ap", settings) / text->PixelsPerUnit();
}

bool MVUI::GetBlockSpacingInfo(std::string_view upId, std::string_view downId, float& spacing) {
  if (upId.empty() || downId.empty()) return false;
  std::optional<JSONObject>& table = Engine::FreshState<MeasureState>().s_space_info;
  // Filled once, even if the result is no table, so later calls don't read again.
  if (!table) table.emplace(ReadBuiltInJson("UI/Config/block_spacing_config"));
  if (!table->IsTable()) return false;
  // The order counts: "a" above "b" looks up "a-b", not "b-a".
  const JSONObject entry = table->GetField(std::string(upId) + "-" + std::string(downId));
  if (entry.IsNumber()) spacing = entry.AsFloat();
  return entry.IsNumber();
}
