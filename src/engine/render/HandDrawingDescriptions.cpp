#include "engine/render/Gui.h"
#include "engine/render/Lines.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfo.h"

namespace Engine {

void Lines::Describe(TypeInfo<Lines>& type) {
  type.Method<&Lines::Use>("Use")
      .Defaults(0)
      .Method<&Lines::Push>("Push")
      .Method<&Lines::Pop>("Pop")
      .Method<&Lines::Draw>("Draw");
}

void GuiStyle::Describe(TypeInfo<GuiStyle>& type) {
  type.Constructor<>().Field<&GuiStyle::colour>("colour").Field<&GuiStyle::fontSize>("fontSize");
}

void Gui::Describe(TypeInfo<Gui>& type) {
  type.Field<&Gui::style>("style").Field<&Gui::background>("background");
  // A text at that place.
  type.Method<[](const Rectangle& place, const std::string& text) { Label(place, text); }>("Label")
      // A text that follows the last control without a rectangle.
      .Method<[](const std::string& text) { Label(text); }>("Label")
      // True in the frame in which it was clicked.
      .Method<[](const Rectangle& place, const std::string& text) { return Button(place, text); }>("Button")
      // A button that follows the last control without a rectangle. True in the frame in which it was clicked.
      .Method<[](const std::string& text) { return Button(text); }>("Button")
      // A check box. Returns whether it is on now.
      .Method<[](const Rectangle& place, bool isOn, const std::string& text) { return Toggle(place, isOn, text); }>(
          "Toggle")
      // A check box that follows the last control without a rectangle. Returns whether it is on now.
      .Method<[](bool isOn, const std::string& text) { return Toggle(isOn, text); }>("Toggle")
      // A line that can be edited. Returns its text as it is now.
      .Method<[](const Rectangle& place, const std::string& text, int32_t limit) {
        return TextField(place, text, limit);
      }>("TextField")
      .Defaults(INT32_MAX);
  type.Method<&Gui::Space>("Space")
      .Method<&Gui::BeginRow>("BeginRow")
      .Method<&Gui::EndRow>("EndRow")
      .Method<Pick<Vector2(const Rectangle&, Vector2)>(&Gui::BeginScroll)>("BeginScroll")
      .Method<Pick<Vector2(Vector2, Vector2)>(&Gui::BeginScroll)>("BeginScroll")
      .Method<&Gui::EndScroll>("EndScroll")
      // A window that can be dragged, with what `content` draws. Returns where it is now: pass that in the next frame.
      .Method<[](const Rectangle& place, const std::string& title, const Callback<void()>& content) {
        return Window(place, title, content);
      }>("Window");
}

}  // namespace Engine
