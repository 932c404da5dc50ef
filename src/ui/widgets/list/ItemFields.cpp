/*
 * Tells where an item of the old list stands in the new one by comparing field values among its
 * neighbours before and after. FindByFields makes a witness of each field that tells this item
 * apart, CountKept measures how well the rest of the matched items agree, and the witness of the
 * highest rank decides. Places are counted from the first neighbour until a result is returned.
 */
#include "ui/widgets/list/ItemFields.h"

#include <algorithm>
#include <tuple>

using Engine::Value;

namespace Widgets {
namespace {

// Negative like kHasGone, so that one test for less than 0 rules out both.
constexpr int32_t kIsShared = -2;

// Such a field names nobody.
bool IsEmpty(const Value& value) {
  return value.IsNull() || value == Value("");
}

// The index of the value, kHasGone, or kIsShared when several items have it.
int32_t PlaceOf(const Value& value, const std::vector<Value>& values) {
  // In the values A, B, A, the place of B is 1, A is shared and C has gone.
  const auto place = std::ranges::find(values, value);
  if (place == values.end()) return kHasGone;
  return std::find(place + 1, values.end(), value) == values.end() ? static_cast<int32_t>(place - values.begin())
                                                                   : kIsShared;
}

// From 0 or from 1.
bool CountsItems(const ItemField& field, int32_t first) {
  // With 10 as the first index, the values 10, 11, 12 count the items, and so do 11, 12, 13. Nulls
  // are passed over, and both lists must count from the same start.
  const auto countsFrom = [](int32_t start, const std::vector<Value>& values) {
    for (int32_t i = 0; i < std::ssize(values); ++i) {
      if (!values[i].IsNull() && values[i].AsInt32() != start + i) return false;
    }
    return true;
  };
  const auto countsBoth = [&](int32_t start) {
    return countsFrom(start, field.before) && countsFrom(start, field.now);
  };
  return countsBoth(first) || countsBoth(first + 1);
}

struct Witness {
  int32_t field, index;
  bool isId, isCount;
  int32_t matched = 0;  // how many items it finds again
  int32_t kept = 0;     // how many of their other fields are as they were

  // Compared from left to right: an id beats any number of kept fields, and a counting field loses
  // only a tie.
  auto Rank() const { return std::tuple(isId, kept, !isCount); }
};

void CountKept(const std::vector<ItemField>& fields, Witness& witness) {
  const ItemField& field = fields[witness.field];
  // Three items matched by this field, each with two other fields unchanged, give matched 3 and
  // kept 6.
  for (const Value& value : field.before) {
    const int32_t before = IsEmpty(value) ? kHasGone : PlaceOf(value, field.before), now = PlaceOf(value, field.now);
    if (before < 0 || now < 0) continue;
    ++witness.matched;
    for (const ItemField& other : fields) witness.kept += &other != &field && other.before[before] == other.now[now];
  }
}

}  // namespace

bool TellsMost(const ItemField& field, const std::vector<ItemField>& fields) {
  int32_t count = 0, told = 0;
  for (size_t i = 0; i < field.before.size(); ++i) {
    // Items without any field don't count. Of 5 that have some, 3 with a value of their own are
    // enough, as 6 > 5, but 2 are not.
    count += std::ranges::any_of(fields, [i](const ItemField& any) { return !any.before[i].IsNull(); });
    told += !IsEmpty(field.before[i]) && PlaceOf(field.before[i], field.before) != kIsShared;
  }
  const bool isAloneOfItsTemplate = told == 1 && field.before.size() > 1;  // the next one may have the same value
  return 2 * told > count && !isAloneOfItsTemplate;
}

int32_t FindByFields(const Neighbours& neighbours, const std::vector<ItemField>& fields, const ListedItems& now) {
  const int32_t place = neighbours.index - neighbours.first;
  std::vector<Witness> witnesses;
  for (int32_t i = 0; i < std::ssize(fields); ++i) {
    const ItemField& field = fields[i];
    const Value& own = field.before[place];
    const int32_t found = PlaceOf(own, field.now);
    // A value that is missing from the new neighbours still makes a witness, for it may show that
    // the item has gone.
    if (IsEmpty(own) || found == kIsShared || PlaceOf(own, field.before) == kIsShared) continue;
    if (!field.isId && !TellsMost(field, fields)) continue;
    const bool isCount = CountsItems(field, neighbours.first);
    CountKept(fields, witnesses.emplace_back(i, found, field.isId && !isCount, isCount));
  }
  if (witnesses.empty()) return kIsUnnamed;
  const Witness best = *std::ranges::max_element(witnesses, {}, &Witness::Rank);
  if (best.isCount) return kIsUnnamed;
  const bool isContradicted = std::ranges::any_of(
      witnesses, [&](const Witness& other) { return other.Rank() == best.Rank() && other.index != best.index; });
  // Equally good witnesses that point to different places cancel each other out. Ids that disagree
  // mean that the item as it was no longer exists.
  if (isContradicted) return best.isId ? kHasGone : kIsUnnamed;
  // Without an id, at least one other field must be kept for every two matched items: with 6
  // matched, 3 kept are enough and 2 are not.
  if (!best.isId && (best.matched == 0 || 2 * best.kept < best.matched)) return kIsUnnamed;
  if (best.index >= 0) return neighbours.first + best.index;
  // It may have gone far away.
  const ItemField& field = fields[best.field];
  return FindOnly(now, neighbours.itemName,
                  [&](const ListedItem& item) { return field.read(item) == field.before[place]; });
}

}  // namespace Widgets
