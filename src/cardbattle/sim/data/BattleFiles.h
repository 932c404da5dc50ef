#pragma once

#include <memory>
#include <string>

// Battles that need nothing but a folder of plain files: while it lives, they find their tables in "battle/tables.json"
// and their texts in "resources/". Tests and the program `battle` play with it. Everything is read at once, so battles
// may run on other threads afterwards. A battle without one of its texts would be another battle, so here, unlike in
// the game, each of them must be there and be whole.
class BattleFiles {
 public:
  // Throws InputOutputError or FormatError with the name of the file.
  explicit BattleFiles(std::string content);
  ~BattleFiles();
  BattleFiles(const BattleFiles&) = delete;
  BattleFiles& operator=(const BattleFiles&) = delete;

 private:
  class Tables;
  class Texts;
  static void PlugIn(Tables* tables, Texts* texts);

  std::unique_ptr<Tables> m_tables;
  std::unique_ptr<Texts> m_texts;
};
