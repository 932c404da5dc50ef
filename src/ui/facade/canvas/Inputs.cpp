/*
 * Fills, focuses and observes input fields, and fits a chat box to its text. Text edits and their
 * end are heard through the field's own events. Cancel, touch and select go through an
 * EventTrigger on the node: ListenThroughTrigger gets the entry of that kind from BindEventTrigger
 * and sets the callback on it.
 */
#include "ui/facade/canvas/Inputs.h"

#include <algorithm>

#include "engine/scene/NodeRectangle.h"
#include "ui/facade/canvas/PlainListener.h"
#include "ui/facade/canvas/Texts.h"
#include "ui/widgets/layout/MVUILayout.h"

using Engine::Callback;
using Engine::EventTrigger;
using Engine::InputField;
using Engine::Node;
using Engine::PointerKind;

namespace {

void ListenThroughTrigger(PointerKind kind, std::string_view noInput, Callback<void()> callback, Node* root,
                          std::string_view path) {
  // The result is dropped: this lookup only serves the `noInput` message, and a node without an
  // InputField still gets its listener below.
  MVUINew::Locate<InputField>(root, path, {}, noInput);
  const auto entry = MVUINew::BindEventTrigger(static_cast<int32_t>(kind), MVUINew::GetTrans(root, path));
  // BindEventTrigger hands out an existing entry of the same kind, so a second callback replaces
  // the first, while the other kinds keep theirs.
  if (entry) UiFacade::SetPlainListener(entry->event, std::move(callback));
}

}  // namespace

void UiFacade::FocusWithText(InputField& input, std::string_view text) {
  input.SetText(text);
  // Setting the text may run listeners that destroy the field, and so may activating it; hence a
  // test after each.
  if (!input.IsDestroyed()) input.Activate();
  if (input.IsDestroyed()) return;
  // The prefix is neither selected nor typed in front of.
  const auto end = static_cast<int32_t>(input.Units().size());
  // The end is counted in the field's own units after the change, not in the bytes of `text`.
  // Equal ends place the caret without selecting anything.
  input.Select(end, end);
}

void UiFacade::Focus(InputField& input, bool) {
  input.Activate();
}

void UiFacade::AcceptOnlyIntegers(InputField& input) {
  input.SetContent(Engine::InputContent::IntegerNumber);
}

void UiFacade::HideNativeLine(InputField& input) {
  input.hidesNativeLine = true;
}

void UiFacade::SetSelectsAll(MVUIInputField& input, bool selectsAll) {
  input.selectAllTextUponFocus = selectsAll;
}

void UiFacade::SetInteractable(InputField& input, bool isInteractable) {
  input.isInteractable = isInteractable;
}

void UiFacade::ListenToEdits(InputField& input, Callback<void(std::string)> callback) {
  input.changed.Set(std::move(callback));
}

void UiFacade::ListenToEditEnd(InputField& input, Callback<void()> callback) {
  SetPlainListener(input.ended, std::move(callback));
}

float UiFacade::InputTextHeight(InputField& input) {
  return input.Label() ? MeasureHeight(*input.Label(), input.Units()) : 0;
}

// Needs a rectangle on the box, and a text and a layout found through it; if one is absent,
// nothing changes.
void UiFacade::FitChatBox(Node& box, int32_t minHeight, int32_t height) {
  auto* text = box.GetBelow<Engine::Text>();
  auto* layout = box.GetBelow<MVUILayout>();
  if (!box.Rect() || !text || !layout) return;

  const float textHeight = static_cast<float>(height), padding = layout->Padding().Vertical();
  Engine::Vector3 place = text->GetNode().LocalPosition();
  // The division is between integers, so a height of 45 places the text at 22.
  place.y = static_cast<float>(height / 2);
  text->GetNode().SetLocalPosition(place);
  // The text's rectangle only grows here: one 50 high stays so for a height of 45.
  text->Rect().SetHeight(std::max(text->Rect().Size().y, textHeight));
  // The box may also shrink. With a minimum of 60 and a padding of 10, a height of 45 gives 60 and
  // one of 80 gives 90.
  box.Rect()->SetHeight(std::max(static_cast<float>(minHeight), textHeight + padding));
}

void MVUINew::SetInputText(std::string_view text, Node* root, std::string_view path, bool ignoreCallback, bool) {
  if (auto* input = Locate<InputField>(root, path))
    ignoreCallback ? input->SetTextSilently(text) : input->SetText(text);
}

void MVUINew::SetInputCancelCallback(Callback<void()> callback, Node* root, std::string_view path) {
  ListenThroughTrigger(PointerKind::Cancel, "SetInputCancelCallback input is null, path = {path}", std::move(callback),
                       root, path);
}

void MVUINew::SetInputTouchCallback(Callback<void()> callback, Node* root, std::string_view path) {
  ListenThroughTrigger(PointerKind::Down, "SetInputTouchCallback input is null, path = {path}", std::move(callback),
                       root, path);
}

void MVUINew::SetInputSelectCallback(Callback<void()> callback, Node* root, std::string_view path) {
  ListenThroughTrigger(PointerKind::Select, "SetInputSelectCallback input is null, path = {path}", std::move(callback),
                       root, path);
}

std::shared_ptr<EventTrigger::Entry> MVUINew::BindEventTrigger(int32_t kind, Node* node) {
  if (!GetTrans(node)) return nullptr;
  auto& entries = node->GetOrAdd<EventTrigger>()->entries;
  // The search runs from the back, so the latest of several entries of one kind is used, and empty
  // pointers are skipped. The caller shares the stored entry, so a listener set on it belongs to
  // the trigger.
  for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry) {
    if (*entry && (*entry)->kind == static_cast<PointerKind>(kind)) return *entry;
  }
  entries.push_back(std::make_shared<EventTrigger::Entry>());
  entries.back()->kind = static_cast<PointerKind>(kind);
  return entries.back();
}
