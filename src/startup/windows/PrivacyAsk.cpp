/*
 * Runs the privacy prompt from its opening to the tap that agrees. The controller keeps the
 * callback of the opening message and renders with that message; on opening, the view puts the
 * server's texts over those of the template and then updates the scroll view. The tap calls the
 * kept callback and broadcasts the closing action, for which the view hides its node.
 */
#include "startup/windows/PrivacyAsk.h"

#include <utility>

#include "core/bus/MsgManager.h"
#include "core/scene/NodeWork.h"
#include "core/settings/Const.h"
#include "data/tables/DataOp.h"
#include "engine/device/Guarded.h"
#include "engine/values/Conversion.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "engine/values/TypeInfo.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/scroll/MVUIScrollView.h"
#include "ui/widgets/windows/MVUIWindow.h"

using Engine::Routine;
using Engine::Table;

namespace {

constexpr std::string_view kPrivacyContentRoot = "privacy_ask_page/pop_window_frame/info_root/content_root/";
constexpr std::pair<const char*, const char*> kPrivacyLabels[] = {
    {"ui1_title", "title_lb"},
    {"ui1_content", "detail_scroll_view/objects_panel/position_root/content_lb"},
    {"ui1_button", "agree_tracking_btn/agree_tracking_lb"},
};

// Where the conversion throws InvalidCast the callback is empty, so a message without a usable
// function still opens the window.
Engine::Callback<void()> CallbackOrNone(const Engine::Value& value) {
  try {
    return Engine::Conversion<Engine::Callback<void()>>::From(value);
  } catch (const Engine::InvalidCast&) {
    return {};
  }
}

}  // namespace

Routine PrivacyAskCtl::action_open(Table param) {
  NoteOpening(param);
  // Each opening replaces the callback, if need be by an empty one, so a later prompt can't call
  // the function of an earlier one.
  _okCallback = CallbackOrNone(param.Get("m_ok_callback"));
  RenderView(param);
  co_await Engine::NextFrame();
}

Routine PrivacyAskCtl::action_close(Table param) {
  RenderView(param);
  co_await Engine::NextFrame();
}

Routine PrivacyAskCtl::action_agree_tracking_btn(Table) {
  // The window has no other way out, so it closes after a failing callback too.
  Engine::Guarded(_okCallback);
  MsgManager::Broadcast("PrivacyAsk:action_close");
  co_return;
}

void PrivacyAskView::view_init(const Table&) {
  m_ui_container.Prepare({"detail_scroll_view"});
  if (const Engine::Node* node = FindNode("detail_scroll_view")) _scrollView = node->Get<MVUIScrollView>();
}

Routine PrivacyAskView::view_open(Table) {
  SetActive(&GetNode(), true);
  MVUIUtils::SetWinDepth(&GetNode(), Const::LAYER_BASIC + MVUIWindow::WINDOW_SPACING);
  for (const auto& [key, path] : kPrivacyLabels) {
    const std::string text = DataOp::GetUserPrivacyValueByKey(key);
    // An empty text leaves the label as it is. For "ui1_title" the path ends in
    // "content_root/title_lb".
    if (!text.empty()) SetLabel(std::string(kPrivacyContentRoot) + path, text);
  }
  // Comes after the labels, so that the update works on the new texts.
  if (_scrollView) _scrollView->UpdateView(true);
  co_await Engine::NextFrame();
}

Routine PrivacyAskView::view_close(Table) {
  GetNode().SetActive(false);
  co_await Engine::NextFrame();
}

std::string PrivacyAskView::GetUserPrivacyString(int32_t key) const {
  return _privacyJson.GetField(Engine::ToText(key)).GetField("info").TextOr("");
}
