/*
 * Shows the error dialog from the table that its controller has filled. Opening activates the
 * node, sets title, cross, text and buttons, and then places the window in depth. Nodes and the
 * animation are looked up with care for templates that lack them. Closing hides the node again.
 */
#include "startup/windows/ErrorView.h"

#include "core/account/LoginModel.h"
#include "core/settings/Const.h"
#include "engine/controls/ScrollRectangle.h"
#include "engine/kit/KitPlayTween.h"
#include "engine/scene/NodeRectangle.h"
#include "startup/windows/Parameters.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/windows/MVUIWindow.h"

using Engine::Table;

void ErrorView::view_init(const Table&) {
  m_ui_container.Prepare({"error_root", "error_desc", "info_root", "close_btn_tab_root"});
  for (const char* path : {"close_btn_tab_root/on_tab", "close_btn_tab_root/off_tab"}) {
    // The tabs are later chosen by node name, "on_tab" or "off_tab". A template without them is
    // accepted.
    if (Engine::Node* tab = FindNode(path)) m_close_tab_group.AddTab(tab);
  }
  m_play_tween = GetNode().Get<Engine::KitPlayTween>();
  m_window_depth = Const::LAYER_BASIC + 76;
}

Engine::Routine ErrorView::view_open(Table param) {
  GetNode().SetActive(true);
  if (m_play_tween) m_play_tween->Play(true);
  // Without a title in the table the label keeps its present text.
  if (const auto title = Startup::FindText(param, "err_title")) SetLabel("info_root/title_lb", *title);
  // The cross is offered only on request; a missing entry counts as false.
  m_close_tab_group.SetTab(param.Get("has_close_btn").AsBool().value_or(false) ? "on_tab" : "off_tab");
  ShowDescription(Startup::TextOrEmpty(param, "err_desc"));
  ShowButtons(param);
  MVUIUtils::SetWinDepth(&GetNode(), Const::LAYER_BASIC + MVUIWindow::WINDOW_SPACING);
  co_await Engine::NextFrame();
}

// A text that was scrolled is followed by one that begins at its first line.
void ErrorView::ShowDescription(const std::string& text) {
  SetLabel("error_desc", text);
  const Engine::Node* node = FindNode("error_desc");
  auto* scroll = node ? node->Get<Engine::ScrollRectangle>() : nullptr;
  if (!scroll || !scroll->content) return;
  // The motion is stopped first, since a scroll still under way could move the text off its first
  // line again.
  scroll->StopMovement();
  scroll->content->Rect()->SetAnchoredPosition({});
}

// A count of 0 hides both groups, 1 shows the single button, and any other number, such as 2 or 3,
// shows the pair.
void ErrorView::ShowButtons(const Table& param) {
  constexpr int32_t kOkLabel = 62031;
  const int32_t count = param.Get("button_num").AsInt32().value_or(1);
  SetShown("one_button_tab", count == 1);
  SetShown("two_button_tab", count != 0 && count != 1);
  if (count == 1) {
    const std::string label = Startup::TextOrEmpty(param, "center_lb");
    // The single button always gets a text: the caller's label, or else the standard one.
    SetLabel("one_button_tab/center_btn", label.empty() ? LoginModel::GetLoginAccountLabel(kOkLabel) : label);
  } else if (count != 0) {
    const std::string left = Startup::TextOrEmpty(param, "left_lb"), right = Startup::TextOrEmpty(param, "right_lb");
    // An empty label leaves the button's text as it is, as there is no standard one for the pair.
    if (!left.empty()) SetLabel("two_button_tab/left_btn", left);
    if (!right.empty()) SetLabel("two_button_tab/right_btn", right);
  }
}

Engine::Routine ErrorView::view_close(Table) {
  GetNode().SetActive(false);
  if (m_play_tween) m_play_tween->Play(false);
  co_await Engine::NextFrame();
}
