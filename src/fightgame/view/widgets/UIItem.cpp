/*
 * Fills in and arranges UI templates through static helpers that look up a child by path, then
 * change a component on it. Most lookups go through GetChild, which passes a missing node on as
 * null, so calls can be chained without tests. Visibility goes through ShowItemPart. Lists rest on
 * names: CreateItem names an item by its index, and GetItem, SetStarNum and SetItemAlign find it
 * by that name. The one shared state is m_choice, the mark shown last.
 */
#include "fightgame/view/widgets/UIItem.h"

#include "base/runtime/OverrideFunction.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/content/Instantiate.h"
#include "engine/controls/InputField.h"
#include "engine/controls/Toggle.h"
#include "engine/device/ContentMistakes.h"
#include "engine/pointer/Receivers.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/values/Characters.h"
#include "engine/values/Numbers.h"
#include "fightgame/view/panels/UIBase.h"
#include "fightgame/view/richtext/UIRichText.h"
#include "fightgame/view/widgets/ItemPicture.h"
#include "fightgame/view/widgets/UIEventListener.h"
#include "fightgame/view/widgets/UIGray.h"
#include "fightgame/view/widgets/UIMatAnimation.h"
#include "framework/config/csv/ResourceList.h"

namespace MavoGame {
namespace {

constexpr int32_t kMostItemStars = 7;

// Returns the node it was given, null included, so that callers can chain it.
Engine::Node* ShowItemPart(Engine::Node* node, bool show) {
  if (node) OverrideFunction::SetActiveNew(node, show);
  return node;
}

}  // namespace

// The node is shown even when it has no T and the result is null.
template <class T>
T* UIItem::Shown(Node* node) {
  return Of<T>(ShowItemPart(node, true));
}

// Only a missing `trans` is logged. A child that isn't found gives null silently.
Engine::Node* UIItem::ChildOrWarn(Node* trans, Path child, const char* warning) {
  if (!trans) Engine::WarnOfMistake(warning);
  return GetChild(trans, child);
}

Engine::Node* UIItem::SetText(Node* trans, std::string_view text) {
  auto* label = Shown<Engine::Text>(trans);
  SetText(label, text);
  return label ? trans : nullptr;
}

void UIItem::SetText(Engine::Text* label, std::string_view text) {
  if (label) label->SetText(text);
}

Engine::Node* UIItem::SetRichText(Node* trans, Path child, std::string_view text) {
  auto* label = Shown<UIRichText>(GetChild(trans, child));
  if (!label) return nullptr;
  label->SetText(std::string(text));
  return &label->GetNode();
}

Engine::InputField* UIItem::SetInput(Node* trans, Path child, std::string_view text) {
  auto* input = Shown<Engine::InputField>(GetChild(trans, child));
  if (input) input->SetText(text);
  return input;
}

void UIItem::SetTxtColor(Node* trans, Path child, std::string_view text, Engine::Colour colour) {
  SetText(trans, child, text);
  SetTxtColor(trans, child, colour);
}

void UIItem::SetTxtColor(Node* trans, Path child, Engine::Colour colour) {
  if (auto* label = Shown<Engine::Text>(GetChild(trans, child))) label->SetColour(colour);
}

// The text is set first, so that the preferred width is that of the new text. "bg" is looked up
// below `trans`, not below the label. A label 80 wide with a margin of 20 gives a background of
// 100.
void UIItem::SetTxtLength(Node* trans, Path child, std::string_view text, float margin) {
  auto* label = Of<Engine::Text>(SetText(trans, child, text));
  Node* background = GetChild(trans, "bg");
  if (label && background && background->Rect()) background->Rect()->SetWidth(label->PreferredWidth() + margin);
}

void UIItem::SetStarLevel(Node* trans, Path child, int32_t level) {
  SetText(trans, child, Engine::ToText(level));
}

std::optional<std::string> UIItem::GetText(Node* trans, Path child) {
  auto* label = Of<Engine::Text>(GetChild(trans, child));
  return label ? std::optional(label->GetText()) : std::nullopt;
}

// The dots come on top of the `n` units: "abcdefg" cut to 5 gives "abcde...", while a text of
// exactly 5 stays whole. A negative `n` throws.
std::string UIItem::InterceptString(std::string_view text, int32_t n) {
  if (n < 0) throw Engine::RangeError("a text cannot be cut to a negative length");
  return n < Engine::UnitCount(text) ? std::string(Engine::CutToUnits(text, n)) + "..." : std::string(text);
}

// The node is shown or hidden even when it has no image; only the picture needs one.
Engine::Node* UIItem::SetImage(Node* trans, Path child, int32_t iconId) {
  Node* node = ShowItemPart(GetChild(trans, child), iconId != 0);
  if (Of<Engine::Image>(node)) ItemPicture::Show(*node, iconId);
  return node;
}

Engine::Node* UIItem::SetImage(Node* object, int32_t iconId) {
  SetImage(Of<Engine::Image>(object), iconId);
  return object;
}

void UIItem::SetImage(Engine::Image* image, int32_t iconId) {
  if (image) SetImage(&image->GetNode(), "", iconId);
}

// A text that is no number returns the child without showing or hiding it.
Engine::Node* UIItem::SetImage(Node* trans, Path child, std::string_view iconName) {
  const std::optional<int32_t> iconId = Engine::ReadInt32(iconName);
  return iconId ? SetImage(trans, child, *iconId) : GetChild(trans, child);
}

void UIItem::SetImage(Engine::Image* image, std::string_view iconName) {
  if (image) SetImage(&image->GetNode(), "", iconName);
}

void UIItem::SetRawImage(Node* trans, Path child, int32_t resId, UIBase* screen) {
  SetRawImage(GetChild(trans, child), resId, screen);
}

void UIItem::SetRawImage(Node* trans, int32_t resId, UIBase*) {
  if (!trans) return;
  auto* rawImage = trans->Get<Engine::RawImage>();
  if (!rawImage) return Engine::ReportMistake("rawImage is null : " + trans->Name());
  // -1 disables the image and a picture resource enables it. Other ids leave the enabled state as
  // it was.
  if (resId == -1 || IsPictureResource(resId)) rawImage->SetEnabled(resId != -1);
  ItemPicture::Show(*trans, resId);
}

void UIItem::SetUIMatAnimation(Node* trans, int32_t resId, bool enable) {
  UIMatAnimation* animation = UIMatAnimation::Get(trans);
  if (!animation) return;
  // An unknown resource only skips the name; the animation is still switched.
  if (const std::shared_ptr<ResInfo> info = ResourceList::GetResInfo(resId)) animation->SetAnimTexture(info->strName);
  animation->EnableAnim(enable);
}

Engine::Node* UIItem::SetCD(Node* trans, Path child, float current, float maximum) {
  // The test avoids a division by zero. 30 of 120 fills 0.25; nothing is clamped here.
  SetSliderValue(trans, child, maximum == 0 ? 0 : current / maximum);
  return GetChild(trans, child);
}

void UIItem::SetSliderValue(Node* trans, Path child, float value) {
  if (auto* image = Of<Engine::Image>(GetChild(trans, child))) image->SetFillAmount(value);
}

void UIItem::SetImageEffect(Node* object, eImageEffect effect) {
  const float level = effect == eImageEffect::halfAlpha ? 0.75f : 1;
  // The level goes to all four channels, alpha included. `normal` writes plain white, so a tint
  // set earlier is lost.
  if (auto* image = Of<Engine::Image>(object)) image->SetColour({level, level, level, level});
}

void UIItem::SetMark(Node* trans, Path child, bool show) {
  ShowItemPart(GetChild(trans, child), show);
}

// Without a text the cover is hidden but keeps the last one written.
void UIItem::SetItemMask(Node* trans, std::optional<std::string> text) {
  Node* mask = ShowItemPart(GetChild(trans, "fg_mask"), text.has_value());
  if (text) SetText(mask, "txt", *text);
}

void UIItem::SetStarNum(Node* trans, int32_t n) {
  Node* stars = GetChild(trans, "star");
  // The stars are the children "0" to "6" of "star". With `n` at 3, "0" to "2" are shown and the
  // rest hidden; above 7 all are shown, below 1 none.
  for (int32_t index = 0; index < kMostItemStars; ++index) ShowItemPart(GetItem(stars, index), index < n);
}

void UIItem::SetItemChoice(Node* trans) {
  // The old mark is hidden before the new one is shown, or choosing the same item twice would hide
  // its mark. m_choice is shared by all lists, so a choice in one list takes the mark from
  // another.
  ShowItemPart(m_choice, false);
  m_choice = ShowItemPart(GetChild(trans, "choice"), true);
}

void UIItem::SetItemChoice(Node* trans, bool show) {
  // Here the former mark gets the same `show` as the new one, so it isn't moved as in the other
  // overload.
  ShowItemPart(m_choice, show);
  m_choice = ShowItemPart(GetChild(trans, "choice"), show);
}

void UIItem::SetChoice(Node* trans, bool on) {
  if (auto* toggle = Of<Engine::Toggle>(trans)) toggle->SetOn(on);
}

bool UIItem::GetChoice(Node* trans) {
  const auto* toggle = Of<Engine::Toggle>(trans);
  return toggle && toggle->IsOn();
}

void UIItem::SetGray(Node* object, bool gray, bool keepActive) {
  if (object) UIGray::Get(*object)->SetGray(gray, keepActive);
}

void UIItem::SetItemIsGray(bool show, Node* object) {
  // Adds a UIGray when there is none, without greying. From then on UIButton::SetShader leaves
  // this node's image alone.
  if (object) UIGray::Get(*object);
  ShowItemPart(object, show);
}

void UIItem::SetOrder(Node* object, int32_t order) {
  if (!object) return;
  // Canvas and receiver are added when missing and stay, so later calls only change the order.
  auto* canvas = object->GetOrAdd<Engine::Canvas>();
  object->GetOrAdd<Engine::CanvasReceiver>();
  canvas->SetOwnSorting(true);
  canvas->SetSortingOrder(order);
}

void UIItem::SetSiblingIndex(Node* trans, Path child, int32_t index) {
  Node* node = GetChild(trans, child);
  if (node && node->Rect()) node->SetSiblingIndex(index);
}

Engine::Node* UIItem::GetChildObj(Node* trans, Path child) {
  return ChildOrWarn(trans, child, "GetChildObj parent is null !");
}

int32_t UIItem::GetIndex(Node* object) {
  // The lookup adds a listener to a node without one. The result 0 may be the index 0, a parameter
  // that is no number, or a missing node.
  return object ? Engine::ReadInt32(UIEventListener::Get(*object)->parameter.Text()).value_or(0) : 0;
}

bool UIItem::IsInt(std::string_view text) {
  return Engine::ReadInt32(text).has_value();
}

UIBase* UIItem::GetParentUI(Node* trans) {
  return GetParentComp<UIBase>(trans);
}

// For "c" below "b" below the root "a", a depth of 1 gives "b/c" and 0 gives "a/b/c". A missing
// node gives "../".
std::string UIItem::GetHierarchyPath(Node* trans, int32_t depth) {
  if (!trans) return "../";
  std::string path = trans->Name();
  int32_t taken = 0;
  for (Node* above = trans->Parent(); above && (depth < 1 || taken < depth); above = above->Parent(), ++taken) {
    path.insert(0, above->Name() + "/");
  }
  return path;
}

Engine::Node* UIItem::CreateItem(Node* parent, Node* itemTemplate, int32_t index) {
  if (index < 0) throw Engine::RangeError("the index of a list item cannot be negative");
  return CreateItem(parent, itemTemplate, Engine::ToText(index));
}

Engine::Node* UIItem::CreateItem(Node* parent, Node* itemTemplate, std::string_view name) {
  Node* item = GetChild(parent, name);
  // The template is needed only when no child has the name yet. An item hidden by ClearList is
  // found above, reused and shown again.
  if (!item && parent && itemTemplate) {
    item = Engine::Instantiate(*itemTemplate, parent, true);
    item->SetName(name);
  }
  return ShowItemPart(item, true);
}

Engine::Node* UIItem::GetItem(Node* parent, int32_t index) {
  return GetChild(parent, Engine::ToText(index));
}

Engine::Node* UIItem::GetOrInstantChild(Node* parent, Path child, Node* itemTemplate) {
  // A child that is found is returned as it is, even hidden; only a new copy is shown. CreateItem
  // shows both.
  if (Node* found = GetChild(parent, child)) return found;
  if (!parent || !itemTemplate) return nullptr;
  Node* copy = Engine::Instantiate(*itemTemplate, parent);
  copy->SetName(child);  // by which the next call finds it
  copy->SetLocalRotation({});
  return ShowItemPart(copy, true);
}

void UIItem::ClearList(Node* parent) {
  // Hides all direct children, whatever their names, and keeps them for CreateItem.
  for (int32_t index = 0; parent && index < parent->ChildCount(); ++index) ShowItemPart(parent->Child(index), false);
}

void UIItem::DestoryList(Node* parent) {
  // Counting upwards works because the children stay attached until the end of the frame, so the
  // count doesn't shrink in the loop.
  for (int32_t index = 0; parent && index < parent->ChildCount(); ++index) Engine::Destroy(parent->Child(index));
}

// Places items by their number among the shown ones, so hidden items leave no gap. Three items 100
// wide go to x 0, 100 and 200. Each offset uses the item's own size, so the spacing fits items of
// equal size.
void UIItem::SetItemAlign(eItemAlignType type, Node* itemParent) {
  if (!itemParent) return;
  const bool isColumn = type == eItemAlignType::Top || type == eItemAlignType::VCenter;
  float placed = 0;
  Engine::Vector2 size;
  for (int32_t index = 0; index < itemParent->ChildCount(); ++index) {
    // Children whose names aren't an index below the child count are passed over.
    Node* item = GetItem(itemParent, index);
    if (!item || item->LocalScale() == Engine::Vector3()) continue;
    size = item->Rect() ? item->Rect()->Size() : Engine::Vector2();
    item->SetLocalPosition({isColumn ? item->LocalPosition().x : size.x * placed, isColumn ? -size.y * placed : 0, 0});
    ++placed;
  }
  const Engine::Vector3 own = itemParent->LocalPosition();
  // `size` is that of the last shown item. For three items 100 wide half the span is 100 * 0.5 * 2
  // = 100, so Center moves the parent to x -100. VCenter moves it up instead, as columns grow
  // downwards. Left and Top leave the parent where it is.
  const Engine::Vector2 half = size * (0.5f * (placed - 1));
  if (type == eItemAlignType::Center) itemParent->SetLocalPosition({-half.x, own.y, 0});
  if (type == eItemAlignType::VCenter) itemParent->SetLocalPosition({own.x, half.y, 0});
}

}  // namespace MavoGame
