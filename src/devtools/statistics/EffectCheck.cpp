/*
 * Sets up which effects a check covers, by group, and splits a text file into lines for its
 * callers.
 */
#include "devtools/statistics/EffectCheck.h"

#include "base/runtime/Debuger.h"
#include "engine/device/Files.h"
#include "engine/values/Text.h"

void EditorCheckController::OnCreated() {
  // The assignments replace whole lists; kitUiEffect and m_List stay as they are.
  uiEffect = {"build_ok_ui_eff",
              "build_ok_ui_eff_0",
              "build_ok_ui_eff_78",
              "eff_radar_barbarian_normal",
              "eff_radar_barbarian_others",
              "eff_radar_barbarian_special",
              "eff_radar_tile_normal",
              "eff_radar_tile_others",
              "eff_radar_tile_special"};
  bigslgeffect = {"eff_bianjie01", "eff_bianjie02", "eff_bianjie03", "eff_bianjie04", "eff_bianjie05",
                  "eff_bianjie06", "eff_bianjie07", "eff_bianjie08", "eff_bianjie09"};
  fightEffect = {"Assets/AssetRes/fightgame/effect"};
  littleslgEffect = {"Assets/AssetRes/3DUI/high/Effects/ChangJing_Effect"};
}

std::vector<std::string> EditorCheckController::ReadToTxt(const std::string& path) {
  if (!Engine::Files::Exists(path)) {
    Debuger::LogError("不存在当前文件：" + path);
    return {};
  }
  // Windows line ends become "\n" first, or each of their lines would keep a trailing "\r".
  const std::string text = Engine::Replace(Engine::Files::ReadText(path), "\r\n", "\n");
  std::vector<std::string> lines;
  for (const std::string_view line : Engine::Split(text, "\n")) lines.emplace_back(line);
  // "a\nb\n" splits into "a", "b" and an empty piece, which is dropped; "a\n\n" keeps one empty
  // line.
  if (lines.back().empty()) lines.pop_back();  // the last line's end begins no new line
  return lines;
}
