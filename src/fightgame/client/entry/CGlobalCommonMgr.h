#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/values/TypeInfoFwd.h"

namespace MavoGame {

struct SkillCsvInfo;
struct SkillDataCsvInfo;

// The switch between the main city and the fight scene, the fight mode's share of a reload, and small lookups and
// texts.
class CGlobalCommonMgr {
 public:
  static void SwitchGameScene(bool isSLG, int32_t lastMapId = -1);  // isSLG: to the city
  static void OnReload();                                           // also ends the stage and the battle connection

  static std::shared_ptr<SkillCsvInfo> GetCSVSkill(int32_t nSkillID);
  static std::shared_ptr<SkillDataCsvInfo> GetCSVSkillData(int32_t dataId);
  // Whether the table of settings is there, and the number for a key; 0 for an unknown one.
  static bool TrygetSystemParamByInt(std::string_view id, int32_t& ret);
  // Whether the table of settings is there, and the text for a key.
  static bool TrygetSystemParamByStr(std::string_view id, std::string& ret);

  static std::string Span2Str(int64_t ticks);                    // of 100 ns: "1天 02:03:04"
  static std::string ServerTime2Str(int64_t t);                  // Unix seconds, in the device's time zone
  static std::string GetTimeStringFromSeconds(int32_t seconds);  // "59:59", "01:00:00"
  static std::string GetTimeStringFromFrameCount(int32_t frameCount);

  static void Describe(Engine::TypeInfo<CGlobalCommonMgr>& type);
};

}  // namespace MavoGame
