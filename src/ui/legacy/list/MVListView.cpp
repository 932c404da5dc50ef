/*
 * Sets up the two list view classes over their shared base and connects drag and press events to
 * them. The constructors hand over the traits in which the classes differ, such as whose container
 * the flow reads its width and padding from. The callback setters store the callback in the list
 * first, and attach to the drag events only once the view has started.
 */
#include "ui/legacy/list/MVListView.h"

#include "base/runtime/Debuger.h"
#include "engine/kit/KitEvents.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Numbers.h"

namespace {

// The list views of one class share their curves.
template <class ListView>
Legacy::EntryCurves& CurvesOf() {
  // Being local to the template, this is a separate type for each list view class, and so each
  // gets its own state.
  struct State : Legacy::EntryCurves {};
  return Engine::FreshState<State>();
}

}  // namespace

void Legacy::ReportUntypedListUpdate(const Engine::Value* rePosition, const Engine::Value* needAnim) {
  std::string message = "MVListView UpdateView:";
  if (rePosition) message += " re_position is null: " + Engine::ToText(rePosition->IsNull());
  if (needAnim) message += " need_anim is null: " + Engine::ToText(needAnim->IsNull());
  Debuger::LogError(message);
}

MVListView::MVListView()
    : ListIn({.flowsInContentPanel = false, .reportsImmediatePreview = false, .curves = CurvesOf<MVListView>}) {}

void MVListView::SetDragInViewCallback(int32_t idx, Engine::Callback<void(bool)> callback) {
  // Has to be read before the callback is moved away in the next statement.
  const bool isWatching = !callback.IsEmpty();
  List().WatchInView(idx, std::move(callback));
  if (!EnsureStarted()) return;
  if (isWatching) {
    Dragged().Dragged().Add(this, &MVListView::OnDragStep);
  } else {
    Dragged().Dragged().Remove(this, &MVListView::OnDragStep);
  }
}

MVListView2::MVListView2()
    : ListIn({.flowsInContentPanel = true, .reportsImmediatePreview = true, .curves = CurvesOf<MVListView2>}) {}

void MVListView2::SetDragInViewCallback(int32_t idx, Engine::Callback<void(bool)> callback) {
  List().WatchInView(idx, std::move(callback));
  if (!EnsureStarted()) return;
  Engine::KitEventRelay::Of(*m_drag_scrollview_trans).listeners.drag.Add(this, [this](Engine::Node*, Engine::Vector2) {
    List().CheckDragInView();
  });
}

void MVListView2::AddPressListener(PressListener listener) {
  Engine::KitEventRelay::Of(*m_drag_scrollview_trans).listeners.press.Add([listener](Engine::Node*, bool isPressed) {
    listener(isPressed);
  });
}
