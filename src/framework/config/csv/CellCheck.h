#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace MavoGame {

// While one exists, the tables that this thread loads list the cells that they cannot read whole. The game reads such
// cells as 0, or in part, and says nothing; a tool that publishes tables refuses them.
class CellCheck {
 public:
  struct Mistake {
    int32_t row, column;  // data row and column, from 0
    std::string reason;
  };

  CellCheck();
  ~CellCheck();
  CellCheck(const CellCheck&) = delete;
  CellCheck& operator=(const CellCheck&) = delete;
  static CellCheck* Current();  // null when none exists

  std::vector<Mistake> mistakes;
  bool isReadingRecord = false;  // only then is it known which cell is read
  // Whether a reader has to throw FormatError for a wrong text.
  static bool RefusesWrongTexts() { return Current() && Current()->isReadingRecord; }
};

}  // namespace MavoGame
