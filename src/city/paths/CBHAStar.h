#pragma once

#include <array>
#include <cstdlib>

#include "city/paths/GridSearch.h"
#include "engine/values/TypeInfoFwd.h"

namespace MavoGame {

// The path finder of the current walker managers. It takes the straight line when that is clear, else it searches with
// a weighted estimate, which is fast but need not find the shortest route. Only a straight line cuts walls' corners.
class CBHAStar : public City::FlagGrid {
 public:
  // Why no way was found.
  enum class eErrorCode : int32_t { eErrMaxTry, eErrCannotFind, eErrParam, eErrMa };
  enum CostSave : int32_t { CostStraight = 10, CostDiagonal = 14 };

  CBHAStar(int32_t width, int32_t height) : FlagGrid(width, height) {}

  // True when `route` holds one. For a target that isn't free it is one cell at most: the last one of the line toward
  // it before anything is in the way.
  bool FindPath(const City::SearchRequest& request, City::CellRoute& route);
  eErrorCode GetErrorType() const { return m_nErrorType; }  // of the last search that failed

  // Whether the straight line is clear. `lastPos` becomes its last free cell, and stays when there is none.
  bool LineTest2(City::Cell from, City::Cell to, City::Cell& lastPos) const;

  static void Describe(Engine::TypeInfo<CBHAStar>& type);

 private:
  struct Rules {
    using Cost = int32_t;
    static constexpr Cost kStraight = CostStraight, kDiagonal = CostDiagonal;
    static constexpr bool kCutsCorners = false;
    static constexpr std::array<City::Cell, 8> kSteps{
        {{1, 0}, {0, 1}, {-1, 0}, {0, -1}, {1, 1}, {-1, 1}, {-1, -1}, {1, -1}}};

    static Cost Estimate(City::Cell offset, int32_t weight) {
      return (std::abs(offset.x) + std::abs(offset.y)) * kStraight * weight;
    }
  };

  bool Fail(eErrorCode error);

  City::GridSearch<Rules> m_search;
  eErrorCode m_nErrorType = eErrorCode::eErrMaxTry;
};

}  // namespace MavoGame
