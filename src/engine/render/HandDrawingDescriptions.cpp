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
  type.Method<[](const Rectangle& place, const std::string& text) { Label(place, text); }>("Label")
      .Method<[](const std::string& text) { Label(text); }>("Label")
      .Method<[](const Rectangle& place, const std::string& text) { return Button(place, text); }>("Button")
      .Method<[](const std::string& text) { return Button(text); }>("Button")
      .Method<[](const Rectangle& place, bool isOn, const std::string& text) { return Toggle(place, isOn, text); }>(
          "Toggle")
      .Method<[](bool isOn, const std::string& text) { return Toggle(isOn, text); }>("Toggle")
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
      .Method<[](const Rectangle& place, const std::string& title, const Callback<void()>& content) {
        return Window(place, title, content);
      }>("Window");
}

}  // namespace Engine
