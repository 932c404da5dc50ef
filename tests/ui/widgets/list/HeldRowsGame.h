#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/values/Numbers.h"
#include "ui/widgets/WidgetWorld.h"
#include "ui/widgets/list/ItemCallbacks.h"

// A list changes at random while one or two fingers rest on buttons in its rows. Each finger has to tap the row that it
// has pressed, wherever that has gone, and nothing when its item has left the list. `World` is the fixture of a screen.
// In some rounds the values say nothing certain but the items' place. Then a tap may get lost, but none goes wrong.
// Sorting such a list anew brings most rows out of view, where nothing tells which item they have become.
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
  virtual void TypeInto(Node& row) = 0;
  virtual const Node* TypedInto() const = 0;  // the row, or null

  void Hear(int32_t id) { heard.push_back(id); }
  int32_t Below(size_t end) { return random.Below(0, static_cast<int32_t>(end)); }
  int32_t NewId() { return ++lastId; }
  std::vector<Engine::Value> Values() const {
    std::vector<Engine::Value> values;
    for (const int32_t id : model) {
      if (mode == Mode::Ids) values.emplace_back(id);
      if (mode == Mode::Indices) values.emplace_back(values.size());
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
    Node* button = row->Find("button");
    std::erase_if(buttons, [&](const auto& entry) { return entry.second == button; });
    buttons[id] = button;
    const std::string name = {static_cast<char>('A' + id / 26 % 26), static_cast<char>('a' + id % 26)};
    SetText(*row, name + " " + std::to_string(id));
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
      mode = static_cast<Mode>(std::max(Below(6) - 2, 0));
      Show(false);
      this->world.Step(30);
      const std::vector<Finger> fingers = ChooseFingers();
      heard.clear();
      Touch(fingers, Engine::TouchPhase::Began);
      for (int32_t count = Below(4); count > 0; --count) {
        if (model.empty() || !KnowsIds() || Below(3) == 0 || !Change(Below(model.size()))) Refresh();
        this->world.Step(Below(3));
      }
      Ids expected;
      for (const Finger& finger : fingers) {
        if (std::ranges::count(model, finger.id)) expected.push_back(finger.id);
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
  enum class Mode { Ids, Indices, FreshTables, Ranks } mode = Mode::Ids;
  struct Finger {
    int32_t id;
    Vector2 place;
  };

  void Refresh() {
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
  std::map<int32_t, Engine::Ref<Node>> buttons;
  Engine::Random random{6};
};
