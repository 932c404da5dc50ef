#pragma once

namespace MavoGame {

// How far the opening story has come. The numbers are stored in the player's preferences.
enum class GameArchiveNode {
  None,
  Stage3_Timeline1,
  Stage3_Fight,
  Stage3_Timeline2,
  Stage3_Timeline3,
  Stage3_Timeline4,
  EnterSLG1,  // from here on the story goes on in the main city
  SLG1_GuideEnd,
  EnterSLG2,
  SLG2_GuideEnd,
  CangKuJiaoTan_End,
  SLG3_GuideEnd,
  FightWithABTEnd
};

}  // namespace MavoGame
