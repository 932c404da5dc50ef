#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/values/Numbers.h"
#include "ui/widgets/WidgetWorld.h"
#include "ui/widgets/list/ItemCallbacks.h"

// A list changes at random while one or two fingers rest on buttons in its rows. Each finger has to tap the row that it
// has pressed, wherever that has gone, and nothing when its item has left the list. `World` is the fixture of a screen.
// In some rounds the values say nothing certain but the items' place. Then a tap may get lost, but none goes wrong.
// Sorting such a list anew brings most rows out of view, where nothing tells which item they have become.
//
// The items have one of two templates, "row" and "done", and some change it meanwhile. A row that was pressed can't go
// over to the other template, so nobody hears of its tap. Each copy has a child that is named after its template.
template <class World>
class HeldRowsGame : public World {
 protected:
  using Node = Engine::Node;
  using Vector2 = Engine::Vector2;
  using Ids = std::vector<int32_t>;

  // Fills the list from `model`.
  virtual void Show(bool resetPos) = 0;
  // A change of another kind to the item at `index` or to the view. False when the list has none.
  virtual bool Change(int32_t /*index*/) { return false; }
  // Then what they show always tells which item a row has become.
  virtual bool ShowsAllRows() const { return false; }
  virtual Vector2 ScreenPlace(const Node* button) = 0;
  virtual const Node* FrontAt(Vector2 screenPoint) = 0;
  // Lets the button call Hear with the item's id when it is tapped.
  virtual void Bind(Node* button, int32_t id) = 0;
  virtual void SetText(Node& row, const std::string& text) = 0;
  virtual Engine::Rectangle ScreenAreaOf(const Node& row) = 0;
  virtual void TypeInto(Node& row) = 0;
  virtual const Node* TypedInto() const = 0;  // the row, or null

  void Hear(int32_t id) { heard.push_back(id); }
  int32_t Below(size_t end) { return random.Below(0, static_cast<int32_t>(end)); }
  int32_t NewId() {
    if (Below(3) == 0) done.insert(lastId + 1);
    return ++lastId;
  }
  std::string TemplateOf(int32_t id) const { return done.contains(id) ? "done" : "row"; }
  void ChangeTemplateOf(int32_t id) {
    if (!done.erase(id)) done.insert(id);
    changed.insert(id);
  }
  // The list shows another item there, or the same with another template.
  void ChangeModelAt(int32_t index) {
    if (Below(2)) {
      ChangeTemplateOf(model[index]);
    } else {
      model[index] = NewId();
    }
  }
  // Calls `add` with the template and the value of each item.
  void AddAll(const std::function<void(const std::string& name, const std::vector<Engine::Value>& value)>& add) const {
    const std::vector<Engine::Value> values = Values();
    for (size_t i = 0; i < values.size(); ++i) add(TemplateOf(model[i]), {values[i]});
  }
  std::vector<Engine::Value> Values() const {
    std::vector<Engine::Value> values;
    for (const int32_t id : model) {
      if (mode == Mode::Ids) values.emplace_back(id);
      if (mode == Mode::Indices || mode == Mode::Days) values.emplace_back(values.size());
      if (mode == Mode::FreshTables) values.emplace_back(Engine::Table{{"id", id}});
      if (mode == Mode::Ranks) {
        const auto rank = static_cast<int32_t>(values.size());
        values.emplace_back(Engine::Table{{"rank", rank}, {"player", Engine::Table{{"id", id}}}});
      }
    }
    return values;
  }
  bool KnowsIds() const { return mode == Mode::Ids; }
  bool IsTold() const { return KnowsIds() || mode == Mode::FreshTables; }

  const Widgets::SetItemFunc fill = [this](Node* row, Engine::Value value, int32_t index) {
    if (!KnowsIds() && index >= std::ssize(model)) return;  // of the round before, on its way out
    const int32_t id = KnowsIds() ? *value.AsInt32() : model[index];
    row->SetName("[" + std::to_string(id) + "]" + row->Name());
    if (std::find(rows.begin(), rows.end(), row) == rows.end()) rows.emplace_back(row);
    Node* button = row->Find("button");
    std::erase_if(buttons, [&](const auto& entry) { return entry.second == button; });
    buttons[id] = button;
    const std::string name = {static_cast<char>('A' + id / 26 % 26), static_cast<char>('a' + id % 26)};
    SetText(*row, (mode == Mode::Days ? "Day" : name) + " " + std::to_string(id));
    Bind(button, id);
  };

  // Typing goes on as long as the item is in the list.
  void TypeWhileItChanges() {
    while (model.size() < 9) model.push_back(NewId());
    const int32_t id = model.front();
    Show(true);
    this->world.Step(2);
    TypeInto(*buttons[id]->Parent());
    this->world.Step();
    const std::function<void()> changes[] = {[] {}, [&] { std::ranges::reverse(model); },
                                             [&] { model.erase(model.begin()); }, [&] { model.push_back(NewId()); }};
    for (const auto& change : changes) {
      change();
      Show(false);
      this->world.Step(2);
      ASSERT_TRUE(TypedInto());
      ASSERT_EQ(TypedInto(), buttons[id]->Parent());
    }
    std::erase(model, id);
    Show(false);
    EXPECT_FALSE(TypedInto());
  }

  void Play(int rounds) {
    while (model.size() < 40) model.push_back(NewId());
    Show(true);
    this->world.Step(2);
    int taps = 0, lost = 0;
    for (int round = 0; round < rounds; ++round) {
      SCOPED_TRACE(round);
      mode = static_cast<Mode>(std::max(Below(7) - 2, 0));
      Show(false);
      this->world.Step(30);
      ASSERT_NO_FATAL_FAILURE(CheckRows());
      const std::vector<Finger> fingers = ChooseFingers();
      heard.clear();
      changed.clear();
      Touch(fingers, Engine::TouchPhase::Began);
      for (int32_t count = Below(4); count > 0; --count) {
        if (model.empty() || !KnowsIds() || Below(3) == 0 || !Change(Below(model.size()))) Refresh();
        this->world.Step(Below(3));
      }
      Ids expected;
      for (const Finger& finger : fingers) {
        if (std::ranges::count(model, finger.id) && !changed.contains(finger.id)) expected.push_back(finger.id);
      }
      Touch(fingers, Engine::TouchPhase::Ended);
      if (IsTold()) {
        ASSERT_EQ(heard, expected);
      } else {
        ASSERT_THAT(heard, testing::IsSubsetOf(expected));
      }
      taps += static_cast<int>(heard.size());
      lost += static_cast<int>(expected.size() - heard.size());
      if (model.size() < 5) Refresh();
    }
    EXPECT_GT(taps, rounds / 2);
    EXPECT_LE(lost, ShowsAllRows() ? 0 : taps / 5);
    EXPECT_THAT(this->world.log.Texts(Engine::LogType::Exception), testing::IsEmpty());
  }

  Ids model;

 private:
  // Of days, which keep their order, only the number is seen.
  enum class Mode { Ids, Indices, FreshTables, Ranks, Days } mode = Mode::Ids;
  struct Finger {
    int32_t id;
    Vector2 place;
  };

  // Each row that is seen belongs to an item and has its template, and none lies over another.
  void CheckRows() {
    std::vector<Engine::Rectangle> areas;
    for (Node* row : rows) {
      Engine::Rectangle area = row && row->IsActiveInHierarchy() ? ScreenAreaOf(*row) : Engine::Rectangle();
      area.height -= 1;  // neighbours touch, but for what rounding does to them
      area.width -= 1;
      if (!area.Overlaps({0, 0, 1280, 720})) continue;
      const auto item = std::ranges::find_if(model, [&](int32_t id) { return buttons[id] == row->Find("button"); });
      ASSERT_NE(item, model.end()) << row->Name();
      ASSERT_TRUE(row->Find(TemplateOf(*item))) << row->Name();
      for (const Engine::Rectangle& other : areas) ASSERT_FALSE(area.Overlaps(other)) << row->Name();
      areas.push_back(area);
    }
  }

  void Refresh() {
    for (const int32_t id : model) {
      if (Below(8) == 0) ChangeTemplateOf(id);
    }
    if (mode == Mode::Days) return Show(Below(4) == 0);
    // One row that becomes another at the same place has changed, unless its value tells.
    const bool hasRemoved = !KnowsIds() && Below(2);
    if (Below(3) && (KnowsIds() || hasRemoved)) std::erase_if(model, [&](int32_t) { return Below(6) == 0; });
    for (int32_t count = hasRemoved ? 0 : Below(5); count > 0; --count)
      model.insert(model.begin() + Below(model.size() + 1), NewId());
    if (Below(6) == 0) std::ranges::reverse(model);
    Show(Below(4) == 0);
  }

  // On one or two rows whose buttons are seen.
  std::vector<Finger> ChooseFingers() {
    std::vector<Finger> seen;
    for (const int32_t id : model) {
      const Node* button = buttons[id];
      if (!button || !button->IsActiveInHierarchy()) continue;
      const Vector2 place = ScreenPlace(button);
      if (FrontAt(place) == button) seen.push_back({id, place});
    }
    std::ranges::rotate(seen, seen.begin() + Below(seen.size() + 1));
    seen.resize(std::min<size_t>(seen.size(), 1 + Below(2)));
    return seen;
  }

  void Touch(const std::vector<Finger>& fingers, Engine::TouchPhase phase) {
    for (size_t i = 0; i < fingers.size(); ++i) {
      Engine::InputControl::SetTouch(static_cast<int32_t>(i), phase, fingers[i].place);
    }
    this->world.Step();
  }

  Ids heard;
  int32_t lastId = 0;
  std::vector<Engine::Ref<Node>> rows;  // all that were ever filled
  std::map<int32_t, Engine::Ref<Node>> buttons;
  std::set<int32_t> done, changed;  // of the template "done"; and those that had another one during this round
  Engine::Random random{6};
};
