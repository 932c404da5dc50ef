/*
 * Builds rows of buttons from the two button group tags. With a style, OnGenerate creates the
 * instance, takes its size, renames the numbered buttons and passes them to the virtual
 * BindButtons, where each class attaches its own group component. Without one, XmlBtns2 starts
 * from a plain node and leaves the buttons to PostprocessAll.
 */
#include "ui/legacy/xml/ButtonGroupTags.h"

#include <algorithm>
#include <ranges>

#include "base/runtime/GameMistakes.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"
#include "ui/widgets/groups/MVUIButtonGroup.h"
#include "ui/widgets/layout/MVUIUtils.h"

namespace Xml2UPrefab {

using Engine::Node;

void XmlBtns::OnParse(Element element) {
  XmlBase::OnParse(element);
  tabName = XmlUtil::ReadString(element, "names", "");
  style = XmlUtil::ReadString(element, "st", "");
  sound = XmlUtil::ReadString(element, "sound", style);
}

void XmlBtns::OnGenerate(Node& parent) {
  Node& group = StyleInstance(parent, "ButtonGroup/" + style, name + "_btn_group");
  MVUIUtils::SetClickSound(sound, &group);
  TakeSizeOf(MVUIUtils::GetUIBounding(&group));
  SetSizedTransform(group);
  // BindButtons works on rooter, so the transform has to be set first.
  BindButtons(NameButtons(group));
}

std::vector<Node*> XmlBtns::NameButtons(Node& group) const {
  // The pieces are views into tabName, which must not change while they are in use.
  const std::vector<std::string_view> names = Engine::Split(tabName, ",");
  const size_t present = group.Children().size();
  if (names.size() > present) LogMistake("Error: buttonGroup组件填写的names数量超过了st设定的prefab的tab数量");
  if (names.size() < present) LogMistake("Error: buttonGroup组件填写的names数量少于st设定的prefab的tab数量");

  std::vector<Node*> buttons;
  // Stops at the shorter side: three names for two children log a mistake and still name both
  // buttons. Numbers start at 1, names at 0.
  for (size_t number = 1; number <= std::min(names.size(), present); ++number) {
    Node* button = group.Find(Engine::Format("{0}_group_btn", number));
    if (!button) {
      LogMistake(Engine::Format("prefab节点：{0}错误：不存在节点{1}_group_btn", style, number));
      continue;
    }
    // "Big Shop" becomes "big_shop_group_btn".
    button->SetName(Engine::Replace(Engine::ToLower(names[number - 1]), " ", "_") + "_group_btn");
    buttons.push_back(button);
  }
  return buttons;
}

void XmlBtns::BindButtons(const std::vector<Node*>& buttons) {
  // A style that brings its own group keeps it, and nothing more is bound.
  if (rooter->Get<MVUIButtonGroup>()) return;
  auto& group = *rooter->Add<MVUIButtonGroup>();
  for (Node* button : buttons) group.BindTabGroup(*button);
}

void XmlBtns::OnDecorate() {
  XmlBase::OnDecorate();
  AlignAndLayOut();
}

void XmlBtns2::OnParse(Element element) {
  XmlBtns::OnParse(element);
  items = XmlUtil::ReadString(element, "items", "");
  expand = XmlUtil::ReadString(element, "expand", "");
  dynamic = XmlUtil::ReadBool(element, "dyn");
}

void XmlBtns2::OnGenerate(Node& parent) {
  if (!style.empty()) return XmlBtns::OnGenerate(parent);
  SetSizedTransform(PlainElement(parent, name + "_btn_group"));
  rooter->Add<MVUIButtonGroup2>();
}

void XmlBtns2::BindButtons(const std::vector<Node*>& buttons) {
  if (rooter->Get<MVUIButtonGroup2>()) return;
  auto& group = *rooter->Add<MVUIButtonGroup2>();
  for (Node* button : buttons) group.BindStatus(*button);
}

void XmlBtns2::OnDecorate() {
  using Direction = MVUIButtonGroup2::Direction;
  XmlBtns::OnDecorate();
  // The component exists in this case because OnGenerate added it under the same condition. With a
  // style, "items", "expand" and "dyn" have no effect.
  if (style.empty()) {
    auto& group = *rooter->Get<MVUIButtonGroup2>();
    if (expand == "h" || expand == "v") {
      group.expand = true;
      group.dir = expand == "h" ? Direction::Horizontal : Direction::Vertical;
    }
    // A dynamic group isn't given its items, and PostprocessAll passes over groups whose itemStr
    // is empty.
    if (!dynamic) group.itemStr = items;
  }
  MVUIUtils::SetClickSound(sound, rooter);
}

void XmlBtns2::PostprocessAll(const Node& viewRoot) {
  const std::vector<MVUIButtonGroup2*> groups = viewRoot.GetAllBelow<MVUIButtonGroup2>();
  for (MVUIButtonGroup2* group : groups | std::views::reverse) {
    // Passes a copy, so the argument stays intact even if the group's itemStr changes during the
    // call.
    if (!group->itemStr.empty()) group->SetStaticItem(std::string(group->itemStr));
  }
}

}  // namespace Xml2UPrefab
