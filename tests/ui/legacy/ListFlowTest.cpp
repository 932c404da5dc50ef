/*
 * Checks where ListFlow puts records when a list fills its view like words in lines. Places are
 * the middles of the records, counted from the middle of the view with y upwards. A forward flow
 * starts at the upper left corner and a backward one at the lower right. A zero vector is the
 * answer for a record that has no room.
 */
#include "ui/legacy/list/ListFlow.h"

#include <gtest/gtest.h>

#include "engine/values/Numbers.h"
#include "ui/legacy/list/ListWindow.h"

namespace {

using Engine::Vector2;
using Legacy::FlowFrame;
using Legacy::ListFlow;

TEST(ListFlow, PlacesRecordsLikeWordsInLines) {
  struct Case {
    const char* what;
    FlowFrame frame;
    Vector2 margin;
    std::vector<Vector2> sizes, places;
  };
  // In the first case -150 + 75 = -75 and 300 - 50 = 250; the third record goes below the taller
  // one, 300 - 150 - 50 = 100. Backward the same sums run from the other corner.
  const FlowFrame forward{{300, 600}, false, true, 300, {}}, backward{{300, 600}, false, false, 0, {}};
  // Halves round to the even number: 299.5 gives 300, but 298.5 gives 298, too narrow for a record
  // of 299.
  const Case cases[] = {
      {"a taller record",
       forward,
       {},
       {{150, 100}, {150, 150}, {150, 100}, {150, 100}},
       {{-75, 250}, {75, 225}, {-75, 100}, {75, 100}}},
      {"room below a short one", forward, {}, {{150, 200}, {150, 100}, {150, 100}}, {{-75, 200}, {75, 250}, {75, 150}}},
      {"no margin above the first row", forward, {0, 10}, {{300, 100}, {300, 100}}, {{0, 250}, {0, 140}}},
      {"wider than the row", forward, {}, {{301, 100}}, {{0, 0}}},
      {"299.5 rounds up", {{300, 600}, false, true, 299.5f, {}}, {}, {{300, 100}}, {{0, 250}}},
      {"298.5 rounds down", {{300, 600}, false, true, 298.5f, {}}, {}, {{299, 100}}, {{0, 0}}},
      {"padding", {{300, 600}, false, true, 200, {20, 0}}, {}, {{200, 100}, {200, 100}}, {{-30, 250}, {-30, 150}}},
      {"backward", backward, {}, {{150, 100}, {150, 150}, {150, 100}}, {{75, -250}, {-75, -225}, {75, -100}}},
      {"one row", {{300, 600}, true, true, 300, {}}, {10, 10}, {{200, 100}, {200, 100}}, {{-50, 250}, {160, 250}}},
      {"one row backward",
       {{300, 600}, true, false, 0, {}},
       {10, 10},
       {{200, 100}, {200, 100}},
       {{50, -250}, {-160, -250}}},
  };
  for (const Case& test : cases) {
    ListFlow flow(test.frame);
    for (size_t i = 0; i < test.sizes.size(); ++i) {
      // The flow remembers what it has placed, so the records have to go in one after the other.
      const Vector2 place(flow.Place(test.sizes[i], test.margin));
      EXPECT_TRUE(place == test.places[i]) << test.what << ", record " << i << ": " << place.x << ", " << place.y;
    }
  }
}

TEST(ListFlow, MixedSizesNeverRunOutOfCornersAndNeverOverlap) {
  Engine::Random random(7);
  for (int list = 0; list < 1000; ++list) {
    ListFlow flow({{300, 601}, false, list % 2 == 0, 300, {}});  // at an odd height no record is centred on the origin
    std::vector<Engine::Rectangle> placed;
    for (int record = 0; record < 30; ++record) {
      // At most 300 wide, which is the whole row, so there is room for the record at some height.
      const Vector2 size =
          Vector2{static_cast<float>(random.Between(1, 6)), static_cast<float>(random.Between(1, 4))} * 50;
      const Engine::Vector3 place = flow.Place(size, {});
      ASSERT_FALSE(place == Engine::Vector3()) << "list " << list;
      const Engine::Rectangle area = Legacy::RectangleAround(place, size);
      for (const Engine::Rectangle& earlier : placed) ASSERT_FALSE(area.Overlaps(earlier)) << "list " << list;
      placed.push_back(area);
    }
  }
}

}  // namespace
