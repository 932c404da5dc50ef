#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

namespace MavoGame {

// The localised texts of the fight game, the card battle and the stories. They live in the scripts' documents; the
// function DataDocm.GetFieldCustom is asked for each, and its answers are cached. With Client::isFightScene, and
// without scripts, every text is empty.
class FGDocmData {
 public:
  // The texts that several screens of the fight game use, by their numbers.
  enum class CommonLabelText {
    EnemyArrive = 1000,
    TapScreenToFight = 1001,
    BossIncoming = 1002,
    GetNewHero = 1006,
    TapScreenToContinue = 1007,
    UnLockAutoFight = 1049,
    UnLockAcceX2 = 1050,
    UnLockAcceX3 = 1051,
    Auto = 1052,
    Manual = 1053,
    AccelerateOne = 1054,
    AccelerateTwo = 1055,
    AccelerateThree = 1056
  };
  using Label = std::optional<std::string>;

  static constexpr std::string_view DocList[] = {"doc_fightgame", "doc_guider", "doc_battle"};
  static constexpr std::string_view FieldList[] = {"name", "content", "name"};
  static constexpr int32_t MAX_NUM = 50;  // a document's cache is emptied when it is this full

  static void Init();  // forgets the function and the cache

  static Label GetLabelByCfg(int32_t index);  // by a row of CsvTextInfoCfg
  static Label GetLabel(int32_t docIndex, int32_t fieldIndex, int32_t docId);
  static Label GetLabel(std::string_view doc_name, std::string_view field_name, int32_t docId);
  // With the values in place of STRING0, STRING1 and so on.
  static std::string GetEscLabel(int32_t docIndex, int32_t fieldIndex, int32_t docId,
                                 const std::vector<Engine::Value>& param_list);

  static void Describe(Engine::TypeInfo<FGDocmData>& type);
};

void Describe(Engine::EnumDescription<FGDocmData::CommonLabelText>& type);

}  // namespace MavoGame
