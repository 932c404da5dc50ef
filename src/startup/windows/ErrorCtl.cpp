/*
 * Controls the error dialog and decides when a full disk opens it. An opening message is turned
 * into a table for the view, while the error code and the callback keys stay here until a button
 * is pressed. Each button closes the dialog before it sends its key. Two shared flags keep
 * repeated reports of a full disk from opening the dialog again and again.
 */
#include "startup/windows/ErrorCtl.h"

#include <utility>

#include "assets/update/AssetUpdateManager.h"
#include "base/runtime/Debuger.h"
#include "core/account/LoginModel.h"
#include "core/bus/MsgManager.h"
#include "core/device/Program.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "startup/loading/LoadingWatch.h"
#include "startup/windows/Parameters.h"

using Engine::Routine;
using Engine::Table;

namespace {

constexpr const char* kDiskFullAnswer = "system:action_disk_full_call_back";
constexpr int32_t kDiskFullLabel = 10096;

// Opening the dialog writes records and log lines, each of which can report the full disk again.
struct DiskFullDialog {
  // Covers the time until Show returns; isShown takes over once action_open has run.
  bool isOpening = false;
  bool isShown = false;
};

DiskFullDialog& DiskFull() {
  return Engine::FreshState<DiskFullDialog>();
}

}  // namespace

void ErrorCtl::Init() {
  MsgManager::AddListener("system:action_disk_full", MsgManager::Listener(&action_handle_disk_full));
  // The answer is an ordinary bus key, so the dialog's button reaches it like any other callback.
  MsgManager::AddListener(kDiskFullAnswer, MsgManager::TableListener(&action_disk_full_call_back));
}

void ErrorCtl::Show(const std::string& content, const std::string& okCallback) {
  const Table parameters{{"content", content}};
  // Without the entry, action_open stores an empty key and the button only closes the dialog.
  if (!okCallback.empty()) parameters.Set("ok_callback", okCallback);
  MsgManager::Broadcast("Error:action_open", parameters);
}

void ErrorCtl::action_handle_disk_full() {
  if (DiskFull().isOpening || DiskFull().isShown) return;
  AssetUpdateManager::SetDiskFull();
  const std::string text = LoginModel::GetAccountErrLabel(kDiskFullLabel);
  DiskFull().isOpening = true;
  Show(text, kDiskFullAnswer);
  DiskFull().isOpening = false;
}

void ErrorCtl::action_disk_full_call_back(Table) {
  Quit();
}

// Once the dialog is hidden, the next report of a full disk may open it again.
void ErrorCtl::OnDisabled() {
  DiskFull().isShown = false;
}

Routine ErrorCtl::action_open(Table param) {
  // The callback key identifies the full-disk dialog. If another error replaces its text, the flag
  // becomes false and a later report can bring it back.
  DiskFull().isShown = Startup::TextOrEmpty(param, "ok_callback") == kDiskFullAnswer;
  Startup::LoadingWatch::NoteDialog(Startup::TextOrEmpty(param, "content"));
  NoteOpening(param);
  // Empties the action's table, including "action_param", but not param itself, which is still
  // read below. The view thus gets only what is added here.
  ClearParam(param);
  GetNode().SetActive(true);

  m_err_code = param.Get("err_code").AsInt32().value_or(0);
  constexpr std::pair<const char*, const char*> kLabels[] = {
      {"left_btn_lb", "left_lb"}, {"right_btn_lb", "right_lb"}, {"center_btn_lb", "center_lb"}};
  for (const auto& [given, key] : kLabels) {
    // A label that is missing or no text becomes an empty value, which the view reads as no label
    // given.
    AddParam(param, key, param.Get(given).Is<std::string>() ? param.Get(given) : Engine::Value());
  }
  AddParam(param, "button_num", param.Get("button_num").AsInt32().value_or(1));
  AddParam(param, "err_desc", Startup::TextOrEmpty(param, "content"));
  if (const auto title = Startup::FindText(param, "err_title")) AddParam(param, "err_title", *title);
  if (const auto canClose = param.Get("has_close_btn").AsBool()) AddParam(param, "has_close_btn", *canClose);

  // Replaces all three keys at each opening, so a button cannot send one that an earlier dialog
  // left behind.
  m_ok_callback = Startup::TextOrEmpty(param, "ok_callback");
  m_left_call_back = Startup::TextOrEmpty(param, "left_callback");
  m_right_call_back = Startup::TextOrEmpty(param, "right_callback");
  RenderView(param);
  co_await Engine::NextFrame();
}

Routine ErrorCtl::action_close(Table param) {
  ClearParam(param);
  RenderView(param);
  co_await Engine::NextFrame();
}

// The key is taken by value because it comes from a member: a dialog opened while it is being sent
// overwrites that member.
void ErrorCtl::CloseAndSend(const Table& param, std::string key) {
  ClearParam(param);
  MsgManager::Broadcast("Error:action_close", Table());
  if (!key.empty()) MsgManager::Broadcast(key, Table());
}

Routine ErrorCtl::action_close_btn(Table param) {
  CloseAndSend(param, {});
  co_return;
}

Routine ErrorCtl::action_center_btn(Table param) {
  // With code 30001 and no callback, CloseWindow gets 30001. With a callback the code counts as
  // answered and is dropped.
  const int32_t unanswered = m_ok_callback.empty() ? m_err_code : 0;  // the callback may open the next dialog
  CloseAndSend(param, m_ok_callback);
  if (unanswered != 0) CloseWindow(unanswered);
  co_return;
}

Routine ErrorCtl::action_left_btn(Table param) {
  CloseAndSend(param, m_left_call_back);
  co_return;
}

Routine ErrorCtl::action_right_btn(Table param) {
  CloseAndSend(param, m_right_call_back);
  co_return;
}

Routine ErrorCtl::action_err_reload(Table) {
  MsgManager::Broadcast("system:reload");
  co_return;
}

void ErrorCtl::CloseWindow(int32_t err_code) {
  // Both ends belong to the range: 30000 and 39999 are logged, 40000 is not.
  if (err_code >= 30000 && err_code <= 39999) Debuger::LogError("CloseWindow");
}
