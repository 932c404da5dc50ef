/*
 * Records controls in a list for the current frame and answers each call at once from the input
 * that waits for it. The first control of a frame goes through Current, which empties the list and
 * makes the input injected since the last start available. Places are relative to the innermost
 * area on a stack, which windows and scroll views push and pop, and are clipped to its visible
 * part. A gesture goes to the first control called that takes its kind and contains its point.
 */
#include "engine/render/Gui.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/device/Clock.h"
#include "engine/device/Screen.h"
#include "engine/render/GuiControl.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Characters.h"
#include "engine/values/Error.h"
#include "engine/values/Rectangles.h"
#include "engine/values/Text.h"

namespace Engine {
namespace {

constexpr float kFar = 1e6f;
constexpr float kLineHeight = 1.5f, kCharacterWidth = 0.6f;  // in font sizes

// A click or other input at a point of the screen.
struct Gesture {
  Vector2 point, by;
  std::string text;
};
struct Hands {
  std::optional<Gesture> click, text, drag, scroll;
};

// The screen, a window or a scroll view.
struct Area {
  Vector2 origin;     // on the screen
  Rectangle visible;  // on the screen
  Vector2 next{};     // where the next control without a rectangle goes
  float width = kFar;
  bool isRow = false;
  float rowStart = 0, rowHeight = 0;
  size_t scrollView = 0;
};

// The content heights outlive the frame: a scroll view is limited by the height that its content
// had last time, as the new one isn't known until EndScroll.
struct GuiState {
  int32_t frame = -1;
  std::vector<GuiControl::Item> items;
  Hands now, later;
  std::vector<Area> areas;
  std::vector<float> contentHeights;  // of the scroll views, in the order of drawing
  size_t scrollViews = 0;
};
GuiState& TheGui() {
  return FreshState<GuiState>();
}

Area& Current() {
  if (TheGui().frame != Clock::FrameNumber() || TheGui().areas.empty()) {
    TheGui().frame = Clock::FrameNumber();
    TheGui().items.clear();
    TheGui().now = std::exchange(TheGui().later, {});
    TheGui().areas = {{{}, {0, 0, kFar, kFar}}};
    TheGui().scrollViews = 0;
  }
  return TheGui().areas.back();
}

Rectangle OnScreen(const Rectangle& place) {
  const Area& area = Current();
  return {place.x + area.origin.x, place.y + area.origin.y, place.width, place.height};
}

// The gesture, when it was meant for this control: nobody else gets it then.
std::optional<Gesture> Take(std::optional<Gesture>& gesture, const Rectangle& place) {
  return gesture && place.Contains(gesture->point) ? std::exchange(gesture, std::nullopt) : std::nullopt;
}

// The reference points into the list, so it holds only until the next control is added. OnScreen
// runs first and starts the frame if needed; appending before that would lose the item.
const Rectangle& Add(GuiControl::Kind kind, const Rectangle& place, const std::string& text, const GuiStyle& style) {
  const Rectangle seen = CommonPart(OnScreen(place), Current().visible);
  return TheGui().items.emplace_back(GuiControl::Item{kind, seen, text, style}).place;
}

Rectangle Follow(Vector2 size) {
  Area& area = Current();
  const Rectangle place{area.next.x, area.next.y, size.x, size.y};
  // In a row only x moves on. After a row at y 20 with heights 10 and 25, EndRow goes on at y 45,
  // below the tallest.
  if (area.isRow) {
    area.next.x += size.x;
    area.rowHeight = std::max(area.rowHeight, size.y);
  } else {
    area.next.y += size.y;
  }
  return place;
}

Rectangle FollowText(const std::string& text, const GuiStyle& style) {
  size_t longest = 0;
  const auto lines = Split(text, "\n");
  for (const std::string_view line : lines) longest = std::max(longest, line.size());
  // Lengths are in bytes. Lines of 2 and 4 at font size 10 get 4 * 10 * 0.6 = 24 pixels in width
  // and 2 * 10 * 1.5 = 30 in height.
  const auto size = static_cast<float>(style.fontSize);
  return Follow(
      {static_cast<float>(longest) * size * kCharacterWidth, static_cast<float>(lines.size()) * size * kLineHeight});
}

std::string OneLine(std::string text, int32_t limit) {
  // Line breaks go before the cut, so that they don't use up the limit.
  std::erase_if(text, [](char character) { return character == '\n' || character == '\r'; });
  return std::string(CutToUnits(text, limit));
}

}  // namespace

GuiStyle Gui::style;
Colour Gui::background = {0.2f, 0.2f, 0.2f, 1};

void Gui::Label(const Rectangle& place, const std::string& text, const GuiStyle& style) {
  Add(GuiControl::Kind::Label, place, text, style);
}
void Gui::Label(const std::string& text, const GuiStyle& style) {
  Label(FollowText(text, style), text, style);
}

bool Gui::Button(const Rectangle& place, const std::string& text, const GuiStyle& style) {
  const Rectangle& seen = Add(GuiControl::Kind::Button, place, text, style);
  return Take(TheGui().now.click, seen).has_value();
}
bool Gui::Button(const std::string& text, const GuiStyle& style) {
  return Button(FollowText(text, style), text, style);
}

bool Gui::Toggle(const Rectangle& place, bool isOn, const std::string& text, const GuiStyle& style) {
  const Rectangle& seen = Add(GuiControl::Kind::Toggle, place, text, style);
  if (Take(TheGui().now.click, seen)) isOn = !isOn;
  // The item was added as off; now it shows the new state in the same frame as the click.
  TheGui().items.back().isOn = isOn;
  return isOn;
}
bool Gui::Toggle(bool isOn, const std::string& text, const GuiStyle& style) {
  return Toggle(FollowText(text, style), isOn, text, style);
}

std::string Gui::TextField(const Rectangle& place, const std::string& text, int32_t limit, const GuiStyle& style) {
  const Rectangle& seen = Add(GuiControl::Kind::TextField, place, text, style);
  const auto typed = Take(TheGui().now.text, seen);
  if (!typed) return text;
  return TheGui().items.back().text = OneLine(typed->text, limit);
}

void Gui::Space(float pixels) {
  Follow(Current().isRow ? Vector2{pixels, 0} : Vector2{0, pixels});
}

void Gui::BeginRow() {
  Area& area = Current();
  // An area remembers the start and height of one row. A window or scroll view inside a row has an
  // area of its own and may begin another.
  if (area.isRow) throw ArgumentError("Rows cannot be nested");
  area.isRow = true;
  area.rowStart = area.next.x;
  area.rowHeight = 0;
}
void Gui::EndRow() {
  Area& area = Current();
  if (!std::exchange(area.isRow, false)) throw ArgumentError("There is no row to end");
  area.next = {area.rowStart, area.next.y + area.rowHeight};
}

Vector2 Gui::BeginScroll(const Rectangle& place, Vector2 position) {
  const Rectangle seen = Add(GuiControl::Kind::ScrollView, place, {}, style);
  // Views are matched with their heights by number, so they have to be drawn in the same order in
  // each frame.
  const size_t number = TheGui().scrollViews++;
  TheGui().contentHeights.resize(std::max(TheGui().contentHeights.size(), number + 1));
  if (const auto scroll = Take(TheGui().now.scroll, seen)) {
    // With content 300 high in a view of 100, y stays within 0 and 200: from 190 a scroll by 30
    // ends at 200. A number without a height yet counts as 0 and can't scroll down. Widths aren't
    // measured, so x has no upper limit.
    const float most = std::max(0.0f, TheGui().contentHeights[number] - place.height);
    position = {std::max(0.0f, position.x + scroll->by.x), std::clamp(position.y + scroll->by.y, 0.0f, most)};
  }
  const Rectangle screen = OnScreen(place);
  Area area{Vector2{screen.x, screen.y} - position, seen};
  area.scrollView = number + 1;
  TheGui().areas.push_back(area);
  return position;
}
Vector2 Gui::BeginScroll(Vector2 size, Vector2 position) {
  return BeginScroll(Follow(size), position);
}
void Gui::EndScroll() {
  const Area area = Current();
  if (area.scrollView == 0) throw ArgumentError("There is no scroll view to end");
  // What has a rectangle of its own doesn't move next on, so it adds nothing to the height.
  TheGui().contentHeights[area.scrollView - 1] = area.next.y;
  TheGui().areas.pop_back();
}

Rectangle Gui::Window(const Rectangle& place, const std::string& title, const std::function<void()>& content) {
  // A copy, because content adds items, which may move the list that Add's reference points into.
  const Rectangle seen = Add(GuiControl::Kind::Window, place, title, style);
  const Rectangle screen = OnScreen(place);
  const size_t depth = TheGui().areas.size();
  Area area{{screen.x, screen.y}, seen};
  area.next.y = static_cast<float>(style.fontSize) * kLineHeight;  // below the title
  TheGui().areas.push_back(area);
  // Runs when content throws, too, and drops scroll views that it left open.
  struct Closing {
    size_t depth;
    ~Closing() { TheGui().areas.resize(std::min(depth, TheGui().areas.size())); }
  } closing{depth};
  content();
  // Taken after the content, so that a window inside this one gets the drag first.
  const auto drag = Take(TheGui().now.drag, seen);
  return drag ? Rectangle{place.x + drag->by.x, place.y + drag->by.y, place.width, place.height} : place;
}

const std::vector<GuiControl::Item>& GuiControl::Items() {
  static const std::vector<Item> none;  // nothing has been drawn in this frame yet
  return TheGui().frame == Clock::FrameNumber() ? TheGui().items : none;
}
bool GuiControl::IsPressable(Vector2 screenPoint) {
  // Input comes at the beginning of a frame, when those of the last one are still seen.
  if (TheGui().frame < Clock::FrameNumber() - 1) return false;
  // From bottom left to top left: on a screen 600 high, y 580 becomes 20.
  const Vector2 point{screenPoint.x, static_cast<float>(Screen::current.height) - screenPoint.y};
  return std::ranges::any_of(TheGui().items, [&](const Item& item) {
    return item.kind != Kind::Label && item.kind != Kind::ScrollView && item.place.Contains(point);
  });
}
const GuiControl::Item* GuiControl::Find(std::string_view text) {
  const auto item = std::ranges::find(Items(), text, &Item::text);
  return item == Items().end() ? nullptr : &*item;
}

void GuiControl::Click(Vector2 point) {
  // There is one slot for each kind of input: a second click before the next frame replaces the
  // first.
  TheGui().later.click = {point, {}, {}};
}
bool GuiControl::Click(std::string_view text) {
  const Item* item = Find(text);
  if (item) Click(item->place.Centre());
  return item;
}
void GuiControl::Type(Vector2 point, std::string_view text) {
  TheGui().later.text = {point, {}, std::string(text)};
}
void GuiControl::Drag(Vector2 from, Vector2 by) {
  TheGui().later.drag = {from, by, {}};
}
void GuiControl::Scroll(Vector2 point, Vector2 by) {
  TheGui().later.scroll = {point, by, {}};
}

}  // namespace Engine
